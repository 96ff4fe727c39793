import { lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { badRequest } from '../../engine/http/refusal.ts';
import type { Work } from '../../engine/work.ts';

/** The role that a request names by its id. Its name, by which rights are found, comes from the store. */
export async function checkedRole({ records }: Work, sent: LookupRef | undefined): Promise<LookupRef> {
  const code = await records.get(lookupCode, Number(sent?.lookup_id));
  if (code?.lookupType.lookup_type_name !== 'USER_ROLES') throw badRequest('Not a role');
  return { lookup_id: code._id, lookup_name: code.lookup_name };
}
