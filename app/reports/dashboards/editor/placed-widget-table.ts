import { inject, Injectable } from '@angular/core';
import { placedWidget, type DashboardWidget } from '../../../../domain/reports/dashboards/dashboard.ts';
import { placedParameters } from '../../../../domain/reports/parameter-values.ts';
import { DatesService } from '../../../core/dates/dates-service.ts';
import { TextForms } from '../../../core/texts/text-forms.ts';
import type { FormContext, FormPlace } from '../../../framework/forms/form-context.ts';
import type { FormField, Values } from '../../../framework/forms/form-field.ts';
import { FormFields } from '../../../framework/kinds/form-fields.ts';
import type { LineTable } from '../../../framework/lines/line-table.ts';
import { DashboardService } from '../dashboard-service.ts';

const WIDGET = 'COMMON_PAGE_TITLES.WIDGET';
const POSITION = [
  ['DASHBOARDS.ROWS', 'rows'],
  ['DASHBOARDS.COLS', 'cols'],
  ['DASHBOARDS.X', 'x'],
  ['DASHBOARDS.Y', 'y'],
] as const;
const ENABLED = ['COMMON_FIELDS.ENABLED', 'display_enable'] as const;

/** The table of one device type's widgets, with its dialogs. */
@Injectable()
export class PlacedWidgetTable {
  readonly #dashboards = inject(DashboardService);
  readonly #dates = inject(DatesService);
  readonly #forms = inject(TextForms);
  readonly #kind = {
    core: placedWidget,
    fields: {
      widget_id: { label: WIDGET, wide: true, changed: (context: FormContext) => this.#detailsOf(context) },
      ...Object.fromEntries(POSITION.map(([label, name]) => [name, { label }])),
      widget_enabled: { label: ENABLED[0] },
      widget_params: {
        label: 'REPORTS.PARAMETERS',
        control: () => import('./parameter-values.component.ts').then((file) => file.ParameterValuesComponent),
        when: ({ values }: FormContext<DashboardWidget>) => !!values.widget_params?.length,
        wide: true,
      },
    },
  };
  readonly #fields = inject(FormFields).layout(this.#kind, 'create') as FormField[];

  of({ mode, enterprise }: FormPlace, placed: () => readonly DashboardWidget[]): LineTable<DashboardWidget> {
    // The editor tells of the definition, the view of the placed entry.
    const stampsOf = ({ createdAt, updatedAt }: DashboardWidget) => ({
      widget_createdAt: this.#dates.dbTimezoneFormatWithHours(createdAt),
      widget_updatedAt: this.#dates.dbTimezoneFormatWithHours(updatedAt),
    });
    const belowAll = () => Math.max(0, ...placed().map(({ y, rows }) => y + rows));
    return {
      name: WIDGET,
      columns: [
        { header: WIDGET, field: 'widget_name' },
        ...POSITION.map(([header, field]) => ({ header, field, class: 'text-end' })),
        { header: 'COMMON_RECORD_HISTORY.CREATED_DATE', field: 'widget_createdAt' },
        { header: 'COMMON_RECORD_HISTORY.LAST_UPDATED_DATE', field: 'widget_updatedAt' },
        { header: ENABLED[0], field: ENABLED[1] },
      ],
      phone: [[WIDGET, 'widget_name'], ...POSITION, ENABLED],
      row: (entry) => ({
        display_enable: !!entry.widget_enabled,
        ...((mode === 'view' || !entry.widget_createdAt) && stampsOf(entry)),
      }),
      fields: this.#fields,
      place: () => ({ enterprise, kind: this.#kind }),
      values: (entry) => ({ rows: 2, cols: 3, x: 0, y: belowAll(), widget_enabled: true, ...entry }),
      same: (a, b) => a.widget_id === b.widget_id,
      sameOnEdit: true,
    };
  }

  async #detailsOf({ values }: FormContext): Promise<Values> {
    const id = values['widget_id'] as number | null;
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
