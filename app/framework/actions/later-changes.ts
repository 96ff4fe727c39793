import { inject, Injectable, Injector, runInInjectionContext } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { isOther } from '../../../domain/records/rules.ts';
import type { Values } from '../forms/form-field.ts';
import { FormStore } from '../forms/form-store.ts';
import { isField, type LayoutEntry } from '../forms/layout.ts';
import { FormFields } from '../kinds/form-fields.ts';
import type { PageContext } from '../kinds/kind.ts';
import { FieldTexts } from '../views/field-texts.ts';
import type { Acted } from './presets.ts';

/** More of a text doesn't fit into a notice. */
const LONGEST_VALUE = 60;

/** Finds out what people have changed in a record since it was shown. */
@Injectable({ providedIn: 'root' })
export class LaterChanges {
  readonly #injector = inject(Injector);
  readonly #fields = inject(FormFields);
  readonly #texts = inject(FieldTexts);
  readonly #translate = inject(TranslateService);

  /** The fields of the record's page that read otherwise now, with what they say; empty when there are none. */
  between(before: Acted, now: Acted, context: PageContext<Acted>): string {
    const { kind } = context;
    const form = runInInjectionContext(
      this.#injector,
      () => new FormStore(now as unknown as Values, () => ({ ...context, mode: 'view', record: now }) as never),
    );
    const specOf = ({ name }: LayoutEntry) => kind.core.fields?.[name];
    // What the page shows above its fields, such as the name, stands in the edit form alone.
    const shown = this.#fields.layout(kind, 'view');
    const others = this.#fields.layout(kind, 'edit').filter(({ name }) => !shown.some((entry) => entry.name === name));
    const changed = [...shown, ...others].filter(
      (entry) => specOf(entry) && isOther(specOf(entry), entry.name, before, now),
    );
    // What only the server writes, such as a count, is nobody's decision.
    if (changed.every((entry) => (specOf(entry) as { owned?: unknown }).owned === true)) return '';
    return changed
      .map((entry) => {
        const label = isField(entry) ? entry.label : ('title' in entry && entry.title) || entry.section;
        const { text = '', isKey, isMarkup } = isField(entry) ? this.#texts.of(entry, form) : {};
        const value = isKey ? (this.#translate.instant(text) as string) : text;
        const isShort = value && !isMarkup && value.length <= LONGEST_VALUE && specOf(entry)?.kind !== 'lines';
        return [label && (this.#translate.instant(label) as string), isShort && value].filter(Boolean).join(': ');
      })
      .filter(Boolean)
      .join('; ');
  }
}
