/*
 * Describes a statistic that belongs to a page of an application: a script that gets the figures,
 * the HTML that shows them and the parameters of the script. PageStat is the form in which the
 * page receives it, with the figures already in the HTML. The fields that tie a record to its page
 * are kept apart in onPageFields, so that the settings of a page can use the same ones.
 */
import type { ApplicationPage } from '../../admin/config/module-settings.ts';
import { flag, lines, lookup, number, object, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import type { WidgetParameter } from '../parameter-values.ts';
import { parameterLines, STAT_NAMES } from '../parameters.ts';
import { LONGEST_SCRIPT } from '../query/parse-query.ts';
import type { WithQuery } from '../query/query-fault.ts';

export interface OnPage {
  application: LookupRef;
  page: ApplicationPage;
}

/**
 * Spread into the fields of both statDefinition and statSetting, so a change here affects both.
 * The dotted names describe values inside the page object, which is itself required.
 */
export const onPageFields = {
  application: lookup('APPLICATION_NAMES', { required: true, fixed: true }),
  page: object({ required: true }),
  'page.page_id': number({ required: true, fixed: true }),
  'page.page_name': text({ required: true, max: 120 }),
  'page.page_display_name': text({ max: 120 }),
  'page.underlying_tables': lines<{ name: string }>({ withoutIds: true, fields: { name: text({ max: 120 }) } }),
};

export interface StatDefinition extends TenantRecord, WithQuery, OnPage {
  stat_type: LookupRef;
  /**
   * Required, from 0 to 9999, so 0 is a valid place.
   */
  seq_number: number;
  stat_name: string;
  /**
   * Its field sets only a greatest length; a rule refuses a script that is missing or made up of
   * spaces, with a message of its own.
   */
  stats_query: string;
  description: string;
  is_enabled: boolean;
  /**
   * Checked like the script: HTML of nothing but spaces is refused. It may have up to 20,000
   * characters.
   */
  stat_html: string;
  stat_params?: WidgetParameter[];
}

/** A statistic as its page shows it. */
export interface PageStat {
  stat_display_name: string;
  /** With its figures filled in; quotes are written "&#34;". */
  stat_html: string;
  /** As a list's `condition` it selects the records behind the figure. Missing where they are not the page's. */
  whereCond?: object;
}

export const statDefinition = core<StatDefinition>({
  path: 'statdefinations',
  display: 'stat_name',
  search: ['stat_name', 'description', 'page.page_display_name'],
  page: 'STATS_DEFINITIONS',
  actions: { ACTIVATE: { right: 'ACTIVATE' }, INACTIVATE: { right: 'INACTIVATE' } },
  fields: {
    ...onPageFields,
    stat_name: text({ required: true, max: 80 }),
    seq_number: number({ required: true, min: 0, max: 9999 }),
    stat_type: lookup('STAT_TYPES', { required: true }),
    description: text({ required: true, max: 240 }),
    is_enabled: flag(true),
    stats_query: text({ max: LONGEST_SCRIPT }),
    stat_html: text({ max: 20_000 }),
    stat_params: parameterLines(STAT_NAMES),
  },
  rules: [
    ({ stats_query }) =>
      stats_query?.trim() ? undefined : { text: 'NEW_VARIABLES.VALID_PLEASE_ENTER_STAT_QUERY', field: 'stats_query' },
    ({ stat_html }) =>
      stat_html?.trim() ? undefined : { text: 'NEW_VARIABLES.VALID_PLEASE_ENTER_STAT_HTML', field: 'stat_html' },
  ],
  indexed: ['page.page_name'],
});
