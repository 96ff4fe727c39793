/*
 * Declares the line table for the widgets placed on one device type: its fields, its columns and
 * the values a new line starts with. Choosing a widget in a line's dialog runs #detailsOf, which
 * loads the definition and returns the fields that depend on it, among them the parameters. Those
 * in turn decide whether the parameter editor appears.
 */
import { inject, Injectable } from '@angular/core';
import { type DashboardWidget, placedWidgets } from '../../../../domain/reports/dashboards/dashboard.ts';
import { placedParameters } from '../../../../domain/reports/parameter-values.ts';
import { DatesService } from '../../../core/dates/dates-service.ts';
import { TextForms } from '../../../core/texts/text-forms.ts';
import type { FormContext, FormPlace } from '../../../framework/forms/form-context.ts';
import type { KindField } from '../../../framework/forms/form-declaration.ts';
import type { LinesDeclaration } from '../../../framework/lines/lines-declaration.ts';
import { DashboardService } from '../dashboard-service.ts';

const POSITION = ['rows', 'cols', 'x', 'y'] as const;

/** The table of one device type's widgets, with its dialogs. */
@Injectable()
export class PlacedWidgetTable {
  readonly #dashboards = inject(DashboardService);
  readonly #dates = inject(DatesService);
  readonly #forms = inject(TextForms);

  of({ mode }: FormPlace, placed: () => readonly DashboardWidget[]): LinesDeclaration<DashboardWidget> {
    /** The editor tells of the definition, the view of the placed entry. */
    const stamp = (name: 'createdAt' | 'updatedAt', label: string): KindField<DashboardWidget> => ({
      label,
      in: [],
      view: {
        // With widget_createdAt present outside view mode, both stamps use the definition's dates,
        // which #detailsOf has already formatted; otherwise the entry's own raw date is formatted
        // here. $updated, for example, then reads widget_updatedAt.
        text: ({ values }) =>
          mode === 'view' || !values.widget_createdAt
            ? this.#dates.dbTimezoneFormatWithHours(values[name])
            : (values[`widget_${name}`] ?? ''),
      },
    });
    return {
      label: 'DASHBOARDS.WIDGETS',
      name: 'COMMON_PAGE_TITLES.WIDGET',
      core: placedWidgets,
      fields: {
        widget_id: {
          label: 'COMMON_PAGE_TITLES.WIDGET',
          wide: true,
          changed: (context) => this.#detailsOf(context),
        },
        rows: { label: 'DASHBOARDS.ROWS' },
        cols: { label: 'DASHBOARDS.COLS' },
        x: { label: 'DASHBOARDS.X' },
        y: { label: 'DASHBOARDS.Y' },
        $created: stamp('createdAt', 'COMMON_RECORD_HISTORY.CREATED_DATE'),
        $updated: stamp('updatedAt', 'COMMON_RECORD_HISTORY.LAST_UPDATED_DATE'),
        widget_enabled: { label: 'COMMON_FIELDS.ENABLED' },
        widget_params: {
          label: 'REPORTS.PARAMETERS',
          // Imported on demand, so the parameter editor is loaded only when a dialog needs it.
          control: () => import('./parameter-values.component.ts').then((file) => file.ParameterValuesComponent),
          when: ({ values }) => !!values.widget_params?.length,
          wide: true,
        },
      },
      columns: ['widget_id', ...POSITION, '$created', '$updated', 'widget_enabled'],
      phone: ['widget_id', ...POSITION, 'widget_enabled'],
      // A new widget goes below the lowest one. With one at y 0 of 2 rows and one at y 2 of 3
      // rows, y is max(0, 2, 5) = 5; on an empty board it is 0. Calling placed() here counts the
      // widgets present at that moment.
      start: () => ({ rows: 2, cols: 3, x: 0, y: Math.max(0, ...placed().map(({ y, rows }) => y + rows)) }),
    };
  }

  async #detailsOf({ values }: FormContext<DashboardWidget>): Promise<Partial<DashboardWidget>> {
    const id = values.widget_id;
    // Without an id nothing is fetched, yet the same keys are returned, with the description
    // undefined.
    const widget = id ? await this.#dashboards.getWidgetViewData(id) : undefined;
    return {
      widget_description: widget?.description,
      widget_username: this.#forms.changeUserNameFormat(widget?.updated_by),
      widget_createdAt: this.#dates.dbTimezoneFormatWithHours(widget?.createdAt),
      widget_updatedAt: this.#dates.dbTimezoneFormatWithHours(widget?.updatedAt),
      widget_params: placedParameters(widget?.widget_params, new Date()),
    };
  }
}
