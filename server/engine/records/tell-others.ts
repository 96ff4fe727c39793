import type { CoreOf } from '../../../domain/records/record-core.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import type { Work } from '../work.ts';
import type { OtherWritten } from './hooks.ts';
import type { Stored } from './records.ts';
import { refreshCopies } from './uses.ts';

/** Lets areas that a record's own area doesn't know follow up on what was made or changed. */
export async function tellOthers(written: OtherWritten): Promise<void> {
  for (const other of written.work.server.areas.all('collection')) await other.otherWritten?.(written);
}

/** For server code that changes a record which others copy or follow: all that a request for the change would bring about. */
export async function changeAndTell<T extends object>(
  work: Work,
  core: CoreOf<T>,
  before: Stored<T>,
  changes: Partial<T>,
): Promise<Stored<T>> {
  const record = await work.records.update(core, before._id, changes);
  await refreshCopies(core, record as StoredRecord, before as StoredRecord, work);
  await tellOthers({ record: record as StoredRecord, before: before as StoredRecord, core, work });
  return record;
}
