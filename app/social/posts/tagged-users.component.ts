import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import type { PostTag } from '../../../domain/social/posts/post.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';
import { PostListService } from './post-list-service.ts';
import { pictureOf } from './comments/person-looks.ts';
import { PostPeople } from './post-people.ts';

@Component({
  selector: 'app-tagged-users',
  imports: [AvatarComponent, MatButtonModule, MatDialogModule, TranslatePipe],
  template: `
    <h2 mat-dialog-title>{{ 'COMMON_BLOCK_TITLES.TAGGED_USERS' | translate }}</h2>
    <mat-dialog-content>
      @for (tag of tagData(); track tag.user_profile_id) {
        <button
          type="button"
          class="person"
          [id]="'others-tag_member_profiledata_id' + $index"
          [disabled]="!people.opens(tag)"
          (click)="toProfile(tag)"
        >
          <app-avatar [id]="'others-tag_member_userimage_id' + $index" [picture]="tag.imageDisplay" [name]="tag.name" />
          <span>
            <strong [id]="'others-tag_member_username_id' + $index">{{ tag.name }}</strong>
            <small>{{ tag.tagged_user_profile_id?.secondLine }}</small>
          </span>
        </button>
      }
    </mat-dialog-content>
    <mat-dialog-actions align="end">
      <button matButton type="button" mat-dialog-close>{{ 'COMMON_BUTTONS.BUTTON_CLOSE' | translate }}</button>
    </mat-dialog-actions>
  `,
  styleUrl: './person-row.scss',
})
export class TaggedUsersComponent {
  readonly #dialog = inject(MatDialogRef);
  protected readonly people = inject(PostPeople);
  readonly #message = toSignal(inject(PostListService).currentMessage);

  protected readonly tagData = computed(() =>
    (this.#message() as PostTag[]).map((tag) => ({
      ...tag,
      imageDisplay: pictureOf(tag.tagged_user_profile_id) ?? pictureOf(tag),
    })),
  );

  protected toProfile(tag: PostTag): void {
    this.#dialog.close(false);
    void this.people.toProfile(tag);
  }
}
