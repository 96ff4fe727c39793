import { userType, type UserType } from '../../../domain/admin/users/user-type.ts';
import { notValid } from '../../engine/http/refusal.ts';
import { sharedRecords } from '../../engine/records/shared-records.ts';
import type { Work } from '../../engine/work.ts';

/** Refuses a user type that is another enterprise's, or that this one has disabled. */
export async function checkOffered({ records }: Work, { _id }: UserType, enterpriseId: number): Promise<void> {
  const [offered] = await sharedRecords(records, userType, enterpriseId, [{ path: '_id', is: _id }]);
  if (!offered) throw notValid('user_type_id');
}
