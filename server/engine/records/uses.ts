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
function naming(record: StoredRecord, spec: ReferenceSpec, path: string): Condition {
  const owner = enterpriseIdOf(record);
  const names = { path: idPathOf(spec, path), is: record._id };
  return owner === 0 || spec.anyEnterprise || spec.to === 'enterprises'
    ? names
    : { all: [{ path: 'enterprise.enterprise_id', is: owner }, names] };
}

/** The reference fields of a collection that point to the given one. */
function namesOf(record: StoredRecord, of: AnyCore, by: AnyCollection): Condition[] {
  const lookupType = of.path === lookupCode.path ? valueAt(record, 'lookupType.lookup_type_name') : undefined;
  return allSpecs(by.core.fields).flatMap(([path, spec]): Condition[] => {
    if (spec.kind === 'lookup' && spec.type === lookupType) return [{ path: `${path}.lookup_id`, is: record._id }];
    return spec.kind === 'reference' && spec.to === of.path ? [naming(record, spec, path)] : [];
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

function recopy(fields: FieldSpecs, holder: object, outdated: ReadonlySet<unknown>, record: StoredRecord): void {
  for (const [path, spec] of Object.entries(fields)) {
    if (spec?.kind === 'lines')
      for (const line of (valueAt(holder, path) || []) as object[]) recopy(spec.fields, line, outdated, record);
    if (spec?.kind !== 'reference' || !outdated.has(spec)) continue;
    const references = referencesIn(spec, holder, path);
    const isIt = (one: Record<string, unknown>) => one[idKeyOf(spec)] === record._id;
    if (!references.some(isIt)) continue;
    const current = references.map((one) => (isIt(one) ? referenceTo(spec, record) : one));
    for (const [key, value] of storedAs(spec, path, current)) setAt(holder, key, value);
  }
}

/** Brings the copies of a changed record up to date in the records that name it. */
export async function refreshCopies(core: AnyCore, record: StoredRecord, before: object, work: Work): Promise<void> {
  for (const { core: other } of work.server.areas.all('collection')) {
    const outdated = allSpecs(other.fields).filter(
      (entry): entry is [string, ReferenceSpec] =>
        entry[1].kind === 'reference' &&
        entry[1].to === core.path &&
        !entry[1].frozen &&
        !isDeepStrictEqual(referenceTo(entry[1], record), referenceTo(entry[1], before)),
    );
    if (!outdated.length) continue;
    const specs = new Set(outdated.map(([, spec]) => spec));
    const any = outdated.map(([path, spec]) => naming(record, spec, path));
    for (const { _id } of await work.records.find(other, { any })) {
      const user = await work.records.hold(other, _id);
      if (!user) continue;
      const changed = structuredClone(user);
      recopy(other.fields!, changed, specs, record);
      if (isDeepStrictEqual(changed, user)) continue;
      await refreshCopies(
        other,
        await work.records.update(other, _id, { updated_by: undefined, ...changed }),
        user,
        work,
      );
    }
  }
}
