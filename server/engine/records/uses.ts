import { lookupCode } from '../../../domain/config/lookup-code.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { inUse } from '../http/refusal.ts';
import type { Work } from '../work.ts';
import type { Condition } from './conditions.ts';

/** Where records of a kind name the given one, by what their fields are declared to hold. */
function namesOf(record: StoredRecord, of: AnyCore, by: AnyCore): Condition[] {
  const lookupType = of.path === lookupCode.path ? valueAt(record, 'lookupType.lookup_type_name') : undefined;
  return Object.entries(by.fields ?? {}).flatMap(([path, spec]): Condition[] => {
    if (spec?.kind === 'lookup' && spec.type === lookupType) return [{ path: `${path}.lookup_id`, is: record._id }];
    if (spec?.kind === 'reference' && spec.to === of.path) return [{ path, is: record._id }, { path: `${path}._id`, is: record._id }];
    return [];
  });
}

/** A record that others name stays. */
export async function refuseWhileUsed(record: StoredRecord, core: AnyCore, work: Work): Promise<void> {
  for (const other of work.server.areas.all('collection')) {
    const any = namesOf(record, core, other.core);
    if (any.length && (await work.records.first(other.core, { any }))) throw inUse();
  }
}
