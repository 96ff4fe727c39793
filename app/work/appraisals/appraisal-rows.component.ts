/*
 * Displays the rating rows it is given, checks them for missing responses and reports each change
 * by the place of its row. It holds no answers itself: a change goes out through `rowChange` and
 * is seen here only when the owner passes in new rows.
 */
import { Component, computed, inject, input, output, viewChildren } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { LookupRef } from '../../../domain/records/references.ts';
import { lacksResponse } from '../../../domain/work/appraisals/appraisal-steps.ts';
import { type AppraisalElementRating, LONGEST_RESPONSE } from '../../../domain/work/appraisals/appraisal.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { DropdownSingleselectComponent } from '../../framework/controls/dropdown-singleselect.component.ts';
import { type OptionId, sameId } from '../../framework/controls/option.ts';
import { TextareaComponent } from '../../framework/controls/textarea.component.ts';

/**
 * `place` is the index in the `rows` input, which the owner uses as its key. `changes` carries
 * just the answer that was changed; a key that is absent means untouched.
 */
export interface RowChange {
  readonly place: number;
  readonly changes: Pick<AppraisalElementRating, 'element_value' | 'rating_value'>;
}

/** The rows of one block, with inputs on the rating page and as texts on the view. The owner keeps the answers. */
@Component({
  selector: 'app-appraisal-rows',
  imports: [DropdownSingleselectComponent, TextareaComponent, TranslatePipe],
  templateUrl: './appraisal-rows.component.html',
  styleUrl: './appraisal-rows.component.scss',
})
export class AppraisalRowsComponent {
  readonly rows = input.required<readonly AppraisalElementRating[]>();
  readonly withInputs = input(false);
  readonly disabled = input(false);
  readonly rowChange = output<RowChange>();
  readonly #names = inject(LookupNames);

  protected readonly responses = viewChildren(TextareaComponent);
  protected readonly longest = LONGEST_RESPONSE;
  /**
   * Adds the display texts and the error flag to each row without changing the order, so an index
   * here is also valid in `rows`. A disabled table has no errors and therefore passes `isValid`.
   */
  protected readonly shown = computed(() =>
    this.rows().map((row) => ({
      ...row,
      group: this.#nameOf(row.element_group),
      rating: this.#nameOf(row.rating_value),
      options: (row.rating_options ?? []).map((one) => ({ ID: one.lookup_id, NAME: this.#nameOf(one) })),
      error: !this.disabled() && lacksResponse(row),
    })),
  );

  /** Gives the focus to the first row that needs a response. */
  isValid(): boolean {
    // The index of the row is used for the text area as well, which needs one text area for each
    // row in the same order. With no error the index is -1: nothing gets the focus and the result
    // is true.
    const place = this.shown().findIndex(({ error }) => error);
    this.responses()[place]?.focus();
    return place < 0;
  }

  protected changeRating(place: number, id: OptionId): void {
    // The dropdown gives only an id, so the full rating is looked up among the row's options. An
    // id that matches none emits `rating_value: undefined`, which clears the rating.
    const rating_value = this.rows()[place]!.rating_options?.find(({ lookup_id }) => sameId(lookup_id, id));
    this.rowChange.emit({ place, changes: { rating_value } });
  }

  #nameOf(code: LookupRef | undefined): string {
    // Falls back to the code's own name where there is no translation, and to an empty text where
    // there is no code.
    return code ? this.#names.lookupLanguageTranslations(code.lookup_id) || code.lookup_name : '';
  }
}
