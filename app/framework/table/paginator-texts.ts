/*
 * Fills the paginator's labels from translations and builds its range text on demand.
 */
import { effect, inject, Injectable } from '@angular/core';
import { MatPaginatorIntl } from '@angular/material/paginator';
import { TranslateService } from '@ngx-translate/core';
import { figureText } from '../../core/amounts.ts';

/** The words of the paginator in the person's language. */
@Injectable()
export class PaginatorTexts extends MatPaginatorIntl {
  readonly #texts = inject(TranslateService);

  constructor() {
    super();
    effect(() => {
      const text = (key: string) => this.#texts.instant(`LISTS.${key}`) as string;
      this.firstPageLabel = text('FIRST_PAGE');
      this.previousPageLabel = text('PREVIOUS_PAGE');
      this.nextPageLabel = text('NEXT_PAGE');
      this.lastPageLabel = text('LAST_PAGE');
      // The paginator redraws its labels only on this signal, so it has to follow the assignments.
      this.changes.next();
    });
  }

  /**
   * Pages count from 0 here: page 2 of size 10 with 25 records gives 21 to 25, and no records give
   * 0 to 0.
   */
  override getRangeLabel = (page: number, size: number, total: number): string => {
    const first = page * size;
    return this.#texts.instant('LISTS.RANGE', {
      first: total ? first + 1 : 0,
      last: Math.min(first + size, total),
      total: figureText(total),
    }) as string;
  };
}
