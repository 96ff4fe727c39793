import { enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { takesGuests } from '../../../domain/admin/tenants/guest-entry.ts';
import { userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { badRequest, notAllowed, notFound } from '../../engine/http/refusal.ts';
import type { Stored } from '../../engine/records/records.ts';
import { GUEST_ROLE } from '../../engine/session/caller.ts';
import { enterpriseRefOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { uiSettingsOf } from '../tenants/guest-entry.ts';

/** The profile that an enterprise's visitors share. A new enterprise gets its own with the first of them. */
export async function guestOf(work: Work, enterpriseId: number): Promise<Stored<UserProfile>> {
  if (!Number.isSafeInteger(enterpriseId)) throw badRequest('Which enterprise?');
  if (!takesGuests(await uiSettingsOf(work, enterpriseId)))
    throw notAllowed('This enterprise takes no guests', 'REFUSALS.NO_GUESTS');
  const guests = await work.records.find(userProfile, {
    all: [
      { path: 'enterprise.enterprise_id', is: [0, enterpriseId] },
      { path: 'user_role.lookup_name', is: GUEST_ROLE },
    ],
  });
  const own = guests.find((guest) => guest.enterprise.enterprise_id === enterpriseId);
  if (own) return own;
  const [home, [model]] = [await work.records.get(enterprise, enterpriseId), guests];
  if (!home || !model) throw notFound('This enterprise takes no guests', 'REFUSALS.NO_GUESTS');
  const { _id, createdAt, updatedAt, created_by, updated_by, ...guest } = model;
  return work.records.insert(userProfile, { ...guest, enterprise: enterpriseRefOf(home) });
}
