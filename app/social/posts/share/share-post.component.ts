import { Component, inject, signal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import { LONGEST_POST, type Post, type SharedPost } from '../../../../domain/social/posts/post.ts';
import { LoggerService } from '../../../core/logger.ts';
import { PageSharing } from '../../../core/notices/page-sharing.ts';
import { UiUtilsService } from '../../../core/notices/ui-utils.ts';
import { ShareSheet } from '../../../core/platform/share-sheet.ts';
import { Refusals } from '../../../core/rest/refusals.ts';
import { saveFile } from '../../../core/save-file.ts';
import { MediaUrls } from '../../../core/sync/media-urls.ts';
import { TextareaComponent } from '../../../framework/controls/textarea.component.ts';
import { audienceOf, AudiencePickerComponent } from '../form/audience-picker.component.ts';
import { PostAuthorComponent } from '../post-author.component.ts';
import { PostContentComponent } from '../post-content.component.ts';
import { PostListService } from '../post-list-service.ts';
import { PostReader } from '../post-reader.ts';
import { PostService, type GroupOption } from '../post-service.ts';
import { postPicture } from './post-picture.ts';

/** Passes a post on: to groups, or out of the app. Of a share it passes on the post behind it. */
@Component({
  selector: 'app-share-post',
  imports: [
    AudiencePickerComponent,
    MatButtonModule,
    MatDialogModule,
    PostAuthorComponent,
    PostContentComponent,
    TextareaComponent,
    TranslatePipe,
  ],
  template: `
    <h2 mat-dialog-title>{{ 'POSTS.SHARE_POST' | translate }}</h2>
    <mat-dialog-content>
      @if (canPost) {
        <app-audience-picker [(multipleGroups)]="multipleGroups" />
        <app-textarea label="POSTS.SHARE_TEXT" [maxlength]="longest" (valueChange)="text = $event.value" />
      }
      <div id="sharetag">
        <app-post-author
          inert
          [person]="shareData.sent_by"
          [post]="shareData"
          [audience]="shareGroupNames && ('POSTS.POST_AUDIENCE' | translate) + ': ' + shareGroupNames"
        />
        <app-post-content [post]="shareData" />
      </div>
    </mat-dialog-content>
    @if (error()) {
      <p role="alert">{{ error() | translate }}</p>
    }
    <mat-dialog-actions align="end">
      <button matButton type="button" class="elsewhere" (click)="socialShare()">{{ elsewhere | translate }}</button>
      <button matButton type="button" mat-dialog-close>{{ 'COMMON_BUTTONS.BUTTON_CANCEL' | translate }}</button>
      @if (canPost) {
        <button matButton="filled" type="button" [disabled]="btnDisable()" (click)="share()">
          {{ 'COMMON_BUTTONS.BUTTON_SHARE' | translate }}
        </button>
      }
    </mat-dialog-actions>
  `,
  styles: `
    app-audience-picker {
      padding-block: 8px 12px;
    }
    #sharetag {
      --post-media-height: 200px;
      margin-top: 12px;
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 12px;
      padding: 12px;
      border: 1px solid var(--line-color);
      border-radius: var(--radius);
      color: var(--body-text-color);
    }
    p {
      padding: 8px 24px 0;
      color: var(--danger-color);
    }
    .elsewhere {
      margin-inline-end: auto;
    }
  `,
})
export class SharePostComponent {
  readonly #posts = inject(PostService);
  readonly #reader = inject(PostReader);
  readonly #dialog = inject(MatDialogRef);
  readonly #media = inject(MediaUrls);
  readonly #sharing = inject(PageSharing);
  readonly #phoneSheet = inject(ShareSheet);
  readonly #notices = inject(UiUtilsService);
  readonly #refusals = inject(Refusals);
  readonly #logger = inject(LoggerService);
  readonly #post = toSignal(inject(PostListService).currentMessage, { requireSync: true })() as Post;

  protected readonly picker = viewChild(AudiencePickerComponent);
  protected readonly shareData: SharedPost = this.#post.parent_post ?? {
    ...this.#post,
    post_id: this.#post._id,
    sent_by: this.#post.created_by,
  };
  protected readonly shareGroupNames = this.#post.parent_post ? '' : this.#reader.audienceOf(this.#post);
  protected readonly canPost = this.#reader.can('CREATE');
  protected readonly longest = LONGEST_POST;
  protected readonly multipleGroups = signal<readonly GroupOption[]>([]);
  protected readonly btnDisable = signal(false);
  protected readonly error = signal('');
  protected text = '';

  readonly #isPicture = this.shareData.post_type.lookup_name === 'IMAGE' && !!this.shareData.post_file_path;
  readonly #hasSheet =
    this.#phoneSheet.isThere ||
    (this.#isPicture
      ? navigator.canShare?.({ files: [new File([], 'post.png', { type: 'image/png' })] }) === true
      : 'share' in navigator);
  protected readonly elsewhere = `POSTS.${this.#hasSheet ? 'OTHER_APPS' : this.#isPicture ? 'SAVE_PICTURE' : 'COPY_LINK'}`;

  protected async share(): Promise<void> {
    if (this.btnDisable() || !this.picker()!.isValid()) return;
    this.btnDisable.set(true);
    try {
      const record = {
        // The reader may not be in the audience of the post behind a share: the server finds it.
        parent_post_id: this.#post._id,
        post_text: this.text,
        post_type: { lookup_id: 0, lookup_name: 'TEXT' },
        groups: audienceOf(this.multipleGroups()),
        tagged_users: [],
        enterprise: this.#reader.enterprise,
        is_published: true,
      };
      const made = await this.#posts.create(record, {}, { parent_post: this.shareData });
      this.#notices.displaytoastMessage(made ? 'POSTS.SHARED' : 'POSTS.KEPT_OFFLINE');
      this.#dialog.close(true);
    } catch (error) {
      this.#logger.setLoggerError('SharePostComponent', 'share', error);
      this.error.set(this.#refusals.explain(error));
      this.btnDisable.set(false);
    }
  }

  /** The link is the post's page: the address of its file carries the reader's own pass. */
  protected async socialShare(): Promise<void> {
    const { post_text: text, sent_by, post_file_path = '', post_file_name } = this.shareData;
    try {
      if (this.#isPicture) {
        const address = this.#media.imageManipulation(post_file_path, post_file_name);
        const picture = await postPicture(`${sent_by?.f_name} ${sent_by?.l_name}`, text, address);
        if (this.#phoneSheet.isThere) await this.#phoneSheet.shareData(picture, picture.name);
        else if (this.#hasSheet) navigator.share({ files: [picture] }).catch(() => undefined);
        else saveFile(picture, picture.name);
      } else await this.#sharing.share(this.#post.enterprise.enterprise_id, `/posts/${this.#post._id}/view`, { text });
    } catch (error) {
      this.#logger.setLoggerError('SharePostComponent', 'socialShare', error);
      this.#refusals.show(error);
    }
  }
}
