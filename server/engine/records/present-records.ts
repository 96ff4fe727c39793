import { valueAt, setAt } from '../../../domain/records/paths.ts';
import type { EnterpriseRef, StoredRecord } from '../../../domain/records/references.ts';
import type { Work } from '../work.ts';
import type { Collection } from './collection.ts';
import type { ListRequest } from './list-request.ts';
import { asSeenBy } from './shared-settings.ts';
import { withoutPeople } from './without-people.ts';

/** What the app is told in place of a value that it can write but never read. */
export const SECRET_IS_SET = 'set';

const hideSecrets = (collection: Collection, record: object) => {
  for (const [path, spec] of Object.entries(collection.core.fields ?? {}))
    if (spec?.kind === 'secret') setAt(record, path, valueAt(record, path) ? SECRET_IS_SET : '');
};

/** Stored records as replies carry them. */
export async function present<T extends StoredRecord>(
  collection: Collection,
  stored: readonly T[],
  work: Work,
  enterprise: EnterpriseRef,
  request?: ListRequest,
): Promise<T[]> {
  const records = stored.map((record) =>
    collection.scope === 'shared' ? asSeenBy(collection.core, record, enterprise) : { ...record },
  );
  const owners = await work.server.enterpriseNames();
  for (const record of records) {
    hideSecrets(collection, record);
    const owner = (record as { enterprise?: EnterpriseRef }).enterprise;
    if (owner) Object.assign(record, { enterprise: { ...owner, ...owners.get(owner.enterprise_id) } });
  }
  await collection.present?.(records, work, request);
  return records.map((record) => ({
    ...(work.caller.role ? record : withoutPeople(record)),
    ID: record._id,
    NAME: String(valueAt(record, collection.core.display) ?? ''),
    ...('is_enabled' in record && { isEnabled: record.is_enabled === true }),
  }));
}
