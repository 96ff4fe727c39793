import type { AnyDecided } from './decided.ts';
import type { Choices, FieldSpec } from './fields.ts';
import { valueAt } from './paths.ts';
import { isPhoneNumber, NOT_A_PHONE } from './phone-number.ts';
import { idKeyOf, referencesIn } from './reference-values.ts';

/** A text key, with what goes into its text, and the path of the field that is wrong, if it is one. */
export interface Fault<Path extends string = string> {
  readonly text: string;
  readonly values?: Readonly<Record<string, string | number>>;
  readonly field?: Path;
}

/** What form and server know of a write, besides the record as it is to be. */
export interface Write<T = never> {
  readonly now: Date;
  /** The stored record; nothing while there is none. */
  readonly before?: T;
  /** Whether the field gets another value. In a new record all do. */
  changes(path: string): boolean;
}

/**
 * Gives what is wrong with a record or a line, or nothing. A text key alone is about no single field. While a form is
 * being filled in, any field may be missing.
 */
export type Rule<T, Given = Partial<T>> = (
  record: Given,
  write: Write<T>,
) => Fault<(keyof T & string) | `${keyof T & string}.${string}`> | string | undefined;
export type Condition<T> = (record: Partial<T>, write: Write<T>) => boolean;

/** What a record's core, or the `lines()` of one, says of it. */
export interface Ruled {
  readonly fields?: { readonly [path: string]: FieldSpec | undefined };
  readonly rules?: readonly Rule<never, never>[];
  readonly decided?: AnyDecided;
}

export const MISSING = 'COMMON_VALIDATION_MESSAGES.VALID_REQUIRED';
/** Somebody else has changed the record since it was read. */
export const CHANGED_MEANWHILE = 'FORMS.CHANGED_MEANWHILE';
/** Another record has the same value. */
export const TAKEN = 'COMMON_STATUS_CODES.409';
/** For a value that the field can't take. */
export const NOT_VALID = 'FORMS.NOT_VALID';
/** For a text of more than `length` characters. */
export const TOO_LONG = 'COMMON_VALIDATION_MESSAGES.VALID_MAX_LENGTH';
/** For a text of fewer than `length` characters. */
export const TOO_SHORT = 'COMMON_VALIDATION_MESSAGES.VALID_MIN_LENGTH';
/** For a fraction of what is counted. */
export const NOT_WHOLE = 'FORMS.NOT_WHOLE';
/** For a sheet that is imported: the importer can leave these columns out. */
export const COLUMNS_UNREAD = 'REFUSALS.COLUMNS_UNREAD';
export const WRONG_FILE = 'COMMON_VALIDATION_MESSAGES.VALID_FILETYPE';

export const isEmpty = (value: unknown): boolean =>
  value === undefined ||
  value === null ||
  (typeof value === 'string' && !value.trim()) ||
  (Array.isArray(value) && !value.length);

/** Forms empty fields with `null`, which is the same as none. */
const withoutNulls = (record: object) =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => value !== null)) as never;

const isPlain = (value: unknown): value is Record<string, unknown> =>
  Array.isArray(value) || (!!value && Object.getPrototypeOf(value) === Object.prototype);

/** Whether nothing was changed, although lines that were stored without an id get one with the next write. */
export function isUnchanged(before: unknown, after: unknown): boolean {
  if (isEmpty(before) && isEmpty(after)) return true;
  if (!isPlain(before) || !isPlain(after)) return JSON.stringify(before) === JSON.stringify(after);
  return Object.keys({ ...before, ...after }).every(
    (name) => (name === '_id' && before[name] === undefined) || isUnchanged(before[name], after[name]),
  );
}

export const writeOf = (record: object, now: Date, before?: object): Write => ({
  now,
  before: before as never,
  changes: (path) => !before || !isUnchanged(valueAt(before, path), valueAt(record, path)),
});

/** Whether the field must hold a value, by its flag or by its condition. */
export const isRequired = (spec: FieldSpec | undefined, record: object, write: Write): boolean =>
  typeof spec?.required === 'function' ? spec.required(withoutNulls(record), write) : !!spec?.required;

/** What was chosen, without the copies that may have become newer since. */
function chosenIn(spec: FieldSpec, record: unknown, path: string): unknown {
  const value = valueAt(record, path);
  // A flag that was never set is off, and forms store it so.
  if (spec.kind === 'flag') return !!value;
  if (spec.kind === 'reference') return referencesIn(spec, record, path).map((one) => one[idKeyOf(spec)] ?? '');
  if (spec.kind === 'lookup') return [value ?? []].flat().map((code) => (code as { lookup_id: unknown }).lookup_id);
  if (spec.kind === 'lines')
    return ((value ?? []) as object[]).map((line) =>
      Object.entries(spec.fields).map(([name, inner]) => inner && chosenIn(inner, line, name)),
    );
  // Texts were once stored with the blanks around them.
  return typeof value === 'string' ? value.trim() : value;
}

export const choicesOf = (spec: FieldSpec | undefined): Choices | undefined =>
  spec && 'options' in spec ? spec.options : undefined;

const isOffered = (choices: Choices | undefined, value: unknown): boolean =>
  !choices || isEmpty(value) || (typeof value !== 'object' && Object.hasOwn(choices, String(value)));

const isFraction = (spec: FieldSpec | undefined, value: unknown): boolean =>
  spec?.kind === 'number' && !spec.decimals && !spec.owned && Math.abs(Number(value)) % 1 > 0;

/** Whether the field holds another value or choice than before. */
export const isOther = (spec: FieldSpec | undefined, path: string, before: object, record: object): boolean =>
  spec
    ? !isUnchanged(chosenIn(spec, before, path), chosenIn(spec, record, path))
    : !isUnchanged(valueAt(before, path), valueAt(record, path));

/** Whether a field that keeps its first value would get another. */
export const isMoved = (spec: FieldSpec | undefined, path: string, record: object, before?: object): boolean =>
  spec?.fixed === true && !!before && isOther(spec, path, before, record);

/** Whether a decision fixes the field: nobody has taken it back, in this write either. */
export const isSettled = ({ decided }: Ruled, path: string, record: object, before?: object): boolean =>
  !!decided?.about.includes(path) &&
  !decided.reopen &&
  !!before &&
  decided.made(before) &&
  decided.made(withoutNulls(record));

const isWrongPhone = (spec: FieldSpec | undefined, value: unknown): boolean =>
  spec?.kind === 'text' && spec.format === 'phone' && !isEmpty(value) && !isPhoneNumber(String(value), spec.local);

function faultsOf(ruled: Ruled, record: object, write: Write): Fault[] {
  const { fields = {}, rules = [], decided } = ruled;
  // Those that are always required are checked with their values.
  const missing = Object.entries(fields).filter(
    ([path, spec]) =>
      typeof spec?.required === 'function' && isEmpty(valueAt(record, path)) && isRequired(spec, record, write),
  );
  const strange = Object.entries(fields).filter(([path, spec]) => !isOffered(choicesOf(spec), valueAt(record, path)));
  const fractions = Object.entries(fields).filter(([path, spec]) => isFraction(spec, valueAt(record, path)));
  const phones = Object.entries(fields).filter(([path, spec]) => isWrongPhone(spec, valueAt(record, path)));
  const moved = Object.entries(fields).filter(([path, spec]) => isMoved(spec, path, record, write.before));
  const settled = (decided?.about ?? []).filter(
    (path) => isSettled(ruled, path, record, write.before) && isOther(fields[path], path, write.before!, record),
  );
  const broken = rules.flatMap((rule) => rule(withoutNulls(record), write) ?? []);
  return [
    ...missing.map(([field]) => ({ text: MISSING, field })),
    ...strange.map(([field]) => ({ text: NOT_VALID, field })),
    ...fractions.map(([field]) => ({ text: NOT_WHOLE, field })),
    ...phones.map(([field]) => ({ text: NOT_A_PHONE, field })),
    ...[...moved.map(([field]) => field), ...settled].map((field) => ({ text: 'FORMS.FIXED', field })),
    ...broken.map((fault) => (typeof fault === 'string' ? { text: fault } : fault)),
  ];
}

/**
 * What a write would get wrong, on the record as it would be. What was as wrong before, at a field that the write leaves
 * alone, is not its fault: an old record can still be switched off.
 */
export function faultsIn(ruled: Ruled, record: object, now: Date, before?: object): Fault[] {
  const write = writeOf(record, now, before);
  const faults = faultsOf(ruled, record, write);
  if (!before || !faults.length) return faults;
  const known = faultsOf(ruled, before, writeOf(before, now, before));
  const isOld = ({ text, field }: Fault) => known.some((old) => old.text === text && old.field === field);
  return faults.filter((fault) => !isOld(fault) || (fault.field !== undefined && write.changes(fault.field)));
}
