/*
 * Finds a code by its type and key and returns the short reference that records store.
 */
import { lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import type { Work } from '../../engine/work.ts';

/** A code that the server itself gives to a record. */
export async function lookupRef(work: Work, type: string, name: string): Promise<LookupRef> {
  const code = await work.records.settled.first(lookupCode, {
    all: [
      { path: 'lookupType.lookup_type_name', is: type },
      { path: 'lookup_name', is: name },
    ],
  });
  // A missing code is a fault of the setup and not of a request, hence a plain error and no
  // refusal.
  if (!code) throw new Error(`No lookup ${name} of type ${type}`);
  return { lookup_id: code._id, lookup_name: code.lookup_name, description: code.description };
}
