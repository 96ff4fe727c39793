/*
 * Shows a text cut or whole, with a button to switch between the two. `shortened` decides whether
 * there is a cut form at all; the ellipsis and the button depend on its result.
 */
import { Component, computed, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { shortened } from '../../../domain/social/groups/shortened.ts';

/** A text that is cut at a limit until the reader asks for the rest. */
@Component({
  selector: 'app-read-more',
  imports: [TranslatePipe],
  template: `
    <span>{{ short() && !isExpanded() ? short() + '…' : text() }}</span>
    @if (short()) {
      <button type="button" [attr.aria-expanded]="isExpanded()" (click)="isExpanded.set(!isExpanded())">
        {{ (isExpanded() ? 'GROUPS.READ_LESS' : 'GROUPS.READ_MORE') | translate }}
      </button>
    }
  `,
  styles: `
    span {
      white-space: pre-line;
      overflow-wrap: anywhere;
    }
    button {
      padding: 2px 6px;
      border: 0;
      background: none;
      color: var(--accent-text-color);
      font: inherit;
      font-weight: 600;
      cursor: pointer;
    }
  `,
})
export class ReadMoreComponent {
  readonly text = input.required<string>();
  readonly limit = input.required<number>();
  /**
   * Falsy when there is nothing to cut off; the template then shows the whole text and no button.
   */
  protected readonly short = computed(() => shortened(this.text(), this.limit()));
  /**
   * Falls back to false when `text` changes, so a new text starts cut.
   */
  protected readonly isExpanded = linkedSignal({ source: this.text, computation: () => false });
}
