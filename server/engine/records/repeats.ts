import type { StoredRecord } from '../../../domain/records/references.ts';
import type { Work } from '../work.ts';
import type { Collection } from './collection.ts';

const OFFLINE_ID = /^offline_\w+_id$/;

/** The record that the caller's app has sent before and now sends again, since it never heard that it was stored. */
export async function sentBefore(collection: Collection, draft: Readonly<Record<string, unknown>>, work: Work): Promise<StoredRecord | undefined> {
  const name = Object.keys(draft).find((one) => OFFLINE_ID.test(one));
  const id = name && draft[name];
  if ((typeof id !== 'string' && typeof id !== 'number') || id === '') return undefined;
  const { profileId } = work.caller;
  // Two that come at once must see each other.
  await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', [`sent by ${profileId}`]);
  return work.records.first(collection.core, { all: [{ path: 'created_by._id', is: profileId }, { path: name!, is: [id] }] }, '_id$-1');
}
