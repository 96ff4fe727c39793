import dayjs from 'dayjs';
import customParseFormat from 'dayjs/plugin/customParseFormat.js';
import utc from 'dayjs/plugin/utc.js';
import type { FieldSpec } from '../../../domain/records/fields.ts';
import { setAt, valueAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { jsonText } from '../database/json-text.ts';
import { badRequest } from '../http/refusal.ts';
import { cleanMarkup } from './clean-markup.ts';

dayjs.extend(customParseFormat);
dayjs.extend(utc);

/** Written by the server alone, or worked out for each reply: a copy that comes back means nothing. */
const NEVER_TAKEN = new Set([
  '_id', 'ID', 'NAME', 'createdAt', 'updatedAt', 'created_by', 'updated_by', 'isEnabled', 'enterpriseObj', 'enterprises',
  'mobile_display_data', 'listViewAlignmentSeperator', 'enterprise',
]);
const DATE_PATTERNS = ['DD-MMM-YYYY HH:mm', 'DD-MMM-YYYY', 'YYYY-MM-DD HH:mm:ss', 'YYYY-MM-DD HH:mm'];
const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;
/** Others could run scripts where they are opened. */
const WEB_ADDRESS = /^\s*https?:\/\//i;

type Fields = Record<string, unknown>;

export const isObject = (value: unknown): value is Fields =>
  value !== null && typeof value === 'object' && !Array.isArray(value);

const ODD_NAMES = new Set(['__proto__', 'constructor', 'prototype']);

/** Refuses names that a store or an object could take for more than a field, at any depth. */
function refuseOddNames(value: unknown, depth = 0): void {
  if (depth > 40) throw badRequest('The record is nested too deeply');
  if (Array.isArray(value)) return value.forEach((entry) => refuseOddNames(entry, depth + 1));
  if (!isObject(value)) return;
  for (const [name, entry] of Object.entries(value)) {
    if (name.startsWith('$') || ODD_NAMES.has(name) || name.includes('\0') || !name.isWellFormed())
      throw badRequest(`Not a field: ${name}`);
    refuseOddNames(entry, depth + 1);
  }
}

const isBlank = (value: unknown) =>
  value === undefined || value === null || value === '' || (typeof value === 'string' && !value.trim());

function readDate(value: unknown): string | undefined {
  if (typeof value === 'number' || (typeof value === 'string' && /^\d{4}-\d{2}-\d{2}(T|$)/.test(value))) {
    const date = new Date(value);
    return Number.isNaN(date.getTime()) ? undefined : date.toISOString();
  }
  const date = typeof value === 'string' ? DATE_PATTERNS.map((pattern) => dayjs.utc(value, pattern, true)).find((found) => found.isValid()) : undefined;
  return date?.toISOString();
}

const isLookup = (value: unknown) => isObject(value) && Number.isSafeInteger(Number(value['lookup_id']));

/** The value to store for what came in, or nothing when it is no value of that kind. */
function readValue(spec: FieldSpec, value: unknown): unknown {
  switch (spec.kind) {
    case 'text': {
      if (typeof value !== 'string' && typeof value !== 'number') return undefined;
      const text = String(value);
      const fits =
        text.length <= (spec.max ?? 20_000) &&
        (spec.format !== 'digits' || /^\d+$/.test(text)) &&
        (spec.format !== 'email' || EMAIL.test(text)) &&
        (spec.format !== 'url' || (WEB_ADDRESS.test(text) && URL.canParse(text)));
      return fits ? text : undefined;
    }
    case 'number': {
      const number = typeof value === 'string' || typeof value === 'number' ? Number(value) : NaN;
      return Number.isFinite(number) && number >= (spec.min ?? -Infinity) && number <= (spec.max ?? Infinity)
        ? number
        : undefined;
    }
    case 'flag':
      return { true: true, Yes: true, false: false, No: false }[String(value)];
    case 'date':
    case 'datetime':
      return readDate(value);
    case 'lookup':
      if (spec.many) return Array.isArray(value) && value.every(isLookup) ? value : undefined;
      return isLookup(value) ? value : undefined;
    case 'reference':
      if (spec.many) return Array.isArray(value) ? value : undefined;
      return isObject(value) || Number.isSafeInteger(Number(value)) ? value : undefined;
    case 'richtext':
      return typeof value === 'string' ? cleanMarkup(value) : undefined;
    case 'secret':
      return typeof value === 'string' ? value : undefined;
    case 'translations':
      return Array.isArray(value) && value.every((entry) => isObject(entry) && isObject(entry['language'])) ? value : undefined;
    case 'list':
      return Array.isArray(value) ? value.filter((entry) => entry !== null) : undefined;
    case 'object':
      return isObject(value) ? value : undefined;
    case 'image':
    case 'file':
      return undefined;
  }
}

/** A translation names a field by its own name or by the end of it. */
async function cleanTranslations(core: AnyCore, entries: readonly Fields[]): Promise<void> {
  const marked = Object.entries(core.fields ?? {}).flatMap(([path, spec]) => (spec?.kind === 'richtext' ? [`_${path}`] : []));
  for (const entry of entries)
    for (const [name, text] of Object.entries(entry))
      if (typeof text === 'string' && marked.some((path) => path.endsWith(`_${name}`))) entry[name] = await cleanMarkup(text);
}

export const isFileField = (spec: FieldSpec | undefined) => spec?.kind === 'image' || spec?.kind === 'file';

/**
 * What a request may write: known fields with values of their kind, others as they came. Refuses what can't be stored.
 * A change leaves alone what it does not name; a new record must have every required field.
 */
export async function cleanBody(core: AnyCore, body: unknown, owned: readonly string[], isNew: boolean): Promise<Fields> {
  if (!isObject(body)) throw badRequest('The record is no object');
  refuseOddNames(body);
  const record = JSON.parse(jsonText(body)) as Fields;
  for (const name of [...NEVER_TAKEN, ...owned]) delete record[name];
  for (const [path, spec] of Object.entries(core.fields ?? {})) {
    if (!spec) continue;
    if (isFileField(spec)) {
      delete record[path];
      if ('name' in spec) delete record[spec.name];
      continue;
    }
    const [top] = path.split('.') as [string];
    const value = valueAt(record, path);
    if (!isNew && !(top in record)) continue;
    if (isBlank(value)) {
      if (spec.kind === 'secret') delete record[path];
      else if (spec.kind === 'flag' && isNew) setAt(record, path, spec.start ?? false);
      else if (spec.required && (isNew || value !== undefined)) throw badRequest(`Missing: ${path}`);
      continue;
    }
    const stored = await readValue(spec, value);
    if (stored === undefined) throw badRequest(`Not a valid value: ${path}`);
    if (spec.kind === 'translations') await cleanTranslations(core, stored as Fields[]);
    setAt(record, path, stored);
  }
  return record;
}
