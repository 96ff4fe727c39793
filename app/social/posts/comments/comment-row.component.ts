/*
 * Derives from one CommentRow what its template needs: name, profile link, text parts and picture.
 * The picture is first asked for by its address; if that fails, `getMediaFile` gets the bytes
 * through CommentCacheService and puts an object URL in its place. That URL belongs to this
 * component, which revokes it when it is replaced or the row goes away. Edits are passed on to
 * CommentThread.
 */
import { Component, computed, effect, inject, input, linkedSignal, output, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { linkedParts } from '../../../../domain/records/linked-text.ts';
import { excerpt } from '../../../../domain/records/shortened.ts';
import { COMMENT_IMAGE } from '../../../../domain/social/posts/comments/comment.ts';
import { TimeAgoPipe } from '../../../core/dates/time-ago.pipe.ts';
import { LoggerService } from '../../../core/logger.ts';
import { parseApiError } from '../../../core/rest/api-error.ts';
import { MediaUrls } from '../../../core/sync/media-urls.ts';
import { ImageZoom } from '../../../framework/files/image-zoom.ts';
import { WaitingMarkComponent } from '../../../framework/outbox/waiting-mark.component.ts';
import { AvatarComponent } from '../../../framework/table/avatar.component.ts';
import { CommentCacheService } from './comment-cache.ts';
import { PostPeople } from '../post-people.ts';
import { CommentComposerComponent } from './comment-composer.component.ts';
import { CommentThread, type CommentRow, type Written } from './comment-thread.ts';
import { nameOf, pictureOf } from './person-looks.ts';

/** One comment or reply, or its edit box. */
@Component({
  selector: 'app-comment-row',
  imports: [
    AvatarComponent,
    CommentComposerComponent,
    MatButtonModule,
    RouterLink,
    TimeAgoPipe,
    TranslatePipe,
    WaitingMarkComponent,
  ],
  host: { role: 'article', '[attr.aria-label]': 'name()', '[class.reply]': 'row().parentId' },
  templateUrl: './comment-row.component.html',
  styleUrl: './comment-row.component.scss',
})
export class CommentRowComponent {
  readonly #media = inject(MediaUrls);
  readonly #cache = inject(CommentCacheService);
  readonly #logger = inject(LoggerService);

  readonly row = input.required<CommentRow>();
  readonly answered = output<void>();

  protected readonly thread = inject(CommentThread);
  readonly #people = inject(PostPeople);
  protected readonly zoom = inject(ImageZoom);
  protected readonly isExpanded = signal(false);
  protected readonly name = computed(() => nameOf(this.row().author));
  protected readonly avatar = computed(() => pictureOf(this.row().author));
  /**
   * Null when PostPeople doesn't open this author. Otherwise user 5 gives `/users/users/5/view`,
   * or `/myprofile/5/view` if that is the reader.
   */
  protected readonly profile = computed(() => {
    const id = this.row().author?._id;
    if (!this.#people.opens(this.row().author)) return null;
    return `${id === this.thread.me._id ? '/myprofile' : '/users/users'}/${id}/view`;
  });
  protected readonly start = computed(() => excerpt(this.row().text));
  /**
   * The excerpt is used only while the row is collapsed; if there is none, the whole text is split
   * into parts.
   */
  protected readonly parts = computed(() => linkedParts((!this.isExpanded() && this.start()) || this.row().text));
  /**
   * Only a refusal with status 403 gets an explanation here; other failures give undefined.
   */
  protected readonly whyRefused = computed(() =>
    parseApiError(this.row().waiting?.failure).status === 403
      ? 'COMMON_VALIDATION_MESSAGES.VALID_GROUP_COMMENT'
      : undefined,
  );

  /**
   * Path `a/b` and name `c.jpg` give `a/b/c.jpg`; a row that isn't stored or has no picture gives
   * an empty string.
   */
  readonly #file = computed(() => {
    const { comment_file_path, comment_file_name } = this.row().stored ?? {};
    return comment_file_name ? `${comment_file_path}/${comment_file_name}` : '';
  });
  /** The picture's second source, after the first has failed; empty while it is being fetched. */
  readonly #mediaData = linkedSignal<string, string | undefined>({ source: this.#file, computation: () => undefined });
  /**
   * Without a stored file, the picture of a waiting comment is used, if there is one. An empty
   * `#mediaData` is falsy, so the first address stays in place during the download.
   */
  protected readonly image = computed(() => {
    if (!this.#file()) return this.row().waiting?.urls[COMMENT_IMAGE];
    return this.#mediaData() || this.#media.imageManipulation(this.#file());
  });

  protected readonly save = (written: Written) => this.thread.edit(this.row(), written);

  constructor() {
    // The cleanup runs before the next URL is handled and on destroy; without it the browser would
    // keep the bytes of replaced pictures.
    effect((onCleanup) => {
      const url = this.#mediaData();
      onCleanup(() => url && URL.revokeObjectURL(url));
    });
  }

  protected async getMediaFile(): Promise<void> {
    const file = this.#file();
    // Undefined means not tried yet. The empty string set below blocks a second download, also
    // after a failed one, until another file resets it.
    if (!file || this.#mediaData() !== undefined) return;
    this.#mediaData.set('');
    try {
      const data = await this.#cache.getMediaFile(file);
      // The row can have got another picture during the download; its bytes are then ignored.
      if (file === this.#file()) this.#mediaData.set(URL.createObjectURL(new Blob([data], { type: 'image/jpeg' })));
    } catch (error) {
      this.#logger.setLoggerError('CommentRowComponent', 'getMediaFile', error);
    }
  }
}
