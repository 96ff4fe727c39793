/*
 * Records which statistics a page shows, as a list of ids and names, using the page fields of the
 * definitions. A page has one setting for each application, and that setting must choose at least
 * one statistic.
 */
import { flag, list } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';
import { MISSING } from '../../records/rules.ts';
import { onPageFields, type OnPage } from './stat-definition.ts';

export interface StatOption {
  ID: number;
  NAME: string;
}

/** The statistics that one page of an enterprise shows. */
export interface StatSetting extends TenantRecord, OnPage {
  enabled_stats: StatOption[];
  is_enabled: boolean;
}

/**
 * Joins the names with semicolons, as in "Open;Closed". A missing list gives an empty text and
 * does not fail.
 */
export const statNames = (stats: readonly StatOption[] | null | undefined): string =>
  (stats ?? []).map(({ NAME }) => NAME).join(';');

export const statSetting = core<StatSetting>({
  path: 'statsettings',
  display: 'page.page_display_name',
  search: ['page.page_display_name', 'application.lookup_name'],
  page: 'STAT_SETTINGS',
  fields: { ...onPageFields, enabled_stats: list({ required: true }), is_enabled: flag(true) },
  rules: [({ enabled_stats }) => (enabled_stats?.length ? undefined : { text: MISSING, field: 'enabled_stats' })],
  unique: [['page.page_name', 'application.lookup_id']],
});
