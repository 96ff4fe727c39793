import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { EmbeddedPartComponent } from './embedded-part.component.ts';
import { FormFieldComponent } from './form-field.component.ts';
import type { FormField } from './form-field.ts';
import type { FormStore } from './form-store.ts';
import { type Layout, type LayoutRun, runsOf } from './layout.ts';

const WIDE = new Set<FormField['control']>(['textarea', 'richtext', 'checks', 'flags']);

/** Fields, parts and blocks in their declared order. Fields stand side by side where there is room. */
@Component({
  selector: 'app-form-layout',
  imports: [EmbeddedPartComponent, FormFieldComponent, TranslatePipe],
  template: `
    @for (run of runs(); track run.key) {
      @if (run.title && isShown(run)) {
        <h2>{{ run.title | translate }}</h2>
      }
      @if (run.embedded; as entry) {
        <app-embedded-part [entry]="entry" [form]="store()" />
      } @else {
        <div class="fields" [hidden]="!isShown(run)">
          @for (field of run.fields; track field.name) {
            <app-form-field [field]="field" [form]="store()" [class.wide]="isWide(field)" />
          }
        </div>
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--gap);
      min-width: 0;
    }
    h2 {
      margin: 0;
      font-size: 1rem;
      font-weight: 600;
    }
    .fields:not([hidden]) {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(100%, 260px), 1fr));
      gap: 16px 24px;
      align-items: start;
    }
    .wide {
      grid-column: 1 / -1;
    }
  `,
})
export class FormLayoutComponent<T> {
  readonly layout = input.required<Layout<T>>();
  readonly form = input.required<FormStore<T>>();

  /** Below here the record's type plays no part. */
  protected readonly store = computed(() => this.form() as unknown as FormStore);
  protected readonly runs = computed(() => runsOf(this.layout() as unknown as Layout));

  protected isShown({ fields, embedded }: LayoutRun): boolean {
    return (embedded ? [embedded] : fields).some(({ when }) => this.store().follow(when) ?? true);
  }
  protected isWide({ wide, control }: FormField): boolean {
    return wide ?? WIDE.has(control);
  }
}
