/*
 * Declares what a widget record holds and what it must satisfy. The field specs bound each value
 * by itself, and the rules then look across fields: a query has to be there, the first device
 * entry needs HTML, and the parameters must fit the query's declaration. WidgetResult is the other
 * side, the rows and the one HTML and theme that a device draws.
 */
import { flag, lines, lookup, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import type { WidgetParameter } from '../parameter-values.ts';
import { parameterLines, parametersFit, STAT_NAMES } from '../parameters.ts';
import { LONGEST_SCRIPT } from '../query/parse-query.ts';
import type { WithQuery } from '../query/query-fault.ts';
import type { QueryResult } from '../query/report-query.ts';
import type { DeviceGroup } from './device-groups.ts';

/**
 * The HTML for one device type. A type can't occur twice in a widget, since the lines are unique
 * by its lookup_id.
 */
export interface WidgetDeviceHtml extends DeviceGroup {
  widget_html: string;
}

export interface WidgetDefinition extends TenantRecord, WithQuery {
  widget_theme: LookupRef;
  widget_name: string;
  widget_query: string;
  /** Stored as typed, since markers are compared letter for letter; sanitised where it is shown. */
  widget_html: WidgetDeviceHtml[];
  description: string;
  is_enabled: boolean;
  widget_params?: WidgetParameter[];
}

/** A result set of a widget, with what is needed to draw it on the device that was asked for. */
export interface WidgetResult {
  /**
   * Gives the order of the columns. A row object can't, because JavaScript lists keys such as
   * "2024" before all others.
   */
  columns: string[];
  value: QueryResult['rows'];
  widget_html: string;
  widget_theme: string;
}

/**
 * STAT_NAMES goes to both the parameter lines and parametersFit, so that the rule reads the flag
 * under the key it is stored by. Only the first HTML entry is checked for content: an empty first
 * entry is refused even if the second is filled.
 */
export const widgetDefinition = core<WidgetDefinition>({
  path: 'widgetdefinitions',
  display: 'widget_name',
  search: ['widget_name', 'description'],
  page: 'WIDGET_DEFINITIONS',
  actions: { ACTIVATE: { right: 'ACTIVATE' }, INACTIVATE: { right: 'INACTIVATE' } },
  fields: {
    widget_name: text({ required: true, max: 80 }),
    widget_theme: lookup('UI_THEMES', { required: true }),
    description: text({ required: true, max: 240 }),
    is_enabled: flag(true),
    widget_query: text({ max: LONGEST_SCRIPT }),
    widget_html: lines<WidgetDeviceHtml>({
      withoutIds: true,
      unique: ['device_type.lookup_id'],
      fields: { device_type: lookup('WIDGET_TYPES', { required: true }), widget_html: text({ max: 20_000 }) },
    }),
    widget_params: parameterLines(STAT_NAMES),
  },
  rules: [
    ({ widget_query }) =>
      widget_query?.trim()
        ? undefined
        : { text: 'NEW_VARIABLES.VALID_PLEASE_ENTER_WIDGET_QUERY', field: 'widget_query' },
    ({ widget_html }) =>
      widget_html?.[0]?.widget_html
        ? undefined
        : { text: 'NEW_VARIABLES.VALID_PLEASE_ENTER_WIDGET_HTML', field: 'widget_html' },
    parametersFit('widget_query', 'widget_params', STAT_NAMES),
  ],
  // Dashboards tell their widgets apart by name.
  unique: [['widget_name']],
});
