import dayjs from 'dayjs';
import customParseFormat from 'dayjs/plugin/customParseFormat.js';
import utc from 'dayjs/plugin/utc.js';
import { isInRange } from '../../../domain/dates/date-range.ts';
import { roundAmount } from '../../../domain/records/amounts.ts';
import { keptNames, writableMembers } from '../../../domain/records/declared-names.ts';
import {
  type FieldSpec,
  type FieldSpecs,
  isColor,
  type LinesSpec,
  translations,
} from '../../../domain/records/fields.ts';
import { ownedInLines } from '../../../domain/records/line-rules.ts';
import { setAt, valueAt } from '../../../domain/records/paths.ts';
import { plainPhone } from '../../../domain/records/phone-number.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { copiesOf, keyOf } from '../../../domain/records/reference-values.ts';
import type { LanguageTranslationEntry, LookupRef } from '../../../domain/records/references.ts';
import { isEmpty } from '../../../domain/records/rules.ts';
import { jsonText } from '../database/json-text.ts';
import { refuseOddNames } from '../http/odd-names.ts';
import { badRequest, inside, missing, notValid, tooLong, tooShort } from '../http/refusal.ts';
import { cleanMarkup, MarkupOfTransaction } from './clean-markup.ts';

dayjs.extend(customParseFormat);
dayjs.extend(utc);

/** Server-written or computed fields, ignored in request bodies. */
export const NEVER_TAKEN = new Set([
  '_id',
  'ID',
  'NAME',
  'createdAt',
  'updatedAt',
  'created_by',
  'updated_by',
  'isEnabled',
  'enterpriseObj',
  'enterprises',
  'mobile_display_data',
  'mobile_lines_above',
  'listViewAlignmentSeperator',
  'enterprise',
]);
const DATE_PATTERNS = ['DD-MMM-YYYY HH:mm', 'DD-MMM-YYYY', 'YYYY-MM-DD HH:mm:ss', 'YYYY-MM-DD HH:mm'];
/** The length comes first: on a long text the rest takes quadratic time, as does the parser of dates. */
const EMAIL = /^(?=.{5,254}$)[^\s@]+@[^\s@]+\.[^\s@]+$/;
const LONGEST_DATE = 40;
/** Others could run scripts where they are opened. */
const WEB_ADDRESS = /^\s*https?:\/\//i;

const FLAGS = new Map(Object.entries({ true: true, Yes: true, false: false, No: false }));
const MOST_ENTRIES = 1000;
/** Each gets an id of its own while the record is written. */
const MOST_TRANSLATIONS = 100;
/** Any record may have them, whether its core declares them or not. */
const TRANSLATIONS = { language_translations: translations() };
const NESTED: ReadonlySet<FieldSpec['kind']> = new Set(['list', 'lines', 'object', 'translations']);

const mayShowPictures = (text: string) => text.includes('<') && /\b(?:src|style)\s*=/i.test(text);

type Fields = Record<string, unknown>;

export const isObject = (value: unknown): value is Fields =>
  value !== null && typeof value === 'object' && !Array.isArray(value);

const isBlank = (value: unknown) =>
  value === undefined || value === null || value === '' || (typeof value === 'string' && !value.trim());

/** A date or time in any of the forms that senders use; without a zone it is in UTC. */
export function readDate(value: unknown): string | undefined {
  if (typeof value === 'string' && value.length > LONGEST_DATE) return undefined;
  if (typeof value === 'number' || (typeof value === 'string' && /^\d{4}-\d{2}-\d{2}(T|$)/.test(value))) {
    // The machine's own zone plays no part.
    const date = new Date(/T[\d:.]+$/.test(String(value)) ? `${value}Z` : value);
    return Number.isNaN(date.getTime()) ? undefined : date.toISOString();
  }
  const date =
    typeof value === 'string'
      ? DATE_PATTERNS.map((pattern) => dayjs.utc(value, pattern, true)).find((found) => found.isValid())
      : undefined;
  return date?.toISOString();
}

export const isLookup = (value: unknown): value is LookupRef =>
  isObject(value) && Number.isSafeInteger(Number(value['lookup_id']));

/** Whether the stored record holds a date already, which it then keeps. */
type Holds = (date: string) => boolean;

function holdsOf(before?: object): Holds {
  let text: string | undefined;
  return (date) => (text ??= JSON.stringify(before) ?? '').includes(date);
}

/** The value to store for what came in, or nothing when it is no value of that kind. */
async function readValue(spec: FieldSpec, value: unknown, holds: Holds): Promise<unknown> {
  switch (spec.kind) {
    case 'text': {
      if (typeof value !== 'string' && typeof value !== 'number') return undefined;
      const text = spec.spaced ? String(value) : String(value).trim();
      const { min: least = 0, max: most = 20_000 } = spec;
      if (text.length > most) throw tooLong(most);
      if (text.trim().length < least) throw tooShort(least);
      const fits =
        (spec.format !== 'digits' || /^\d+$/.test(text)) &&
        (spec.format !== 'color' || isColor(text)) &&
        (spec.format !== 'email' || EMAIL.test(text)) &&
        (spec.format !== 'url' || (WEB_ADDRESS.test(text) && URL.canParse(text)));
      // Some pages show markup in texts like these, too.
      if (mayShowPictures(text)) await cleanMarkup(text);
      return !fits ? undefined : spec.format === 'phone' ? plainPhone(text) : text;
    }
    case 'number': {
      const number = typeof value === 'string' || typeof value === 'number' ? Number(value) : NaN;
      if (!Number.isFinite(number) || number < (spec.min ?? -Infinity) || number > (spec.max ?? Infinity))
        return undefined;
      return spec.format === 'amount' ? roundAmount(number) : number;
    }
    case 'flag':
      return FLAGS.get(String(value));
    case 'date':
    case 'datetime': {
      const date = readDate(value);
      return date && (isInRange(date) || holds(date)) ? date : undefined;
    }
    case 'lookup':
      if (spec.many)
        return Array.isArray(value) && value.length <= MOST_ENTRIES && value.every(isLookup) ? value : undefined;
      return isLookup(value) ? value : undefined;
    case 'reference':
      if (spec.many) return Array.isArray(value) && value.length <= MOST_ENTRIES ? value : undefined;
      return Array.isArray(value) ? undefined : value;
    case 'lines':
      return Array.isArray(value) && value.length <= (spec.max ?? MOST_ENTRIES) && value.every(isObject)
        ? Promise.all(value.map((line, place) => inside(String(place), readLine(spec, line, holds))))
        : undefined;
    case 'richtext':
      return typeof value === 'string' ? cleanMarkup(value) : undefined;
    case 'secret':
      return typeof value === 'string' && value.length <= (spec.max ?? 20_000) ? value : undefined;
    case 'translations':
      return Array.isArray(value) &&
        value.length <= MOST_TRANSLATIONS &&
        value.every((entry) => isObject(entry) && isObject(entry['language']))
        ? value
        : undefined;
    case 'list':
      return Array.isArray(value) ? value.filter((entry) => entry !== null) : undefined;
    case 'object':
      return isObject(value) ? value : undefined;
    case 'json':
      return value;
    case 'image':
    case 'file':
      return undefined;
  }
}

/** The declared fields of a line, its id, and the copies by which a reference may be found. */
async function readLine(spec: LinesSpec, sent: Fields, holds: Holds): Promise<Fields> {
  const { fields } = spec;
  const owned = ownedInLines(spec);
  const paths = Object.entries(fields).flatMap(([path, spec]) => [
    path,
    ...(spec?.kind === 'reference' && spec.flat ? copiesOf(spec).map(([key]) => keyOf(path, key)) : []),
  ]);
  const line: Fields = {};
  for (const path of ['_id', ...paths]) {
    const value = valueAt(sent, path);
    if (value !== undefined && !owned.includes(path)) setAt(line, path, value);
  }
  return cleanFields({ fields }, line, true, holds);
}

/** A translation names a field by its own name or by the end of it. */
async function cleanTranslations(core: Pick<AnyCore, 'fields'>, entries: readonly Fields[]): Promise<void> {
  const marked = Object.entries(core.fields ?? {}).flatMap(([path, spec]) =>
    spec?.kind === 'richtext' ? [`_${path}`] : [],
  );
  for (const entry of entries) {
    const { language_id, language_name, language_code } = entry['language'] as LanguageTranslationEntry['language'];
    entry['language'] = { language_id, language_name, language_code };
    for (const [name, text] of Object.entries(entry))
      if (typeof text === 'string' && marked.some((path) => path.endsWith(`_${name}`)))
        entry[name] = await cleanMarkup(text);
  }
}

/** An object of which some members are declared keeps these alone. */
function closeObjects(fields: FieldSpecs, record: Fields): void {
  for (const [path, names] of writableMembers(fields)) {
    const value = valueAt(record, path);
    if (isBlank(value) || (fields[path]?.kind ?? 'object') !== 'object') continue;
    if (!isObject(value)) throw notValid(path);
    for (const name of Object.keys(value)) if (!names.has(name)) delete value[name];
  }
}

/** Ignores what a change says of fields that are kept. Objects are sent whole, so theirs are put back. */
function leaveKept(fields: FieldSpecs, record: Fields, before: object): void {
  for (const name of keptNames(fields)) {
    const [top] = name.split('.') as [string];
    if (top === name) delete record[name];
    else if (top in record) setAt(record, name, valueAt(before, name));
  }
}

const isFileField = (spec: FieldSpec | undefined) => spec?.kind === 'image' || spec?.kind === 'file';

/**
 * What a request may write: known fields with values of their kind, others as they came. Refuses what can't be stored.
 * A change leaves alone what it does not name; a new record must have every required field.
 */
export async function cleanBody(
  core: AnyCore,
  body: unknown,
  owned: readonly string[],
  isNew: boolean,
  before?: object,
): Promise<Fields> {
  if (!isObject(body)) throw badRequest('The record is no object');
  refuseOddNames(body);
  const record = JSON.parse(jsonText(body)) as Fields;
  // Only shared records keep the enterprises' settings in `enterprises`; others may declare a field of that name.
  const untaken = [...NEVER_TAKEN].filter((name) => name !== 'enterprises' || !core.fields?.[name]);
  for (const name of [...untaken, ...owned]) delete record[name];
  // A form would read such a key as a path, and show its unchecked value in place of the field's.
  for (const name of Object.keys(record)) if (name.includes('.')) delete record[name];
  if (before) leaveKept(core.fields ?? {}, record, before);
  const cleaned = await cleanFields({ fields: { ...TRANSLATIONS, ...core.fields } }, record, isNew, holdsOf(before));
  MarkupOfTransaction.current?.refuseUnclean();
  return cleaned;
}

/** What an action takes of a request's body by fields of its own. Those that were left empty are missing. */
export async function takenValues(fields: FieldSpecs, body: Fields): Promise<Fields> {
  const names = new Set(Object.keys(fields).map((path) => path.split('.')[0]));
  const sent = Object.fromEntries(Object.entries(body).filter(([name]) => names.has(name)));
  refuseOddNames(sent);
  const values = await cleanFields({ fields }, JSON.parse(jsonText(sent)) as Fields, true, () => false);
  MarkupOfTransaction.current?.refuseUnclean();
  for (const [path, spec] of Object.entries(fields)) {
    if (spec?.kind === 'json') continue;
    const [holder, name] = path.includes('.')
      ? [valueAt(values, path.split('.')[0]!), path.split('.')[1]!]
      : [values, path];
    if (isObject(holder) && isBlank(holder[name])) delete holder[name];
  }
  return values;
}

/** Refuses what is no value of its field, and changes nothing. */
export async function checkValues(core: Pick<AnyCore, 'fields'>, record: object, isNew = false): Promise<void> {
  await cleanFields(core, structuredClone(record) as Fields, isNew, () => false);
}

async function cleanFields(
  core: Pick<AnyCore, 'fields'>,
  record: Fields,
  isNew: boolean,
  holds: Holds,
): Promise<Fields> {
  for (const [path, spec] of Object.entries(core.fields ?? {})) {
    if (!spec) continue;
    if (isFileField(spec)) {
      delete record[path];
      if ('name' in spec && !spec.many) delete record[spec.name];
      continue;
    }
    const [top] = path.split('.') as [string];
    const value = valueAt(record, path);
    if (!isNew && !(top in record)) continue;
    if (isBlank(value)) {
      if (spec.kind === 'secret') delete record[path];
      else if (spec.kind === 'flag' && isNew && (spec.start !== undefined || !spec.owned))
        setAt(record, path, spec.start ?? false);
      // Whether a reference is missing shows only when it is looked up.
      else if (spec.required === true && spec.kind !== 'reference' && (isNew || value !== undefined))
        throw missing(path);
      // Readers take what is there for entries.
      else if (typeof value === 'string' && NESTED.has(spec.kind)) setAt(record, path, null);
      continue;
    }
    const stored = await inside(path, readValue(spec, value, holds));
    if (stored === undefined) throw notValid(path);
    // Lines are counted when they are complete.
    if (spec.required === true && spec.kind !== 'lines' && isEmpty(stored)) throw missing(path);
    if (spec.kind === 'translations') await cleanTranslations(core, stored as Fields[]);
    setAt(record, path, stored);
  }
  closeObjects(core.fields ?? {}, record);
  return record;
}
