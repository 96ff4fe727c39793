import type { CoreOf } from '../../../domain/records/record-core.ts';
import type { EnterpriseRef, TenantRecord } from '../../../domain/records/references.ts';
import type { Condition } from './conditions.ts';
import type { Records } from './records.ts';
import { asSeenBy } from './shared-settings.ts';

/** The records of a shared collection as one enterprise has set them: the platform's and its own. */
export async function sharedWithDisabled<T extends TenantRecord>(
  records: Records,
  core: CoreOf<T>,
  enterpriseId: number,
  more: readonly Condition[] = [],
  sort = '_id$1',
): Promise<T[]> {
  const found = await records.find(
    core,
    { all: [{ path: 'enterprise.enterprise_id', is: [0, enterpriseId] }, ...more] },
    { sort, seenBy: enterpriseId },
  );
  const reader = { enterprise_id: enterpriseId } as EnterpriseRef;
  return found.map((record) => asSeenBy(core, record, reader) as T);
}

/** The enabled ones among them. */
export const sharedRecords: typeof sharedWithDisabled = async (...query) =>
  (await sharedWithDisabled(...query)).filter((record) => record.is_enabled !== false);
