import { inject, Pipe, type PipeTransform } from '@angular/core';
import { CellTexts } from '../../framework/table/cell-texts.ts';
import type { ListRow } from '../../framework/table/list-row.ts';

/** A moment as lists write it: in the person's zone and format. */
@Pipe({ name: 'callTime' })
export class CallTimePipe implements PipeTransform {
  readonly #cells = inject(CellTexts);

  transform(time: string): string {
    return this.#cells.of({ time } as unknown as ListRow, { field: 'time', type: 'datetime' }).text;
  }
}
