/*
 * Turns the value of a row's column into the text of a cell, with markup besides for rich text. A
 * cell already held in the row's shown map wins, then flags are worded; otherwise the values found
 * at the field are written one by one, empty texts dropped and the rest joined with commas.
 */
import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { fieldTypesEnum } from '../../../domain/constants/field-types.ts';
import { valueAt, valuesAt } from '../../../domain/records/paths.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { valueText } from '../../../domain/records/value-text.ts';
import { withoutMarkup } from '../../../domain/records/without-markup.ts';
import { flagText } from '../../core/texts/flag-text.ts';
import { OwnWording } from '../../core/texts/own-wording.ts';
import type { ColumnDefinition } from '../columns/column-definition.ts';
import type { ListRow, ShownCell } from './list-row.ts';

/** Writes the values of rows in the person's language and formats. */
@Injectable({ providedIn: 'root' })
export class CellTexts {
  readonly #texts = inject(TranslateService);
  readonly #wording = inject(OwnWording);

  /** Only rich text is drawn as markup. A column without a type leaves zeros and flags that are off empty. */
  of(row: ListRow, { field, type }: Pick<ColumnDefinition, 'field' | 'type'>): ShownCell {
    const shown = row.shown?.[field];
    if (shown) return shown;
    // Has to come before the general path, which would leave a flag that is off empty instead of
    // wording it as No.
    if (type === 'flag') return { text: flagText(valueAt(row, field) ? 'Yes' : 'No', this.#texts) };
    const text = (field ? valuesAt(row, field) : [])
      .map((value) => this.#text(value, type, row))
      .filter(Boolean)
      .join(', ');
    return type === 'richtext' ? { text: withoutMarkup(text), markup: text } : { text };
  }

  #text(value: unknown, type: string | undefined, row: ListRow): string {
    if (!value && type !== 'amount' && type !== 'number') return '';
    const owner = valueAt(row, 'enterprise.enterprise_id') as number | undefined;
    // The second test keeps null out, which can get here in amount and number columns and on which
    // "in" would throw.
    if (typeof value === 'object' && value)
      return 'lookup_id' in value ? this.#wording.code(value as LookupRef, owner) : '';
    if (type === fieldTypesEnum.LOOKUPS) return this.#wording.code({ lookup_id: value as number }, owner);
    // Without a type, 7 is formatted as a number, while true is worded as Yes.
    const format = type ?? (typeof value === 'number' ? 'number' : undefined);
    return format
      ? valueText(value, format, this.#wording)
      : flagText(value === true ? 'Yes' : String(value), this.#texts);
  }
}
