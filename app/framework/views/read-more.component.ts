import { Component, computed, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { shortened } from '../../../domain/records/shortened.ts';

/** A text that is cut when it is longer than the limit, until the reader asks for the rest. */
@Component({
  selector: 'app-read-more',
  imports: [TranslatePipe],
  template: `
    <span>{{ start() && !isExpanded() ? start() + ' ... ' : text() + ' ' }}</span>
    @if (start()) {
      <button type="button" class="reach" [attr.aria-expanded]="isExpanded()" (click)="isExpanded.set(!isExpanded())">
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
export class ReadMoreComponent {
  readonly text = input.required<string>();
  readonly limit = input(130);

  protected readonly start = computed(() => shortened(this.text(), this.limit()));
  protected readonly isExpanded = linkedSignal({ source: this.text, computation: () => false });
}
