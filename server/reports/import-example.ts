import { lookupCode } from '../../domain/admin/config/lookup-code.ts';
import { userProfile } from '../../domain/admin/users/user-profile.ts';
import { dayIn } from '../../domain/dates/utc-offset.ts';
import { specAt } from '../../domain/records/field-specs.ts';
import type { FieldSpec } from '../../domain/records/fields.ts';
import { valueAt } from '../../domain/records/paths.ts';
import { unlessRefused } from '../engine/http/refusal.ts';
import type { AnyCollection } from '../engine/records/collection.ts';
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

async function codeName(type: string, enterpriseId: number, { records }: Work): Promise<Cell> {
  const codes = await sharedRecords(records, lookupCode, enterpriseId, [
    { path: 'lookupType.lookup_type_name', is: type },
  ]);
  return (codes.find((one) => one.lookup_name === USUAL[type]) ?? codes[0])?.lookup_display_name;
}

/** The name of a record that is there, when the column names one of another kind. */
async function knownName(name: string, enterpriseId: number, work: Work): Promise<Cell> {
  if (name === 'user_account') return (await work.records.get(userProfile, work.caller.profileId))?.user_account;
  const named = work.server.areas.all('collection').find(({ core }) => core.display === name);
  if (!named) return undefined;
  const query = { 'enterprise.enterprise_id': String(enterpriseId), limit: '1' };
  const [first] = (await unlessRefused(pickRecords(named, query, work))) ?? [];
  return valueAt(first, name) as Cell;
}

async function exampleOf(path: string, spec: FieldSpec | undefined, enterpriseId: number, work: Work): Promise<Cell> {
  const name = path.split('.').at(-1)!;
  switch (spec?.kind) {
    case 'date':
    case 'datetime':
      return exampleDate(path, work);
    case 'number':
      return Math.max(spec.min ?? 0, Math.min(spec.max ?? 100, 100));
    case 'flag':
      return 'Yes';
    case 'lookup':
      return codeName(spec.type, enterpriseId, work);
    case 'text':
      return (TEXTS[name] ?? (spec.format === 'digits' ? '1001' : inventedText(name))).slice(0, spec.max);
    default:
      return knownName(name, enterpriseId, work);
  }
}

/** A filled-in row for an import's template. What it can't tell stays empty. */
export const exampleRow = ({ core, import: taken }: AnyCollection, enterpriseId: number, work: Work): Promise<Cell[]> =>
  Promise.all(taken!.columns.map((path) => exampleOf(path, specAt(core.fields, path), enterpriseId, work)));
