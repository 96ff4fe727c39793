/*
 * Supplies the date picker with translated button names, each looked up once while the instance is
 * created.
 */
import { inject, Injectable } from '@angular/core';
import { MatDatepickerIntl } from '@angular/material/datepicker';
import { TranslateService } from '@ngx-translate/core';

/** The names of the date picker's buttons in the person's language. */
@Injectable()
export class CalendarLabels extends MatDatepickerIntl {
  /**
   * Must stand above the labels: fields are initialised in order, and each label already calls
   * #text, which reads this one.
   */
  readonly #texts = inject(TranslateService);

  override calendarLabel = this.#text('CALENDAR');
  override openCalendarLabel = this.#text('OPEN');
  override closeCalendarLabel = this.#text('CLOSE');
  override prevMonthLabel = this.#text('PREVIOUS_MONTH');
  override nextMonthLabel = this.#text('NEXT_MONTH');
  override prevYearLabel = this.#text('PREVIOUS_YEAR');
  override nextYearLabel = this.#text('NEXT_YEAR');
  override prevMultiYearLabel = this.#text('EARLIER_YEARS');
  override nextMultiYearLabel = this.#text('LATER_YEARS');
  override switchToMonthViewLabel = this.#text('CHOOSE_DAY');
  override switchToMultiYearViewLabel = this.#text('CHOOSE_YEAR');

  override formatYearRangeLabel(start: string, end: string): string {
    return this.formatYearRange(start, end);
  }

  #text(name: string): string {
    // The lookup is synchronous and isn't repeated, so a label keeps its text when the language
    // changes later.
    return this.#texts.instant(`DATE_PICKER.${name}`) as string;
  }
}
