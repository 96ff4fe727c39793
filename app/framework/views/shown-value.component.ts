import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { WholeDatesPipe } from '../../core/dates/whole-dates.pipe.ts';
import { SafeMarkupPipe } from '../../core/markup/safe-markup.ts';
import { ZoomableDirective } from '../files/zoomable.directive.ts';
import type { FormField } from '../forms/form-field.ts';
import type { FormStore } from '../forms/form-store.ts';
import { FieldTexts } from './field-texts.ts';

/** A field's label and its value, to read. */
@Component({
  selector: 'app-shown-value',
  imports: [SafeMarkupPipe, TranslatePipe, WholeDatesPipe, ZoomableDirective],
  template: `
    @let value = shown();
    <dl aria-atomic="true" [attr.aria-live]="field().derive ? 'polite' : null">
      <dt>{{ field().label | translate }}</dt>
      @if (value.picture) {
        <dd>
          <img
            appZoomable
            [src]="value.picture"
            [alt]="field().label | translate"
            (load)="loaded.set(value.picture)"
            (error)="loaded.set(value.picture)"
          />
        </dd>
      } @else if (value.isMarkup) {
        <dd [innerHTML]="value.text | safeMarkup"></dd>
      } @else {
        <dd class="text" [innerHTML]="(value.isKey ? (value.text | translate) : value.text || '–') | wholeDates"></dd>
      }
    </dl>
  `,
  styles: `
    dl {
      margin: 0;
    }
    dt {
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
    dd {
      margin: 2px 0 0;
      overflow-wrap: anywhere;
    }
    .text {
      white-space: pre-line;
    }
    img {
      display: block;
      max-width: 100%;
      max-height: 240px;
      border-radius: var(--radius-small);
    }
  `,
  host: { '[class.awaited]': 'shown().picture !== loaded()' },
})
export class ShownValueComponent {
  readonly field = input.required<FormField>();
  readonly form = input.required<FormStore>();
  readonly #texts = inject(FieldTexts);
  protected readonly shown = computed(() => this.#texts.of(this.field(), this.form()));
  /** The picture whose height is known. */
  protected readonly loaded = signal<string | undefined>(undefined);
}
