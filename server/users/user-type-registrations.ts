import { userProfile } from '../../domain/users/user-profile.ts';
import { userType } from '../../domain/users/user-type.ts';
import { userTypeRegistration } from '../../domain/users/user-type-registration.ts';
import { badRequest, duplicate } from '../engine/http/refusal.ts';
import { collection } from '../engine/records/collection.ts';
import { enterpriseOfCode } from '../tenants/referral-codes.ts';

/** People ask for themselves, for one type at a time. */
export default collection(userTypeRegistration, {
  access: { read: 'own', write: (work, enterpriseId, record) => !record && enterpriseId === work.caller.enterprise.enterprise_id },
  owned: ['user_profile_id', 'user_id', 'start_datetime', 'end_datetime', 'status', 'is_active', 'is_rejected'],
  async beforeWrite(draft, work) {
    const { profileId, userId, enterprise } = work.caller;
    const type = await work.records.get(userType, Number(draft.user_type_id));
    if (!type || ![0, enterprise.enterprise_id].includes(type.enterprise.enterprise_id)) throw badRequest('Not a user type');
    const profile = await work.records.get(userProfile, profileId);
    const pending = await work.records.first(userTypeRegistration, {
      all: [{ path: 'user_profile_id', is: profileId }, { path: 'status', is: 'REQUESTED' }],
    });
    if (pending || profile?.user_types?.some((held) => Number(held.user_type_id) === type._id)) throw duplicate();
    // The enterprise gives its codes to those whom it wants to hear from.
    await enterpriseOfCode(work, { user_type_id: type._id, referral_code: draft.referral_code, enterpriseId: enterprise.enterprise_id }, `user ${userId}`);
    Object.assign(draft, {
      user_profile_id: profileId,
      user_id: userId,
      user_type_id: type._id,
      start_datetime: work.now.toISOString(),
      status: 'REQUESTED',
      is_active: false,
      is_rejected: false,
    });
  },
});
