import { DEFAULT_LANGUAGE, textIn } from '../../../domain/admin/config/languages.ts';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import type { UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { userType } from '../../../domain/admin/users/user-type.ts';
import type { PersonRow } from '../../../domain/social/groups/person-row.ts';
import { contactOf, type KnownContact } from '../../admin/users/profile-privacy.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { asSeenBy } from '../../engine/records/shared-settings.ts';
import { GUEST_ROLE } from '../../engine/session/caller.ts';
import { accountIdOf, personOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';

const activeUnless = (...roles: string[]): Condition => ({
  all: [
    { path: 'status.lookup_name', is: 'ACTIVE' },
    { not: { path: 'is_enabled', is: ['false'] } },
    { not: { path: 'user_role.lookup_name', is: roles } },
  ],
});
export const isListed = activeUnless(GUEST_ROLE);
/** External users have no group pages on which they could answer. */
export const mayBeInvited = activeUnless(GUEST_ROLE, 'ENTERPRISE_EXTERNAL_USER');

const contactCells = ({ addresses: [home], phone }: KnownContact): Partial<PersonRow> => ({
  primary_address_line1: home?.address_line1,
  primary_address_line2: home?.address_line2,
  primary_city: home?.city,
  primary_ZIP: home?.ZIP,
  PrimaryStateName: home?.state && { state_name: home.state.state_name },
  country: home?.country,
  mobile_number: phone,
});

/** Names the user types of people as their enterprise calls them in a language. */
async function typeNames(profiles: readonly UserProfile[], work: Work, language: string) {
  const ids = new Set(profiles.flatMap(({ user_types }) => user_types.map(({ user_type_id }) => user_type_id)));
  const types = new Map(
    (await work.records.find(userType, { path: '_id', is: [...ids] })).map((one) => [one._id, one]),
  );
  return ({ user_types, enterprise }: UserProfile): string =>
    user_types
      .map(({ user_type_id, user_type_display_name }) => {
        const type = types.get(user_type_id);
        return type
          ? textIn(asSeenBy(userType, type, enterprise), 'user_type_display_name', language)
          : user_type_display_name;
      })
      .filter(Boolean)
      .join(', ');
}

/** Profiles as other people see them. */
export async function personRows(
  profiles: readonly UserProfile[],
  work: Work,
  language = DEFAULT_LANGUAGE,
): Promise<PersonRow[]> {
  const found = await work.records.find(userAccount, { path: '_id', is: profiles.map(accountIdOf) });
  const accounts = new Map(found.map((account) => [account._id, account]));
  const typesOf = await typeNames(profiles, work, language);
  const rows: PersonRow[] = [];
  for (const profile of profiles) {
    const account = accounts.get(accountIdOf(profile));
    const { _id, f_name, l_name, user_image_path, user_image_name } = personOf(profile, account);
    rows.push({
      _id,
      user_id: _id,
      f_name,
      l_name,
      nick_name: account?.nick_name,
      user_image_path: user_image_path || null,
      user_image_name: user_image_name || null,
      user_role: profile.user_role,
      secondLine: typesOf(profile),
      createdAt: profile.createdAt,
      lastSeenInfo: account?.last_active ? [{ last_active: account.last_active }] : [],
      ...contactCells(await contactOf(profile, account, work)),
    });
  }
  return rows;
}
