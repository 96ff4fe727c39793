import { Component, computed, input } from '@angular/core';
import type { FlaggedPost } from '../../../../domain/social/posts/reports/flagged-post.ts';
import type { Mode } from '../../../framework/forms/form-context.ts';
import { PostContentComponent } from '../post-content.component.ts';

/** The reported post, as it is now. */
@Component({
  selector: 'app-flagged-post-content',
  imports: [PostContentComponent],
  template: `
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
  `,
})
export class FlaggedPostContentComponent {
  readonly mode = input<Mode>();
  readonly record = input<FlaggedPost | null>();

  protected readonly post = computed(() => {
    const post = this.record()?.post.post_id;
    return typeof post === 'object' ? post : undefined;
  });
}
