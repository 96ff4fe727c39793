import { isDeepStrictEqual } from 'node:util';
import { keptNames } from '../../../domain/records/declared-names.ts';
import type { FieldSpecs, LinesSpec, LookupSpec, ReferenceSpec } from '../../../domain/records/fields.ts';
import { canEditLine, canRemoveLine, lineKey, ownedInLines } from '../../../domain/records/line-rules.ts';
import { setAt, valueAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import {
  cascadeOf,
  copiesOf,
  idKeyOf,
  keyOf,
  referencesIn,
  referenceTo,
  storedAs,
} from '../../../domain/records/reference-values.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { isMoved } from '../../../domain/records/rules.ts';
import { inside, missing, notAllowed, notValid, Refusal, taken } from '../http/refusal.ts';
import type { Work } from '../work.ts';
import { checkRecord } from './check-record.ts';
import { isLookup, isObject } from './clean-body.ts';
import { NamedRecords } from './named-records.ts';

type Fields = Record<string, unknown>;

/** A record or one of its lines, on its way into the store. */
interface Holder {
  readonly draft: Fields;
  readonly before?: object;
  /** A line is sent whole; a change of a record names only some fields. */
  readonly whole: boolean;
  /** The values that cascades read: a line's own over those of its record. */
  readonly values: Fields;
  readonly valuesBefore?: object;
}

const names = ({ draft, whole }: Holder, path: string) => whole || path.split('.')[0]! in draft;

async function resolveReference(spec: ReferenceSpec, path: string, holder: Holder, named: NamedRecords): Promise<void> {
  const { draft, before, values, valuesBefore } = holder;
  const idKey = idKeyOf(spec);
  const cascade = cascadeOf(spec, values);
  const moved = spec.strict !== false && !isDeepStrictEqual(cascade, cascadeOf(spec, valuesBefore));
  const sent = names(holder, path) || (spec.flat && spec.by !== undefined && names(holder, keyOf(path, spec.by)));
  const asked = referencesIn(spec, sent ? draft : before, path);
  if (!sent && spec.flat) for (const [key] of copiesOf(spec)) delete draft[keyOf(path, key)];
  if (!sent && !moved) return;

  const stored = referencesIn(spec, before, path);
  const isStored = (id: unknown) => stored.some((old) => old[idKey] === Number(id));
  await named.preload(
    spec,
    asked.map((one) => one[idKey]).filter((id) => moved || !isStored(id)),
    cascade,
  );
  const found = new Map<unknown, Fields>();
  for (const one of asked) {
    const id = one[idKey];
    const name = spec.by && one[spec.by];
    if (id === undefined && !name) continue;
    // What was valid when it was chosen stays so, although this caller may not be offered it now.
    const kept = moved ? undefined : stored.find((old) => typeof id !== 'object' && old[idKey] === Number(id));
    const record = kept ?? (await inside(path, named.find(spec, id, name, cascade)));
    if (!record && id === undefined)
      throw new Refusal(400, 'There is no such record', { text: 'IMPORTS.UNKNOWN', field: path });
    if (!record) throw notValid(path);
    const reference = kept ?? referenceTo<Fields>(spec, record);
    found.set(reference[idKey], reference);
  }
  if (spec.required === true && !found.size) throw missing(path);
  if (!sent) return;
  for (const [key, value] of storedAs(spec, path, [...found.values()]))
    if (found.size || valueAt(draft, key) !== undefined || valueAt(before, key) !== undefined) setAt(draft, key, value);
}

/** Rules and counts go by a code's name, so the name comes from the store. What the record holds already may stay. */
async function codeFor(type: string, sent: LookupRef, held: readonly LookupRef[], named: NamedRecords) {
  const lookup_id = Number(sent.lookup_id);
  const kept = held.find((code) => code.lookup_id === lookup_id);
  const isWhole = kept && (kept.description !== undefined || sent.description === undefined);
  return isWhole ? kept : ((await named.code(type, { ...sent, lookup_id })) ?? kept);
}

const codesIn = (holder: unknown, path: string) => [valueAt(holder, path) || []].flat() as LookupRef[];

async function resolveLookup(
  { type, many }: LookupSpec,
  path: string,
  { draft, before }: Holder,
  named: NamedRecords,
): Promise<void> {
  const codes: LookupRef[] = [];
  for (const sent of codesIn(draft, path)) {
    const code = await codeFor(type, sent, codesIn(before, path), named);
    if (!code) throw notValid(path);
    codes.push(code);
  }
  if (codes.length) setAt(draft, path, many ? codes : codes[0]);
}

/**
 * A change's body with the status that its id stands for, whatever name came along: which right the change takes goes by
 * the name. A status that doesn't exist is refused later, with all else that is not valid.
 */
export async function withKnownStatus(
  { fields, statusField = 'status' }: AnyCore,
  body: unknown,
  enterpriseId: number,
  work: Work,
  before: object,
): Promise<unknown> {
  const spec = fields?.[statusField];
  const sent = isObject(body) ? body[statusField] : undefined;
  if (spec?.kind !== 'lookup' || !isLookup(sent)) return body;
  const status = await codeFor(spec.type, sent, codesIn(before, statusField), new NamedRecords(work, enterpriseId));
  return status ? { ...(body as Fields), [statusField]: status } : body;
}

/** Blank values come back from a form as empty texts, as `null` or not at all. */
const filled = (line: object) => Object.fromEntries(Object.entries(line).filter(([, v]) => (v ?? '') !== ''));

const idIn = (spec: ReferenceSpec) => (reference: Fields) => reference[idKeyOf(spec)];
const idText = (id: unknown) => (typeof id === 'object' ? '' : String(id));
const idOf = (line: Fields) => idText(line['_id']);

async function resolveLines(spec: LinesSpec, path: string, holder: Holder, named: NamedRecords, work: Work) {
  const { draft, before } = holder;
  const removedIds = spec.removed ? [draft[spec.removed] ?? []].flat().map(idText) : [];
  if (spec.removed) delete draft[spec.removed];
  if (!names(holder, path) && !removedIds.length) return;

  const storedLines = (valueAt(before, path) || []) as Fields[];
  const stored = new Map(storedLines.filter((line) => '_id' in line).map((line) => [String(line['_id']), line]));
  const sent = (names(holder, path) ? valueAt(draft, path) || [] : structuredClone(storedLines)) as Fields[];
  const lines = (Array.isArray(sent) ? sent : []).filter((line) => !removedIds.includes(idOf(line)));
  const least = spec.min ?? (spec.required === true ? 1 : 0);
  if (lines.length < least)
    throw new Refusal(400, `Too few lines: ${path}`, { text: 'LINES.TOO_FEW', values: { least }, field: path });

  for (const [name, field] of Object.entries(spec.fields))
    if (field?.kind === 'reference') {
      const known = new Set(storedLines.flatMap((line) => referencesIn(field, line, name).map(idIn(field))));
      const cascadeIn = (line: Fields) => cascadeOf(field, { ...holder.values, ...line });
      for (const alike of Map.groupBy(lines, (line) => JSON.stringify(cascadeIn(line))).values()) {
        const ids = alike.flatMap((line) => referencesIn(field, line, name).map(idIn(field)));
        await named.preload(
          field,
          ids.filter((id) => !known.has(id)),
          cascadeIn(alike[0]!),
        );
      }
    }

  const known = new Set(lines.map(idOf).filter((id) => stored.has(id)));
  const ids = spec.withoutIds ? [] : await work.records.nextIds(lines.length - known.size);
  const keys = new Set<string>();
  for (const [place, line] of lines.entries()) {
    const old = stored.get(idOf(line));
    stored.delete(idOf(line));
    if (old || !spec.withoutIds) line['_id'] = old?.['_id'] ?? ids.shift();
    else delete line['_id'];
    for (const name of ownedInLines(spec)) if (old && name in old) line[name] = old[name];
    if (old) for (const name of keptNames(spec.fields)) setAt(line, name, valueAt(old, name));
    const values = { ...holder.values, ...line };
    const valuesBefore = { ...holder.valuesBefore, ...old };
    const resolved = resolve(spec.fields, { draft: line, before: old, whole: true, values, valuesBefore }, named, work);
    await inside(`${path}.${place}`, resolved);
    if (old && !canEditLine(spec, old) && !isDeepStrictEqual(filled(line), filled(old)))
      throw notAllowed(`A line can't be changed: ${path}`);
    await inside(`${path}.${place}`, checkRecord(spec, line, work, old));
    const key = lineKey(spec, line);
    if (key && keys.has(key)) throw taken(`${path}.${place}.${spec.unique!.at(-1)}`);
    if (key) keys.add(key);
  }
  if ([...stored.values()].some((gone) => !canRemoveLine(spec, gone)))
    throw notAllowed(`A line can't be removed: ${path}`);
  setAt(draft, path, lines);
}

async function resolve(fields: FieldSpecs, holder: Holder, named: NamedRecords, work: Work): Promise<void> {
  for (const [path, spec] of Object.entries(fields)) {
    if (spec?.kind === 'reference') await resolveReference(spec, path, holder, named);
    else if (spec?.kind === 'lookup') await resolveLookup(spec, path, holder, named);
    else if (spec?.kind === 'lines') await resolveLines(spec, path, holder, named, work);
    else continue;
    // Later cascades read the resolved value, not the bare id that may have been sent.
    Object.assign(holder.values, holder.draft);
    // What follows from it would be refused in its place.
    const record = holder.whole ? holder.draft : { ...holder.before, ...holder.draft };
    if (isMoved(spec, path, record, holder.before))
      await checkRecord({ fields: { [path]: spec } }, record, work, holder.before);
  }
}

/** Looks up what a cleaned draft names and fills in the copies; checks its lines against the stored ones. */
export function resolveRelations(
  core: Pick<AnyCore, 'fields'>,
  draft: Fields,
  enterpriseId: number,
  work: Work,
  before?: object,
): Promise<void> {
  const holder = { draft, before, whole: !before, values: { ...before, ...draft }, valuesBefore: before };
  return resolve(core.fields ?? {}, holder, new NamedRecords(work, enterpriseId), work);
}
