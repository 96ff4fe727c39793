/*
 * Shows one comment, a box for answering it and its replies. The comment comes from the parent,
 * while the replies, their count and whether writing is allowed come from CommentThread, to which
 * the box's text goes back as a new reply. Answering the comment or one of its replies just moves
 * the focus to that same box.
 */
import { Component, inject, input, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { AvatarComponent } from '../../../framework/table/avatar.component.ts';
import { CommentComposerComponent } from './comment-composer.component.ts';
import { CommentRowComponent } from './comment-row.component.ts';
import { CommentThread, type CommentRow, type Written } from './comment-thread.ts';
import { CommentListEndComponent } from './list-end.component.ts';
import { nameOf, pictureOf } from './person-looks.ts';

/** One comment with its replies, in place of the list of comments. */
@Component({
  selector: 'app-commentreplies',
  imports: [AvatarComponent, CommentComposerComponent, CommentListEndComponent, CommentRowComponent, TranslatePipe],
  template: `
    <app-comment-row [row]="selectedCommentsData()" (answered)="focus()" />
    <div class="thread replies">
      @if (thread.isOpenToComments()) {
        <div class="write">
          <app-avatar [picture]="picture" [name]="name" />
          <app-comment-composer
            replies
            [label]="'COMMENTS.REPLY_TO' | translate: { name: selectedCommentsData().author?.f_name }"
            [send]="send"
          />
        </div>
      }
      <h3>{{ 'POSTS.POST_REPLIES' | translate }}:&nbsp;({{ thread.countReplies() }})</h3>
      @for (row of thread.replyRows(); track row.key) {
        <app-comment-row [row]="row" (answered)="focus()" />
      }
      <app-comment-list-end [list]="thread.replies" />
    </div>
  `,
  styleUrl: './thread.scss',
})
export class CommentRepliesComponent {
  readonly selectedCommentsData = input.required<CommentRow>();

  /**
   * Undefined while the thread isn't open to comments, because the template then leaves the box
   * out; `focus` does nothing in that case.
   */
  private readonly composer = viewChild(CommentComposerComponent);
  protected readonly thread = inject(CommentThread);
  protected readonly name = nameOf(this.thread.me);
  protected readonly picture = pictureOf(this.thread.me);
  /**
   * The stored comment's `_id` becomes the parent of the reply, so the selected row must have
   * `stored` by the time something is sent.
   */
  protected readonly send = (written: Written) => this.thread.create(written, this.selectedCommentsData().stored!._id);

  focus(): void {
    this.composer()?.focus();
  }
}
