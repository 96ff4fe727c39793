import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { fieldTypesEnum } from '../../../domain/constants/field-types.ts';
import { amountText } from '../../../domain/records/amounts.ts';
import { valueAt, valuesAt } from '../../../domain/records/paths.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { flagText } from '../../core/texts/flag-text.ts';
import type { ColumnDefinition } from '../columns/column-definition.ts';
import type { ListRow, ShownCell } from './list-row.ts';

/** Writes the values of rows in the person's language and formats. */
@Injectable({ providedIn: 'root' })
export class CellTexts {
  readonly #texts = inject(TranslateService);
  readonly #lookups = inject(LookupNames);
  readonly #dates = inject(DatesService);

  /** A column without a type may hold markup, and leaves zeros and flags that are off empty. */
  of(row: ListRow, { field, type }: Pick<ColumnDefinition, 'field' | 'type'>): ShownCell {
    const shown = row.shown?.[field];
    if (shown) return shown;
    if (type === 'flag') return { text: flagText(valueAt(row, field) ? 'Yes' : 'No', this.#texts) };
    const text = (field ? valuesAt(row, field) : [])
      .map((value) => this.#text(value, type, row))
      .filter(Boolean)
      .join(', ');
    return !type && /[<&]/.test(text) ? { text, markup: text } : { text };
  }

  #text(value: unknown, type: string | undefined, row: ListRow): string {
    if (type === 'amount') return value === '' ? '' : amountText(value as number);
    if (!value) return '';
    if (typeof value === 'object') return 'lookup_id' in value ? this.#codeName(value.lookup_id, row) : '';
    if (type === fieldTypesEnum.LOOKUPS) return this.#codeName(value, row);
    if (type === 'date') return this.#dates.dbTimezoneFormat(value as string);
    if (type === 'datetime') return this.#dates.dbTimezoneFormatWithHours(value as string);
    return type ? String(value) : flagText(value === true ? 'Yes' : String(value), this.#texts);
  }

  #codeName(id: unknown, row: ListRow): string {
    const owner = valueAt(row, 'enterprise.enterprise_id') as number | undefined;
    return this.#lookups.lookupLanguageTranslations(id as number, owner);
  }
}
