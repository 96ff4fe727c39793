import { valueAt } from '../../../domain/records/paths.ts';
import type { EnterpriseRef, StoredRecord } from '../../../domain/records/references.ts';
import { addFilePasses } from '../files/file-passes.ts';
import { inCircle, mayActIn } from '../session/caller.ts';
import type { Work } from '../work.ts';
import { hiddenOf } from './access.ts';
import type { AnyCollection } from './collection.ts';
import type { ListRequest } from './list-request.ts';
import { enterpriseIdOf } from './records.ts';
import { hideSecrets } from './secret-fields.ts';
import { asSeenBy } from './shared-settings.ts';
import { withoutPeople } from './without-people.ts';

/** Who looks after the platform's records is known to the platform's own people only. */
const seesPeopleOf = ({ scope = 'tenant' }: AnyCollection, { caller }: Work, record: object) =>
  scope === 'tenant' ||
  (mayActIn(caller, enterpriseIdOf(record)) && inCircle(caller, 'members', enterpriseIdOf(record)));

/** Each enterprise's settings of a shared record keep who changed them: only its own are ever sent. */
function withoutOwnersPeople<T extends object>(record: T): T {
  const { enterprises, ...rest } = record as T & { enterprises?: unknown };
  return { ...withoutPeople(rest), ...(enterprises !== undefined && { enterprises }) } as T;
}

/** Stored records as replies carry them. */
export async function present<T extends StoredRecord>(
  collection: AnyCollection,
  stored: readonly T[],
  work: Work,
  enterprise: EnterpriseRef,
  request?: ListRequest,
): Promise<T[]> {
  const records = stored.map((one) => {
    const record = seesPeopleOf(collection, work, one) ? { ...one } : withoutOwnersPeople(one);
    return collection.scope === 'shared' ? asSeenBy(collection.core, record, enterprise) : record;
  });
  const owners = await work.server.enterpriseNames();
  for (const record of records) {
    hideSecrets(collection.core, record);
    addFilePasses(collection, record, work);
    const owner = (record as { enterprise?: EnterpriseRef }).enterprise;
    if (owner) Object.assign(record, { enterprise: { ...owner, ...owners.get(owner.enterprise_id) } });
  }
  const hidden = await Promise.all(
    records.map((record) => hiddenOf(collection, work, record, enterprise.enterprise_id)),
  );
  await collection.forRules?.({ records, work, request });
  await collection.present?.({ records, work, request });
  for (const [i, record] of records.entries()) for (const field of hidden[i]!) delete record[field as never];
  return records.map((record) => ({
    ...(work.caller.role ? record : withoutPeople(record)),
    ID: record._id,
    NAME: String(valueAt(record, collection.core.display) ?? ''),
    ...('is_enabled' in record && { isEnabled: record.is_enabled === true }),
  }));
}
