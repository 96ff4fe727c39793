import type { StoredRecord } from '../../../domain/records/references.ts';
import { isPlatform } from '../session/caller.ts';
import type { Work } from '../work.ts';
import type { AnyCollection } from './collection.ts';

const OFFLINE_ID = /^offline_\w+_id$/;

/** Detects a retried create whose first reply was lost, and returns the stored record. */
export async function sentBefore(
  collection: AnyCollection,
  draft: Readonly<Record<string, unknown>>,
  work: Work,
): Promise<StoredRecord | undefined> {
  const name = Object.keys(draft).find((one) => OFFLINE_ID.test(one));
  const id = name && draft[name];
  if ((typeof id !== 'string' && typeof id !== 'number') || id === '') return undefined;
  const { profileId, enterprises, children = [] } = work.caller;
  // The lock serialises concurrent retries.
  await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', [`sent by ${profileId}`]);
  return work.records.first(
    collection.core,
    {
      all: [
        // Every index starts with the enterprise. A hook may have stored the record in another one than was named.
        ...(isPlatform(work.caller)
          ? []
          : [{ path: 'enterprise.enterprise_id', is: [0, ...enterprises, ...children] }]),
        { path: 'created_by._id', is: profileId },
        { path: name!, is: [id] },
      ],
    },
    '_id$-1',
  );
}
