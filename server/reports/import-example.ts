import { textIn } from '../../domain/admin/config/languages.ts';
import { lookupCode } from '../../domain/admin/config/lookup-code.ts';
import { userProfile } from '../../domain/admin/users/user-profile.ts';
import { dayIn } from '../../domain/dates/utc-offset.ts';
import { allSpecs, specAt } from '../../domain/records/field-specs.ts';
import { valueAt } from '../../domain/records/paths.ts';
import { copyPathsOf } from '../../domain/records/reference-values.ts';
import { unlessRefused } from '../engine/http/refusal.ts';
import type { AnyCollection } from '../engine/records/collection.ts';
import { noOrYes } from '../engine/records/no-or-yes.ts';
import { pickRecords } from '../engine/records/read-records.ts';
import { sharedRecords } from '../engine/records/shared-records.ts';
import type { Cell } from '../engine/reports/workbooks.ts';
import type { Work } from '../engine/work.ts';

/** By the last step of a column's name. */
const TEXTS: Readonly<Record<string, string>> = {
  user_account: 'ann.lee',
  display_name: 'Ann Lee',
  f_name: 'Ann',
  fname: 'Ann',
  l_name: 'Lee',
  lname: 'Lee',
  nick_name: 'Annie',
  email: 'ann.lee@example.org',
  phone: '2025550142',
  alternative_phone: '2025550142',
  mobile_number: '2025550142',
  phone_extn: '12',
  address_label: 'Home',
  address_line1: '12 Park Road',
  address_line2: 'Second floor',
  city: 'Springfield',
  ZIP: '10001',
};
/** The role that most people have. */
const USUAL: Readonly<Record<string, string>> = { USER_ROLES: 'ENTERPRISE_END_USER' };
const YEAR_MS = 365 * 86_400_000;

/** "task_number" gives "T1", "group_name" gives "Group 1", and "project_description" gives "Project description". */
function inventedText(name: string): string {
  const words = name.replace(/_(name|num|number)$/, '').replaceAll('_', ' ');
  const title = words.charAt(0).toUpperCase() + words.slice(1);
  if (/_num(ber)?$/.test(name)) return `${title.charAt(0)}1`;
  return name.endsWith('_name') ? `${title} 1` : title;
}

function exampleDate(path: string, { now }: Work): Date {
  const years = /birth/.test(path) ? -20 : /(^|[._])(end|to|expiry|expected|delivery)_/.test(path) ? 1 : 0;
  return new Date(dayIn(new Date(now.getTime() + years * YEAR_MS)));
}

async function codeName(type: string, enterpriseId: number, language: string, { records }: Work): Promise<Cell> {
  const codes = await sharedRecords(records, lookupCode, enterpriseId, [
    { path: 'lookupType.lookup_type_name', is: type },
  ]);
  const code = codes.find((one) => one.lookup_name === USUAL[type]) ?? codes[0];
  return code && textIn(code, 'lookup_display_name', language);
}

/** Of a column that must name another record: that record's collection, and its field that the column holds. */
function namedBy(path: string, { core }: AnyCollection): readonly [to: string, field: string] | undefined {
  for (const [at, spec] of allSpecs(core.fields))
    if (spec.kind === 'reference' && spec.required)
      for (const [column, field] of copyPathsOf(spec, at)) if (column === path) return [spec.view ?? spec.to, field];
  return undefined;
}

/** What a field holds in one of the records that the caller could choose. */
async function chosenValue(from: AnyCollection, field: string, enterpriseId: number, work: Work): Promise<Cell> {
  const query = { 'enterprise.enterprise_id': String(enterpriseId), limit: '1' };
  const [first] = (await unlessRefused(pickRecords(from, query, work))) ?? [];
  return (valueAt(first, field) ?? (from.core.display === field ? valueAt(first, 'NAME') : undefined)) as Cell;
}

/** What the column would hold of a record that is there. */
async function knownValue(path: string, into: AnyCollection, enterpriseId: number, work: Work): Promise<Cell> {
  if (path.endsWith('user_account')) {
    const importer = await work.records.get(userProfile, work.caller.profileId);
    return importer?.enterprise.enterprise_id === enterpriseId ? importer.user_account : undefined;
  }
  const [to = '', field = ''] = namedBy(path, into) ?? [];
  const from = work.server.collection(to);
  return from && chosenValue(from, field, enterpriseId, work);
}

/** Its columns don't suffice to make a record, so they change one that is there. */
const onlyChanges = ({ core, import: taken }: AnyCollection): boolean =>
  Object.entries(core.fields ?? {}).some(
    ([path, spec]) =>
      spec?.required === true && !taken!.columns.some((column) => `${column}.`.startsWith(`${path.split('.')[0]}.`)),
  );

async function exampleOf(
  path: string,
  into: AnyCollection,
  enterpriseId: number,
  language: string,
  work: Work,
): Promise<Cell> {
  const known = into.import!.example?.[path as never];
  if (known !== undefined) return known;
  const [name, spec] = [path.split('.').at(-1)!, specAt(into.core.fields, path)];
  if (spec && into.import!.key.includes(path as never) && onlyChanges(into))
    return chosenValue(into, path, enterpriseId, work);
  // Such a text names something else, which may not be there.
  if (spec?.kind === 'text' && !spec.required && name.endsWith('_name') && !TEXTS[name]) return undefined;
  switch (spec?.kind) {
    case 'date':
    case 'datetime':
      return exampleDate(path, work);
    case 'number':
      return Math.max(spec.min ?? 0, Math.min(spec.max ?? 100, 100));
    case 'flag':
      return noOrYes(true, language);
    case 'lookup':
      return codeName(spec.type, enterpriseId, language, work);
    case 'text':
      return (TEXTS[name] ?? (spec.format === 'digits' ? '1001' : inventedText(name))).slice(0, spec.max);
    default:
      return knownValue(path, into, enterpriseId, work);
  }
}

/**
 * A filled-in row for an import's template. What it can't tell stays empty; so does a line that may be missing, where it
 * would have to name a record that isn't there yet.
 */
export async function exampleRow(
  into: AnyCollection,
  enterpriseId: number,
  language: string,
  work: Work,
): Promise<Cell[]> {
  const columns: readonly string[] = into.import!.columns;
  const row = await Promise.all(columns.map((path) => exampleOf(path, into, enterpriseId, language, work)));
  const listOf = (path: string) => path.split('.')[0]!;
  const unnamed = columns.filter((path, i) => {
    const list = into.core.fields?.[listOf(path)];
    return list?.kind === 'lines' && !list.required && !list.min && row[i] === undefined && namedBy(path, into);
  });
  const left = new Set(unnamed.map(listOf));
  return row.map((cell, i) => (left.has(listOf(columns[i]!)) ? undefined : cell));
}
