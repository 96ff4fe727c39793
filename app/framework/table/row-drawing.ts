/*
 * Turns rows and column definitions into cells, details and controls that are ready to show. Cell
 * texts, status tones and offered actions come from separate helpers and are joined here per row.
 * The results are plain values, so a change of language or rights shows only after drawing again.
 */
import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { drawPhoneLines } from '../../../domain/records/phone-list-lines.ts';
import { actionsFor } from '../../../domain/row-actions/offered-actions.ts';
import type { ColumnDefinition } from '../columns/column-definition.ts';
import { CellTexts } from './cell-texts.ts';
import type { DrawnCell, DrawnRow } from './drawn-row.ts';
import type { ListRow, RowActionRights } from './list-row.ts';
import { stateIn } from './record-state.ts';
import { controlOf, type RowControl } from './row-control.ts';
import { RowContexts } from './row-contexts.ts';

/** Works out what a table shows of its rows, in the person's language. */
@Injectable()
export class RowDrawing {
  readonly #texts = inject(TranslateService);
  readonly #cells = inject(CellTexts);
  readonly #contexts = inject(RowContexts);

  draw(
    rows: readonly ListRow[],
    columns: readonly ColumnDefinition[],
    details: readonly ColumnDefinition[],
    rights: RowActionRights,
  ): DrawnRow[] {
    // Built once per draw, so that all rows are judged by the same context and the same moment.
    const controlsOf = this.#controls(rights);
    const areOwn = rows.every(({ own }) => own);
    return rows.map((row) => ({
      row,
      cells: columns.map((column) => {
        // A row's own cells are used only if every row has them; in a mixed list all cells are
        // worked out from the columns. A field without an own cell falls back in the same way.
        const own = areOwn && row.own!.shown[column.field];
        return own ? { column, ...own } : this.#cell(row, column);
      }),
      details: details.map((column) => this.#cell(row, column)),
      controls: controlsOf(row),
    }));
  }

  drawForPhone(rows: readonly ListRow[]): ListRow[] {
    // The copy gives the callee a mutable array; the row objects in it are still the caller's.
    return drawPhoneLines([...rows]);
  }

  /** What is offered for the row at this moment. */
  controlsOf(row: ListRow, rights: RowActionRights): RowControl[] {
    return this.#controls(rights)(row);
  }

  #controls(rights: RowActionRights): (row: ListRow) => RowControl[] {
    const offer = typeof rights === 'function' ? rights : actionsFor(rights);
    const context = this.#contexts.now();
    const textOf = (key: string) => this.#texts.instant(key) as string;
    return (row) => offer(row, context).map((offered) => controlOf(offered, row, textOf));
  }

  #cell(row: ListRow, column: ColumnDefinition): DrawnCell {
    // The tone comes last, so it replaces any tone that the cell texts bring along.
    return { column, ...this.#cells.of(row, column), tone: stateIn(row, column.field) };
  }
}
