import { valueAt } from '../../../domain/records/paths.ts';
import type { CoreOf } from '../../../domain/records/record-core.ts';
import type { FieldPath } from '../../../domain/records/fields.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { badRequest } from '../http/refusal.ts';
import type { Work } from '../work.ts';
import { enterpriseIdOf, type Stored } from './records.ts';

/** The enterprise's record with the same key. The key stays locked, so two that come at once make one record. */
export async function holdByKey<T extends object = StoredRecord>(
  work: Work,
  core: CoreOf<T>,
  key: readonly string[],
  record: object,
  enterpriseId: number,
): Promise<Stored<T> | undefined> {
  const same = key.map((path) => {
    const value = valueAt(record, path);
    if (!['string', 'number', 'boolean'].includes(typeof value) || value === '') throw badRequest(`Missing: ${path}`);
    return { path, is: String(value).toLowerCase() };
  });
  await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', [JSON.stringify([core.path, enterpriseId, same])]);
  return work.records.first(core, { all: [{ path: 'enterprise.enterprise_id', is: enterpriseId }, ...same] });
}

/** For the server's own writes: changes the record of this enterprise with this key, or makes it. */
export async function upsert<T extends object>(
  work: Work,
  core: CoreOf<T>,
  key: readonly FieldPath<T>[],
  record: Partial<T>,
): Promise<Stored<T>> {
  const known = await holdByKey(work, core, key, record, enterpriseIdOf(record));
  return known ? work.records.update(core, known._id, record) : work.records.insert(core, record);
}
