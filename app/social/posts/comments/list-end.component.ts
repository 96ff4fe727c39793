/*
 * Turns scrolling into page requests for the list it is given, and shows that list's loading or
 * failed state. An effect follows the list's status: each time it is ready with more to read, a
 * fresh observer waits for this element to come into view.
 */
import { Component, effect, ElementRef, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import type { CommentList } from './comment-list.ts';

const PAGING_DELAY_MS = 500;

/** Stands below a list of comments, and reads its next page when it is scrolled into view. */
@Component({
  selector: 'app-comment-list-end',
  imports: [MatButtonModule, TranslatePipe],
  template: `
    @if (list().status() === 'failed') {
      <span role="alert">{{ 'COMMENTS.FAILED' | translate }}</span>
      <button matButton type="button" (click)="list().hasMore() ? list().more() : list().refresh()">
        {{ 'LISTS.TRY_AGAIN' | translate }}
      </button>
    } @else if (list().hasMore() || (list().total() === undefined && !list().rows().length)) {
      <span role="status">{{ 'COMMON_VALIDATION_MESSAGES.VALID_LOADING_PLEASE_WAIT' | translate }}</span>
    }
  `,
  styles: `
    :host {
      color: var(--muted-text-color);
      font-size: 0.8125rem;
      text-align: center;
    }
  `,
})
export class CommentListEndComponent {
  readonly list = input.required<CommentList>();

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Observed anew after each page, since the end may still be in view.
    effect((onCleanup) => {
      const list = this.list();
      // Both reads are tracked, so the effect runs again when a page has arrived. While loading,
      // after a failure or at the end, nothing is observed.
      if (list.status() !== 'ready' || !list.hasMore()) return;
      let timer: ReturnType<typeof setTimeout> | undefined;
      const observer = new IntersectionObserver((entries) => {
        // The timer is never reset here, so one observer asks for at most one page, even if the
        // element leaves and re-enters the view.
        if (entries.some((entry) => entry.isIntersecting)) timer ??= setTimeout(() => list.more(), PAGING_DELAY_MS);
      });
      observer.observe(element);
      // Also drops a pending request when the list is swapped or the component destroyed.
      onCleanup(() => {
        observer.disconnect();
        clearTimeout(timer);
      });
    });
  }
}
