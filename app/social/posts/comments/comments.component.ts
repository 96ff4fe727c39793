/*
 * Draws the comments block of one record and keeps its own state small: a CommentThread, provided
 * anew for each instance, holds the lists, counts and drafts. Effects carry the inputs into the
 * thread and its count back out to the parent. Methods that move focus or scroll first change the
 * thread's signals and then wait for the next render, because their target may not be drawn before
 * that.
 */
import {
  afterNextRender,
  Component,
  effect,
  ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  numberAttribute,
  output,
  untracked,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { CommentObjectType, PostComment } from '../../../../domain/social/posts/comments/comment.ts';
import { UnsavedInput } from '../../../core/navigation/unsaved-input.ts';
import { AvatarComponent } from '../../../framework/table/avatar.component.ts';
import { CommentComposerComponent } from './comment-composer.component.ts';
import { CommentRepliesComponent } from './comment-replies.component.ts';
import { CommentRowComponent } from './comment-row.component.ts';
import { CommentThread, type Commented, type Written } from './comment-thread.ts';
import { CommentListEndComponent } from './list-end.component.ts';
import { nameOf, pictureOf } from './person-looks.ts';

/** The comments below a post or a media item. It reads them again when the record's `count_comments` changes. */
@Component({
  selector: 'app-comments',
  imports: [
    AvatarComponent,
    CommentComposerComponent,
    CommentListEndComponent,
    CommentRepliesComponent,
    CommentRowComponent,
    TranslatePipe,
  ],
  providers: [CommentThread],
  templateUrl: './comments.component.html',
  styleUrl: './thread.scss',
})
export class CommentsComponent {
  readonly #injector = inject(Injector);
  readonly #element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /**
   * Coerced to a number because the thread compares ids strictly: "12" from a template attribute
   * becomes 12.
   */
  readonly object_id = input.required({ transform: numberAttribute });
  readonly objectType = input<CommentObjectType>('POST');
  readonly selectedRecordData = input.required<Commented>();
  readonly isShowCommentsBlock = input(true);
  /** False below a tab that names the comments already. */
  readonly hasHeading = input(true);
  /** The record was deleted while it is being read. */
  readonly isGone = input(false);
  /** Puts the cursor into the box for a new comment. */
  readonly write = input(false);
  /** Comments and replies together, whenever that differs from the record's count. */
  readonly commentsCountEmitter = output<number>();
  readonly showCommentsBlockEmitter = output<boolean>();

  private readonly composer = viewChild(CommentComposerComponent);
  private readonly replies = viewChild(CommentRepliesComponent);
  private readonly tab = viewChild.required<ElementRef<HTMLElement>>('tab');
  protected readonly thread = inject(CommentThread);
  /**
   * A local toggle holds until the input changes, which then sets the value again.
   */
  protected readonly showCommentsBlockValue = linkedSignal(() => this.isShowCommentsBlock());
  protected readonly name = nameOf(this.thread.me);
  protected readonly picture = pictureOf(this.thread.me);
  /**
   * Without a parent id the thread creates a top-level comment. The result is false for a guest,
   * whose text is not sent.
   */
  protected readonly send = (written: Written) => this.thread.create(written);

  constructor() {
    inject(UnsavedInput).watch(() => this.thread.hasDrafts());
    effect(() => {
      const subject = [this.objectType(), this.object_id(), this.selectedRecordData()] as const;
      // Untracked, since show reads and writes the thread's own signals, which would otherwise run
      // this effect again.
      untracked(() => this.thread.show(...subject));
    });
    effect(() => {
      const count = this.thread.count();
      untracked(() => {
        // Undefined means that no record has been shown yet. With 4 on the record and 5 in the
        // thread, 5 is emitted; once the parent's record says 5 too, nothing more is emitted and
        // show does not read again.
        if (count !== undefined && count !== (this.selectedRecordData().count_comments ?? 0))
          this.commentsCountEmitter.emit(count);
      });
    });
    effect(() => {
      const isGone = this.isGone();
      // The first run with false changes nothing, as resume returns at once unless the thread was
      // ended.
      untracked(() => (isGone ? this.thread.end() : this.thread.resume()));
    });
    effect(() => {
      if (this.write()) untracked(() => this.focus());
    });
  }

  /** Opens the block at the box for a new comment. */
  focus(): void {
    this.showCommentsBlockValue.set(true);
    this.thread.showReplies();
    this.#afterRender(() => this.composer()?.focus());
  }

  refresh(): void {
    this.thread.refresh();
  }

  protected toggle(): void {
    this.thread.refresh();
    this.showCommentsBlockValue.update((isOpen) => !isOpen);
    // Emitted after the update, so the parent gets the new state. Only toggle emits; focus opens
    // the block silently.
    this.showCommentsBlockEmitter.emit(this.showCommentsBlockValue());
  }

  protected showReplies(comment: PostComment, toWrite: boolean): void {
    this.thread.showReplies(comment);
    this.#afterRender(() => {
      this.tab().nativeElement.parentElement!.scrollIntoView({ block: 'start' });
      (toWrite ? this.replies()! : this.tab().nativeElement).focus();
    });
  }

  /** Returns to the comment's place in the list. */
  protected goBack(): void {
    // Read before showReplies clears the opened comment, after which parent is undefined.
    const id = this.thread.parent()?.stored?._id;
    this.thread.showReplies();
    this.#afterRender(() =>
      this.#element.querySelector(`[data-comment="${id}"]`)?.scrollIntoView({ block: 'nearest' }),
    );
  }

  #afterRender(step: () => void): void {
    // The injector is passed because these calls can come from event handlers, outside an
    // injection context.
    afterNextRender(step, { injector: this.#injector });
  }
}
