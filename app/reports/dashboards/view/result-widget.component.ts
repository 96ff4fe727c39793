/*
 * Turns the result of a widget's query into what the template shows. The widget's HTML decides the
 * kind, and from the same columns and rows come the places of a map, the figures of a chart and
 * the markup filled with the first row. All of it is computed from `result`, so a new reading
 * needs no further call. `text` gives single cells their readable form, and the labels of the
 * figures go through it as well.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { placesOf } from '../../../../domain/reports/dashboards/places.ts';
import type { WidgetResult } from '../../../../domain/reports/dashboards/widget-definition.ts';
import { framedAddress, resultKindOf } from '../../../../domain/reports/dashboards/widget-markers.ts';
import { filledMarkup } from '../../../../domain/reports/filled-markup.ts';
import type { QueryCell } from '../../../../domain/reports/query/report-query.ts';
import { StoreFrameComponent } from '../../../commerce/index.ts';
import { figureText } from '../../../core/amounts.ts';
import { DatesService } from '../../../core/dates/dates-service.ts';
import { SafeMarkupPipe } from '../../../core/markup/safe-markup.ts';
import { chartOptions, colorOf } from '../../../framework/charts/chart-options.ts';
import { figureCell } from '../../../framework/charts/figure-cell.ts';
import { ChartComponent } from '../../../framework/charts/chart.component.ts';
import { AvatarComponent } from '../../../framework/table/avatar.component.ts';
import { MapWidgetComponent } from './map-widget.component.ts';

const MONTHS = ['JAN', 'FEB', 'MAR', 'APR', 'MAY', 'JUN', 'JUL', 'AUG', 'SEP', 'OCT', 'NOV', 'DEC'];

/** The rows of a widget's query: as a chart, a map, a table or a ranking, or its first row within the widget's own HTML. */
@Component({
  selector: 'app-result-widget',
  imports: [AvatarComponent, ChartComponent, MapWidgetComponent, SafeMarkupPipe, StoreFrameComponent, TranslatePipe],
  templateUrl: './result-widget.component.html',
  styleUrls: ['./widget-body.scss', './result-widget.component.scss'],
})
export class ResultWidgetComponent {
  readonly result = input.required<WidgetResult>();
  readonly name = input.required<string>();
  readonly #texts = inject(TranslateService);
  readonly #dates = inject(DatesService);

  protected readonly kind = computed(() => resultKindOf(this.result().widget_html));
  protected readonly site = computed(() => framedAddress(this.result().widget_html));
  /** The same places, read again, leave the map where it was moved to. */
  protected readonly places = computed(() => placesOf(this.result().columns, this.result().value), {
    equal: (a, b) => JSON.stringify(a) === JSON.stringify(b),
  });
  protected readonly markup = computed(() =>
    filledMarkup(this.result().widget_html, this.result().value[0], figureText),
  );
  /** The first column names a row, the second is its value. */
  protected readonly figures = computed(() => {
    const {
      columns: [name = '', amount = ''],
      value,
    } = this.result();
    // A cell that is missing or not a number counts as 0: "12.5" gives 12.5, while "n/a" and null
    // give 0.
    return value.map((row) => ({ label: this.text(row[name]), value: Number(row[amount]) || 0 }));
  });
  /**
   * At least 1, even without rows or with nothing but zeros, so dividing by it is defined.
   */
  protected readonly largest = computed(() => Math.max(1, ...this.figures().map(({ value }) => value)));
  protected readonly chart = computed(() => {
    const kind = this.kind();
    // These kinds are not drawn as charts, nor is a widget whose HTML names no kind.
    if (!kind || kind === 'table' || kind === 'top' || kind === 'map') return undefined;
    const legend = this.figures().map((figure, place) => ({ ...figure, color: colorOf(kind, figure, place) }));
    return { options: chartOptions(kind, this.figures(), true), legend };
  });

  /**
   * Judged by the first row alone; without rows no column counts as numbers.
   */
  protected isNumbers(column: string): boolean {
    return typeof this.result().value[0]?.[column] === 'number';
  }

  /**
   * Booleans and whatever else isn't a string are settled first, so the patterns below see only
   * strings.
   */
  protected text(cell: QueryCell | undefined): string {
    if (typeof cell === 'boolean') return this.#texts.instant(`COMMON_FIELDS.${cell ? 'YES' : 'NO'}`) as string;
    if (typeof cell !== 'string') return figureCell(cell);
    // A month such as "2024-03" gives `MONTHS[2]`, so the translation of MAR followed by 2024;
    // "2024-13" matches no pattern and stays as it is.
    const [, year, month] = /^(\d{4})-(0[1-9]|1[0-2])$/.exec(cell) ?? [];
    if (month) return `${this.#texts.instant(`COMMON_FIELDS.${MONTHS[Number(month) - 1]}`)} ${year}`;
    // A bare date is taken as midnight UTC and shown without hours.
    if (/^\d{4}-\d\d-\d\d$/.test(cell)) return this.#dates.dbTimezoneFormat(`${cell}T00:00:00.000Z`);
    // Only timestamps ending in Z get hours; other text passes unchanged.
    return /^\d{4}-\d\d-\d\dT[\d:.]+Z$/.test(cell) ? this.#dates.dbTimezoneFormatWithHours(cell) : cell;
  }
}
