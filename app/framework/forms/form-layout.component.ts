import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { Screen } from '../../core/screen.ts';
import { FieldTexts } from '../views/field-texts.ts';
import { EmbeddedPartComponent } from './embedded-part.component.ts';
import { FormFieldComponent } from './form-field.component.ts';
import type { FormField } from './form-field.ts';
import type { FormStore } from './form-store.ts';
import { type Layout, type LayoutRun, runsOf } from './layout.ts';

/** Values of more letters take the whole width, on a phone and in a wider window. */
const [LONG_ON_PHONE, LONG] = [22, 44];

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
        <div class="fields" [class.read]="isRead()" [hidden]="!isShown(run)">
          @for (field of run.fields; track field.name) {
            @let blank = isBlank(field);
            <!-- It is the field that derives its value, so it has to be there first. -->
            @if (!blank || field.derive) {
              <app-form-field [field]="field" [form]="store()" [class.wide]="isWide(field)" [class.blank]="blank" />
            }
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
      margin: 0 0 -4px;
      font-size: 1rem;
      font-weight: 600;

      /* A heading belongs to what follows. */
      &:not(:first-child) {
        margin-top: 12px;
      }
    }
    .fields:not([hidden]) {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(100%, 16.25rem), 1fr));
      gap: 16px 24px;
      align-items: start;
    }
    .wide {
      grid-column: 1 / -1;
    }
    .blank {
      display: none;
    }
    /* Short values stand in two columns on a phone too. */
    @media (max-width: 767px) {
      .read.fields:not([hidden]) {
        grid-template-columns: repeat(auto-fill, minmax(min(100%, 8.75rem), 1fr));
        gap: 12px 16px;
      }
    }
  `,
})
export class FormLayoutComponent<T> {
  readonly layout = input.required<Layout<T>>();
  readonly form = input.required<FormStore<T>>();

  /** Below here the record's type plays no part. */
  protected readonly store = computed(() => this.form() as unknown as FormStore);
  readonly #texts = inject(FieldTexts);
  readonly #translate = inject(TranslateService);
  readonly #isPhone = inject(Screen).phoneWindow;
  protected readonly isRead = computed(() => this.store().place().mode === 'view');
  protected readonly runs = computed(() => runsOf(this.layout() as unknown as Layout));

  protected isShown({ fields, embedded }: LayoutRun): boolean {
    const entries = embedded ? [embedded] : fields.filter((field) => !this.isBlank(field));
    return entries.some(({ when }) => this.store().follow(when) ?? true);
  }
  /** A record's page leaves out what the record doesn't have. */
  protected isBlank(field: FormField): boolean {
    if (!this.isRead() || field.control !== 'shown') return false;
    const { text, picture } = this.#texts.of(field, this.store());
    return !text && !picture;
  }
  protected isWide(field: FormField): boolean {
    const { wide, control } = field;
    if (this.isRead() && control === 'shown') {
      const { text, isKey, picture } = this.#texts.of(field, this.store());
      // Half a phone's width is enough for a square.
      if (picture && this.#isPhone()) return field.frame === 'free' || field.frame === 'none';
      return (isKey ? String(this.#translate.instant(text)) : text).length > (this.#isPhone() ? LONG_ON_PHONE : LONG);
    }
    return wide ?? WIDE.has(control);
  }
}
