/*
 * Creates the report definitions that enterprises start with, by two routes. The seed adds samples
 * in English to a few fixed enterprises, while addFirstDefinitions gives an added enterprise the
 * FOR_ALL samples in its chosen language. Both pass each compact Sample tuple to definitionOf,
 * which expands it into a full record. They differ in how codes are looked up, how the texts are
 * translated and how the date a year ago is reckoned.
 */
import type { EnterpriseRef, LookupRef } from '../../../domain/records/references.ts';
import {
  reportDefinition,
  type ReportDefinition,
  type ReportParameter,
} from '../../../domain/reports/report-definition.ts';
import { enterprise as enterpriseCore } from '../../../domain/admin/tenants/enterprise.ts';
import { languageIn } from '../../admin/users/people-preferences.ts';
import { lookupRef } from '../../admin/config/lookup-ref.ts';
import type { EnterpriseAdded } from '../../engine/records/hooks.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { words } from './first-definition-words.ts';

/**
 * What stands in more is laid over the defaults that definitionOf sets for a parameter.
 */
type Asked = readonly [name: string, label: string, type: string, more?: Partial<ReportParameter>];
type Sample = readonly [group: string, code: string, name: string, about: string, query: string, ...Asked[]];

const codesOf = (type: string): Partial<ReportParameter> => ({
  param_data_source_table: { table_name: 'LOOKUP_CODES' },
  param_data_source_column: type,
  param_data_source_display_col: 'lookup_display_name',
});
/**
 * Shared as one object on purpose: definitionOf finds it by identity to decide whether a report
 * can be scheduled, so an equal copy in a sample would not count. Being mandatory, it also gets
 * the date a year ago as its default.
 */
const SINCE: Asked = [
  'since',
  'From',
  'DATE',
  { description: 'The first day', is_mandatory: true, auto_increment_date_param: true },
];
const UNTIL: Asked = ['until', 'To', 'DATE', { description: 'The last day', auto_increment_date_param: true }];

/**
 * Names in dynamicParams, the $ references in the query and the parameter tuples below it have to
 * agree. Column names in double quotes double as keys into words, so a new wording here needs an
 * entry there to be translated.
 */
const PEOPLE: Sample = [
  'CORE_FEATURES_MANAGER',
  'PEOPLE',
  'Member directory',
  'The user accounts that you may see, with their role and status.',
  `const dynamicParams = ['role', 'name'];
{
  "tablename": "userprofiles",
  "match": { "user_role": "$role", "l_name": { "contains": "$name" } },
  "columns": { "Last name": "l_name", "First name": "f_name", "Role": "user_role", "Status": "status" },
  "sort": ["Last name", "First name"]
}`,
  ['role', 'Role', 'LIST', { description: 'Empty for all roles', ...codesOf('USER_ROLES') }],
  ['name', 'Last name', 'INPUT_TEXT', { description: 'Any part of it' }],
];
const EVENTS: Sample = [
  'EVENTS',
  'EVENTS',
  'Events and registrations',
  'The events of a period with their seats and registrations.',
  `const dynamicParams = ['since', 'until', 'seats'];
{
  "tablename": "events",
  "match": { "start_datetime": { "from": "$since", "to": "$until" }, "seat_limit": { "from": "$seats" } },
  "columns": {
    "Event": "event_name",
    "Start": "start_datetime",
    "Organizer": "organizer",
    "Seats": "seat_limit",
    "Registered": "count_active_registrations"
  },
  "sort": ["Start"]
}`,
  SINCE,
  UNTIL,
  ['seats', 'Fewest seats', 'INPUT_NUMBER', { description: 'Leaves out smaller events', value_restrict: '0–999999' }],
];
/**
 * Not part of FOR_ALL, so it is seeded in English only.
 */
const EFFORT: Sample = [
  'WORK',
  'EFFORT',
  'Hours by project',
  'Approved hours per project and month.',
  `const dynamicParams = ['since', 'until'];
{
  "tablename": "workeffortlogs",
  "match": { "status": "APPROVED", "effort_log_date": { "from": "$since", "to": "$until" } },
  "columns": {
    "Project": "work_project",
    "Month": { "month": "effort_log_date" },
    "Logs": { "count": true },
    "Billable hours": { "sum": "project_hours_b" },
    "Hours per log": { "average": "project_hours_tot" }
  },
  "group": ["Project", "Month"],
  "sort": ["Project", "-Month"]
}`,
  SINCE,
  UNTIL,
];

/** What every enterprise can run from its first day, since a query takes some learning. */
const FOR_ALL = [PEOPLE, EVENTS];

/**
 * Accepts a code lookup that answers at once, as in the seed, or with a promise, as lookupRef does
 * here; awaiting covers both. Without inOwnWords the texts stay as they are.
 */
async function definitionOf(
  [group, report_code, name, about, query, ...asked]: Sample,
  enterprise: EnterpriseRef,
  yearAgo: string,
  code: (type: string, name: string) => LookupRef | Promise<LookupRef>,
  inOwnWords = (text: string) => text,
): Promise<Partial<ReportDefinition>> {
  // The order of the spreads matters: more overrides the defaults, and the translated description
  // must follow it or the English one would win. For SINCE, is_mandatory ends as true and
  // default_value as the date a year ago.
  const parameters = asked.map(async ([parameter_name, label, type, more], i) => ({
    _id: i + 1,
    parameter_name,
    parameter_display_name: inOwnWords(label),
    parameter_type: await code('WIDGET_PARAMETER_TYPES', type),
    param_display_sequence: i + 1,
    is_enabled: true,
    is_mandatory: false,
    ...(more?.is_mandatory && { default_value: yearAgo, default_value_to_display: yearAgo }),
    ...more,
    ...(more?.description && { description: inOwnWords(more.description) }),
  }));
  // In the query each stretch between double quotes is offered for translation, and whatever has
  // no entry in words comes back unchanged. "Last name" becomes "Apellidos" both in the columns
  // and in the sort, so the two still agree. Case counts: the column "status" stays, while the
  // heading "Status" is translated.
  return {
    enterprise,
    report_group: await code('APPLICATION_NAMES', group),
    report_status: await code('REPORT_STATUSES', 'ACTIVE'),
    report_code,
    report_name: inOwnWords(name),
    description: inOwnWords(about),
    // The names of the columns.
    report_query: query.replace(/(?<=")[^"]+(?=")/g, inOwnWords),
    last_submission_report_path: '',
    schedulable_flag: asked.includes(SINCE),
    parameters: await Promise.all(parameters),
  };
}

/** In the language that the enterprise has chosen: they are its own from now on. */
export async function addFirstDefinitions({ enterprise, work }: EnterpriseAdded): Promise<void> {
  const { preferences } = (await work.records.get(enterpriseCore, enterprise.enterprise_id))!;
  // The order of these codes is that of the translations in each entry of words. For any other
  // language indexOf gives -1, no translation is found there, and the English text is used.
  const place = ['hd', 'sp', 'te'].indexOf(languageIn(preferences) ?? '');
  const inOwnWords = (text: string) => words[text]?.[place] ?? text;
  // A copy, because setUTCFullYear changes the date in place and work.now has to stay as it is.
  const yearAgo = new Date(work.now);
  yearAgo.setUTCFullYear(yearAgo.getUTCFullYear() - 1);
  for (const sample of FOR_ALL) {
    const code = (type: string, name: string) => lookupRef(work, type, name);
    const definition = await definitionOf(sample, enterprise, yearAgo.toISOString().slice(0, 10), code, inOwnWords);
    await work.records.insert(reportDefinition, definition);
  }
}

/**
 * Keyed by enterprise id. Object.entries yields the keys as strings, hence the Number below.
 */
const SAMPLES: Readonly<Record<number, readonly Sample[]>> = { 1: FOR_ALL, 3: [...FOR_ALL, EFFORT], 4: [PEOPLE] };

export default seed('report definitions', 40, async ({ add, enterprise, lookup, daysFromNow }) => {
  const yearAgo = daysFromNow(-365).slice(0, 10);
  for (const [id, samples] of Object.entries(SAMPLES))
    for (const sample of samples)
      await add(reportDefinition, await definitionOf(sample, enterprise(Number(id)), yearAgo, lookup));
});
