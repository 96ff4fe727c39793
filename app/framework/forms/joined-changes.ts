import type { FieldSpec, FieldSpecs } from '../../../domain/records/fields.ts';
import { primaryIn } from '../../../domain/records/line-rules.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { idIn } from '../../../domain/records/reference-values.ts';
import { isUnchanged } from '../../../domain/records/rules.ts';
import type { Values } from './form-field.ts';
import { proposedSums } from './proposed-sums.ts';

/** The id that a line was given here, and the one that it has got instead. */
type NewId = readonly [name: string, given: unknown, id: unknown];

/** Two people's changes to the same value, and where both have changed the same. There, one's own stay. */
export interface Joined<T = unknown> {
  readonly value: T;
  readonly clashes: readonly string[];
  readonly newIds?: readonly NewId[];
}

/** What both have begun with, and what each has made of it. */
export interface Versions<T = unknown> {
  readonly before: T;
  readonly own: T;
  readonly others: T;
}

const mapped = <T, Result>({ before, own, others }: Versions<T>, one: (value: T) => Result) => ({
  before: one(before),
  own: one(own),
  others: one(others),
});

const isObject = (value: unknown): value is Values =>
  value !== null && typeof value === 'object' && Object.getPrototypeOf(value) === Object.prototype;

/** Whether a stored value has all that was entered: the server adds ids, copies and stamps. */
function holds(stored: unknown, entered: unknown): boolean {
  if (Array.isArray(stored) && Array.isArray(entered))
    return stored.length === entered.length && stored.every((one, i) => holds(one, entered[i]));
  return isObject(stored) && isObject(entered)
    ? Object.keys(entered).every((name) => holds(stored[name], entered[name]))
    : isUnchanged(stored, entered);
}

const ID_KEY = /(^|_)id$/i;
/** What names another record is one value, unless its members are declared. */
const isName = (value: Values) => Object.keys(value).some((name) => ID_KEY.test(name));

/** Attributes that nobody has filled in yet have a name, but no id. */
const idOf = (entry: unknown) =>
  isObject(entry)
    ? (entry['attribute_name'] ?? entry[Object.keys(entry).find((name) => ID_KEY.test(name))!])
    : undefined;

/** By what the entries of a list are known. */
function keyIn(spec: FieldSpec | undefined): ((entry: Values) => unknown) | undefined {
  if (spec?.kind === 'lines' && spec.withoutIds)
    return spec.unique && ((line) => JSON.stringify(spec.unique!.map((path) => valueAt(line, path))));
  if (spec?.kind === 'lines') return (line) => line['_id'];
  if (spec?.kind === 'lookup') return (code) => code['lookup_id'];
  if (spec?.kind === 'reference') return (one) => idIn(spec, one);
  if (spec?.kind === 'translations') return (entry) => valueAt(entry, 'language.language_id');
  if (spec && 'part' in spec) return (file) => (file instanceof File ? undefined : file[spec.name]);
  if (spec?.kind === 'list' && spec.knownBy) return (entry) => valueAt(entry, spec.knownBy!);
  if (spec?.kind === 'list' && spec.isChoice) return (entry) => idOf(entry) ?? JSON.stringify(entry);
  return idOf;
}

const VALUES = 'attribute_values';
const CHOICE: FieldSpecs = { [VALUES]: { kind: 'list', isChoice: true } };

/** What is declared of an entry's fields. An attribute with several values is a multiple choice. */
function specsIn(spec: FieldSpec | undefined, versions: readonly (Values | undefined)[]): FieldSpecs {
  if (spec?.kind === 'lines') return spec.fields;
  const values = versions.map((entry) => entry?.[VALUES]);
  return values.some((list) => Array.isArray(list) && list.length > 1) ? CHOICE : {};
}

/** Whether all entries that are stored can be told apart. */
function areKnown(lists: Versions<readonly Values[]>, keyOf: (entry: Values) => unknown): boolean {
  return Object.values(lists).every((list) => {
    const keys: unknown[] = list.map(keyOf).filter((key: unknown) => key !== undefined);
    return new Set(keys).size === keys.length && (list === lists.own || keys.length === list.length);
  });
}

/** Lines that were stored without an id get one with the next write: they are found again by what they hold, or by their place. */
function withIds({ before, own, others }: Versions<readonly Values[]>): Versions<readonly Values[]> {
  const isNamed = (line: Values) => line['_id'] !== undefined;
  if (before.every(isNamed)) return { before, own, others };
  const partnersIn = (lines: readonly Values[], known: readonly Values[]) => {
    const same = lines.map((line) => known.find((one) => isUnchanged(line, one) || isUnchanged(one, line)));
    return lines.map((line, i) => {
      const partner = same[i] ?? (same.includes(known[i]) ? undefined : known[i]);
      return isNamed(line) || !partner ? line : { ...line, _id: partner['_id'] };
    });
  };
  const named = partnersIn(before, others).map((line, i) => (isNamed(line) ? line : { ...line, _id: -1 - i }));
  return { before: named, own: partnersIn(own, named), others };
}

/** Gives a line that was added here the next number, where somebody else has added one with the same. */
function renumbered(spec: FieldSpec | undefined, line: Values, others: readonly Values[]): Values {
  const names = (spec?.kind === 'lines' && spec.numbered) || [];
  const next = names.flatMap((name) => {
    const taken = others.map((other) => Number(other[name]));
    return taken.includes(Number(line[name])) ? [[name, Math.max(...taken) + 1]] : [];
  });
  return next.length ? { ...line, ...Object.fromEntries(next) } : line;
}

const idsIn = (line: unknown) => (isObject(line) ? Object.entries(line).filter(([name]) => ID_KEY.test(name)) : []);

/** What was added along with a line, such as its translation, names it by its new id. */
function following(value: unknown, newIds: readonly NewId[]): unknown {
  if (!newIds.length || !Array.isArray(value)) return value;
  return value.map((line: unknown) => {
    if (!isObject(line) || line['_id'] !== undefined) return line;
    const changes = newIds.filter(([name, given]) => line[name] && Number(line[name]) === given);
    return { ...line, ...Object.fromEntries(changes.map(([name, , id]) => [name, id])) };
  });
}

function joinedLists(
  path: string,
  spec: FieldSpec | undefined,
  lists: Versions<readonly Values[]>,
  keyOf: (entry: Values) => unknown,
): Joined {
  const { before, own, others } = mapped(lists, (list) => new Map(list.map((one) => [keyOf(one), one])));
  const isWhole =
    spec?.kind === 'lookup' ||
    spec?.kind === 'reference' ||
    (spec && ('part' in spec || ('isChoice' in spec && spec.isChoice)));
  const { flag, isPrimary, marked } = primaryIn(spec?.kind === 'lines' ? spec : {});
  /** As another line becomes the primary one, the flags of this one change without anybody's touching it. */
  const isTouched = (known: Values | undefined, line: Values) =>
    !known || isPrimary(line) ? !isUnchanged(known, line) : !isUnchanged(marked(known, false), marked(line, false));
  const clashes: string[] = [];
  const joined: Values[] = [];
  const chosen = new Set<number>();
  const newIds: NewId[] = [];
  for (const entry of lists.own) {
    const key = keyOf(entry);
    const [known, other] = [before.get(key), others.get(key)];
    const at = `${path}.${joined.length}`;
    if (isPrimary(entry)) chosen.add(joined.length);
    if (key === undefined || (!other && !known)) {
      const line = renumbered(spec, entry, [...lists.others, ...joined]);
      newIds.push(
        ...idsIn(line).flatMap(([name, id]) => (id === entry[name] ? [] : [[name, entry[name], id] as const])),
      );
      joined.push(line);
    }
    // Some forms send only the entries that are not those of the record.
    else if (other && (isWhole || isUnchanged(known, entry))) joined.push(other);
    else if (other) {
      const both = joinedValues(specsIn(spec, [known, entry, other]), {
        before: known ?? {},
        own: entry,
        others: other,
      });
      joined.push(both.value);
      clashes.push(...both.clashes.map((name) => `${at}.${name}`));
    } else if (isTouched(known, entry)) {
      // Removed there, but changed here.
      joined.push(entry);
      clashes.push(at);
    }
  }
  for (const entry of lists.others) {
    const key = keyOf(entry);
    if (own.has(key)) continue;
    if (!before.has(key)) joined.push(entry);
    else if (isTouched(before.get(key), entry)) clashes.push(path);
  }
  // There is one primary line at most: of two that were chosen, the one that was chosen here.
  const primary = joined.flatMap((line, i) => (isPrimary(line) ? [i] : []));
  if (primary.some((i) => chosen.has(i)))
    for (const i of primary.filter((i) => !chosen.has(i))) {
      joined[i] = marked(joined[i]!, false);
      clashes.push(`${path}.${i}.${flag}`);
    }
  return { value: joined, clashes, newIds };
}

const shapeOf = (value: unknown) => JSON.stringify(value, (_, one: unknown) => (typeof one === 'boolean' ? 0 : one));

/** Of values in which nothing but flags differs, such as matrices of rights. */
function joinedFlags({ before, own, others }: Versions): unknown {
  if (typeof own === 'boolean') return own === before ? others : own;
  if (own === null || typeof own !== 'object') return own;
  const inner = ([name]: [string, unknown]) =>
    joinedFlags(mapped({ before, own, others }, (value) => (value as Values)[name]));
  const entries = Object.entries(own);
  return Array.isArray(own) ? entries.map(inner) : Object.fromEntries(entries.map((one) => [one[0], inner(one)]));
}

function joinedValue(specs: FieldSpecs, path: string, versions: Versions): Joined {
  const { before, own, others } = versions;
  if (isUnchanged(before, own) || holds(others, own)) return { value: others, clashes: [] };
  const spec = specs[path];
  // Of two values there is no third: who changed it decides. What was never set is off.
  if (spec?.kind === 'flag') return { value: !!before === !!own ? others : own, clashes: [] };
  const given = mapped(versions, (value) => value ?? []) as Versions<readonly Values[]>;
  const keyOf = Object.values(given).every(Array.isArray) && keyIn(spec);
  const lists = keyOf && spec?.kind === 'lines' && !spec.withoutIds ? withIds(given) : given;
  if (keyOf && areKnown(lists, keyOf)) return joinedLists(path, spec, lists, keyOf);
  if (isUnchanged(before, others)) return { value: own, clashes: [] };
  const { before: shape, ...shapes } = mapped(versions, shapeOf);
  if (shape === shapes.own && shape === shapes.others) return { value: joinedFlags(versions), clashes: [] };
  const isFree = !spec || spec.kind === 'object' || spec.kind === 'json' || spec.kind === 'list';
  const isDeclared = Object.keys(specs).some((name) => name.startsWith(`${path}.`));
  if (isFree && isObject(own) && isObject(others) && (isDeclared || !(isName(own) || isName(others))))
    return joinedValues(
      specs,
      mapped(versions, (value) => (isObject(value) ? value : {})),
      `${path}.`,
    );
  return { value: own, clashes: [path] };
}

/** What somebody else has changed meanwhile, beneath one's own changes to the same version. */
export function joinedValues(specs: FieldSpecs, versions: Versions<Values>, at = ''): Joined<Values> {
  const { before, own, others } = versions;
  const joined = Object.keys({ ...own, ...others }).map(
    (name) =>
      [
        name,
        joinedValue(
          specs,
          at + name,
          mapped(versions, (value) => value[name]),
        ),
      ] as const,
  );
  const newIds = joined.flatMap(([, one]) => one.newIds ?? []);
  // All private files of a record lie in one folder: only their names tell them apart.
  const files = at
    ? []
    : Object.entries(specs).filter(
        ([path, spec]) =>
          spec &&
          'part' in spec &&
          !spec.many &&
          valueAt(own, path) !== valueAt(before, path) &&
          !isUnchanged(valueAt(before, spec.name), valueAt(others, spec.name)),
      );
  const value = Object.fromEntries(
    joined.map(([name, { value, newIds: own }]) => [name, own?.length ? value : following(value, newIds)]),
  );
  const clashes = new Set([...joined.flatMap(([, { clashes }]) => clashes), ...files.map(([path]) => path)]);
  const isProposed = (record: Values, name: string) => record[name] === proposedSums(specs, record)[name];
  for (const [name, sum] of Object.entries(proposedSums(specs, value))) {
    // Two totals that nobody has overwritten differ only as the lines do.
    if (isProposed(own, name) && isProposed(others, name)) clashes.delete(name);
    else if (!isProposed(own, name) || !clashes.has(name)) continue;
    value[name] = sum;
  }
  return { value, clashes: [...clashes] };
}
