import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { fieldTypesEnum } from '../../../domain/constants/field-types.ts';
import { codeInWords, drawPhoneLines } from '../../../domain/records/phone-list-lines.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { actionsFor } from '../../../domain/row-actions/offered-actions.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { flagText } from '../../core/texts/flag-text.ts';
import type { ColumnDefinition } from '../columns/column-definition.ts';
import { cellText, type ValueTexts } from './cell-text.ts';
import type { DrawnCell, DrawnRow } from './drawn-row.ts';
import type { ListRow, RowActionRights } from './list-row.ts';
import { controlOf, type RowControl } from './row-control.ts';
import { RowContexts } from './row-contexts.ts';

const isMarkup = (text: string) => /[<&]/.test(text);

/** Works out what a table shows of its rows, in the person's language. */
@Injectable()
export class RowDrawing {
  readonly #texts = inject(TranslateService);
  readonly #lookups = inject(LookupNames);
  readonly #contexts = inject(RowContexts);
  readonly #dates = inject(DatesService);
  readonly #values: ValueTexts = {
    [fieldTypesEnum.LOOKUPS]: (lookupId: number | string) => this.#lookups.lookupLanguageTranslations(lookupId),
    date: (day: string) => this.#dates.dbTimezoneFormat(day),
    datetime: (moment: string) => this.#dates.dbTimezoneFormatWithHours(moment),
  };
  readonly #words = new WeakMap<ListRow, unknown>();

  draw(rows: readonly ListRow[], columns: readonly ColumnDefinition[], details: readonly ColumnDefinition[], rights: RowActionRights): DrawnRow[] {
    for (const row of rows) this.#markEnabled(row);
    const controlsOf = this.#controls(rights);
    return rows.map((row) => ({
      row,
      cells: columns.map((column) => this.#cell(row, column)),
      details: details.map((column) => this.#cell(row, column)),
      controls: controlsOf(row),
    }));
  }

  drawForPhone(rows: readonly ListRow[]): ListRow[] {
    for (const row of rows) {
      this.#markEnabled(row);
      this.#nameStatus(row);
    }
    return drawPhoneLines([...rows]);
  }

  /** What is offered for the row at this moment. */
  controlsOf(row: ListRow, rights: RowActionRights): RowControl[] {
    return this.#controls(rights)(row);
  }

  #controls(rights: RowActionRights): (row: ListRow) => RowControl[] {
    const offer = actionsFor(rights);
    const context = this.#contexts.now();
    const textOf = (key: string) => this.#texts.instant(key) as string;
    return (row) => offer(row, context).map((offered) => controlOf(offered, row, textOf));
  }

  #cell(row: ListRow, column: ColumnDefinition): DrawnCell {
    const text = flagText(cellText(row, column, this.#values), this.#texts);
    return { column, text, isMarkup: isMarkup(text) };
  }

  /** The server writes a status out in English; people read it as in the tables. */
  #nameStatus(row: ListRow): void {
    const status = row['status'] as LookupRef | undefined;
    const name = status?.lookup_id && this.#lookups.lookupLanguageTranslations(status.lookup_id);
    if (!name || row.rawLines) return;
    row.mobile_display_data = row.mobile_display_data?.map((line) => (line === codeInWords(status.lookup_name) ? name : line));
  }

  /** A row comes with a word for its state; a switch that has been pressed since counts more. */
  #markEnabled(row: ListRow): void {
    if (this.#words.has(row) && this.#words.get(row) === row.is_enabled) return;
    this.#words.set(row, row.is_enabled);
    row.isEnabled = row.is_enabled === 'Yes';
  }
}
