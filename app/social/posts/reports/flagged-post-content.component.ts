/*
 * Shows a reported post inside the moderators' view, with a note above it when the post was edited
 * after the report.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { FlaggedPost } from '../../../../domain/social/posts/reports/flagged-post.ts';
import { TimeAgoPipe } from '../../../core/dates/time-ago.pipe.ts';
import type { Mode } from '../../../framework/forms/form-context.ts';
import { PostContentComponent } from '../post-content.component.ts';

/** The reported post, as it is now. */
@Component({
  selector: 'app-flagged-post-content',
  imports: [PostContentComponent, TimeAgoPipe, TranslatePipe],
  template: `
    @if (record()?.edited_since; as time) {
      <p class="edited">
        <i class="fas fa-pen" aria-hidden="true"></i>
        {{ 'MODERATION.EDITED_SINCE' | translate: { time: time | timeAgo } }}
      </p>
    }
    @if (post(); as post) {
      <app-post-content [post]="post" />
    }
  `,
  styles: `
    :host {
      display: block;
      max-width: 640px;
      padding: 12px 16px;
      border-radius: var(--radius);
      background: var(--quiet-color);
    }
    .edited {
      margin: 0 0 8px;
      font-weight: 600;
    }
    .edited i {
      margin-inline-end: 8px;
    }
  `,
})
export class FlaggedPostContentComponent {
  /**
   * Not read in this component: the post looks the same in each mode.
   */
  readonly mode = input<Mode>();
  readonly record = input<FlaggedPost | null>();

  protected readonly post = computed(() => {
    const post = this.record()?.post.post_id;
    return typeof post === 'object' ? post : undefined;
  });
}
