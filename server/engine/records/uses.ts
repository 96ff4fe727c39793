import { isDeepStrictEqual } from 'node:util';
import { lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { allSpecs } from '../../../domain/records/field-specs.ts';
import type { FieldSpecs, ReferenceSpec } from '../../../domain/records/fields.ts';
import { setAt, valueAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { idKeyOf, idPathOf, referencesIn, referenceTo, storedAs } from '../../../domain/records/reference-values.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { inUse } from '../http/refusal.ts';
import type { Work } from '../work.ts';
import type { AnyCollection } from './collection.ts';
import type { Condition } from './conditions.ts';
import { enterpriseIdOf } from './records.ts';

/** The first key of the advisory locks on single records. Key 1 is taken by the server's claim of the database. */
const RECORD_LOCK = 2;

/** Held by whoever is about to name the record; its removal waits for them. */
export const lockAgainstRemoval = (id: number, work: Work) =>
  work.tx.query(`select pg_advisory_xact_lock_shared(${RECORD_LOCK}, $1::int)`, [id]);

export const lockAllAgainstRemoval = (ids: readonly number[], work: Work) =>
  work.tx.query(`select pg_advisory_xact_lock_shared(${RECORD_LOCK}, id) from unnest($1::int[]) as id`, [
    ids.toSorted((a, b) => a - b),
  ]);

/** Only the own enterprise can name a tenant's record, which saves reading the records of all others. */
function naming(records: readonly StoredRecord[], spec: ReferenceSpec, path: string): Condition {
  const owners = new Set(records.map(enterpriseIdOf));
  const names = { path: idPathOf(spec, path), is: records.map(({ _id }) => _id) };
  return owners.has(0) || spec.anyEnterprise || spec.to === 'enterprises'
    ? names
    : { all: [{ path: 'enterprise.enterprise_id', is: [...owners] }, names] };
}

/** The reference fields of a collection that point to the given one. */
function namesOf(record: StoredRecord, of: AnyCore, by: AnyCollection): Condition[] {
  const lookupType = of.path === lookupCode.path ? valueAt(record, 'lookupType.lookup_type_name') : undefined;
  return allSpecs(by.core.fields).flatMap(([path, spec]): Condition[] => {
    if (spec.kind === 'lookup' && spec.type === lookupType) return [{ path: `${path}.lookup_id`, is: record._id }];
    return spec.kind === 'reference' && spec.to === of.path ? [naming([record], spec, path)] : [];
  });
}

/** Refuses to delete a record that others refer to. */
export async function refuseWhileUsed(record: StoredRecord, core: AnyCore, work: Work): Promise<void> {
  await work.tx.query(`select pg_advisory_xact_lock(${RECORD_LOCK}, $1::int)`, [record._id]);
  for (const other of work.server.areas.all('collection')) {
    const any = namesOf(record, core, other);
    const itself = other.core.path === core.path ? [{ not: { path: '_id', is: record._id } }] : [];
    if (any.length && (await work.records.first(other.core, { all: [{ any }, ...itself] }))) throw inUse();
  }
}

/** The records whose copies are out of date, by the reference that copies them and by their ids. */
type Outdated = ReadonlyMap<unknown, ReadonlyMap<unknown, StoredRecord>>;

function recopy(fields: FieldSpecs, holder: object, outdated: Outdated): void {
  for (const [path, spec] of Object.entries(fields)) {
    if (spec?.kind === 'lines')
      for (const line of (valueAt(holder, path) || []) as object[]) recopy(spec.fields, line, outdated);
    const records = outdated.get(spec);
    if (spec?.kind !== 'reference' || !records) continue;
    const references = referencesIn(spec, holder, path);
    const recordOf = (one: Record<string, unknown>) => records.get(one[idKeyOf(spec)]);
    if (!references.some(recordOf)) continue;
    const current = references.map((one) => {
      const record = recordOf(one);
      return record ? referenceTo<Record<string, unknown>>(spec, record) : one;
    });
    for (const [key, value] of storedAs(spec, path, current)) setAt(holder, key, value);
  }
}

/** Brings the copies of a changed record up to date in the records that name it. */
export const refreshCopies = (core: AnyCore, record: StoredRecord, before: object, work: Work): Promise<void> =>
  refreshAllCopies(core, [[before, record]], work);

/** Thousands may name one record, so each collection takes two statements. */
async function refreshAllCopies(
  core: AnyCore,
  changes: readonly (readonly [before: object, after: StoredRecord])[],
  work: Work,
): Promise<void> {
  for (const { core: other } of work.server.areas.all('collection')) {
    const outdated = new Map<unknown, ReadonlyMap<unknown, StoredRecord>>();
    const any = allSpecs(other.fields).flatMap(([path, spec]): Condition[] => {
      if (spec.kind !== 'reference' || spec.to !== core.path || spec.frozen) return [];
      const records = changes
        .filter(([before, after]) => !isDeepStrictEqual(referenceTo(spec, after), referenceTo(spec, before)))
        .map(([, after]) => after);
      if (!records.length) return [];
      outdated.set(spec, new Map(records.map((record) => [record._id, record])));
      return [naming(records, spec, path)];
    });
    if (!any.length) continue;
    const changed = await work.records.changeAll(other, { any }, (user) => {
      const copy = structuredClone(user);
      recopy(other.fields!, copy, outdated);
      return isDeepStrictEqual(copy, user) ? undefined : { updated_by: undefined, ...copy };
    });
    if (changed.length) await refreshAllCopies(other, changed, work);
  }
}
