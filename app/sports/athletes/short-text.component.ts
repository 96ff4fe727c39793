import { Component, computed, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

const LONGEST = 130;

/** A text that is cut when it is long, until the reader asks for more. */
@Component({
  selector: 'app-short-text',
  imports: [TranslatePipe],
  template: `
    <span>{{ shown() }}</span>
    @if (isExceeded()) {
      <button type="button" [attr.aria-expanded]="isExpanded()" (click)="isExpanded.set(!isExpanded())">
        {{ (isExpanded() ? 'COMMON_FIELDS.READ_LESS' : 'COMMON_FIELDS.READ_MORE') | translate }}
      </button>
    }
  `,
  styles: `
    span {
      white-space: pre-line;
      overflow-wrap: anywhere;
    }
    button {
      padding: 0;
      border: 0;
      background: none;
      color: var(--accent-text-color);
      font: inherit;
      font-weight: 600;
      cursor: pointer;
    }
  `,
})
export class ShortTextComponent {
  readonly text = input.required<string>();

  readonly #letters = computed(() => Array.from(this.text()));
  protected readonly isExceeded = computed(() => this.#letters().length > LONGEST);
  protected readonly isExpanded = linkedSignal({ source: this.text, computation: () => false });
  protected readonly shown = computed(() => {
    if (!this.isExceeded() || this.isExpanded()) return `${this.text()} `;
    return `${this.#letters()
      .slice(0, LONGEST - 1)
      .join('')} ... `;
  });
}
