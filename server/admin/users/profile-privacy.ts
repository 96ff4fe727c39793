import type { AddressEntry } from '../../../domain/admin/tenants/enterprise.ts';
import type { UserAccount } from '../../../domain/admin/users/user-account.ts';
import { PRESENTED_TYPES } from '../../../domain/admin/users/managing-people.ts';
import { ACCOUNT_FIELDS, userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import type { PageKind } from '../../../domain/constants/pages.ts';
import type { RightsField } from '../../../domain/constants/rights.ts';
import { oversees } from '../../engine/records/where-caller.ts';
import { inCircle, mayActIn, type Caller } from '../../engine/session/caller.ts';
import { accountIdOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';

/** All that other people learn of a profile. */
const SHOWN_TO_OTHERS: readonly string[] = [
  '_id',
  'enterprise',
  'createdAt',
  'display_name',
  'f_name',
  'l_name',
  'user_role',
  'user_types',
  'status',
  'is_enabled',
  'sports',
] satisfies (keyof UserProfile)[];

/** Fans know athletes by their nicknames. */
const PRIVATE_IN_ACCOUNT = ACCOUNT_FIELDS.filter((name) => name !== 'nick_name');

/** What a list that others read can't be filtered, sorted or searched by. */
export const PRIVATE_FIELDS = [
  ...Object.keys(userProfile.fields!).map((path) => path.split('.')[0]!),
  'alternative_user_image_name',
  'participant_groups',
  'unsubscribed',
  'created_by',
  'updated_by',
].filter((name) => !SHOWN_TO_OTHERS.includes(name)) as (keyof UserProfile)[];

/** Whether a name leads the caller nowhere: they can't open the profile. Fans open those of athletes and coaches. */
export function isClosedTo(profile: UserProfile, caller: Caller): boolean {
  const { enterprise_id } = profile.enterprise;
  if (accountIdOf(profile) === caller.userId) return false;
  if (!mayActIn(caller, enterprise_id)) return true;
  const isPresented = profile.user_types?.some(({ user_type_name = '' }) => PRESENTED_TYPES.includes(user_type_name));
  return !isPresented && !inCircle(caller, 'members', enterprise_id);
}

const mayOn = async ({ caller, server }: Work, page: PageKind, right: RightsField, enterpriseId: number) =>
  mayActIn(caller, enterpriseId) && (await server.rights.can(caller, page, right, enterpriseId));

/** Whether the caller has a right of the users page in an enterprise. */
export const mayForUsers = (work: Work, right: RightsField, enterpriseId: number) =>
  mayOn(work, 'USERS', right, enterpriseId);

/** Whether the caller sees the person on the enterprise's page of users. */
export const seesAsUser = async ({ enterprise: { enterprise_id } }: UserProfile, work: Work): Promise<boolean> =>
  (await mayForUsers(work, 'VIEW', enterprise_id)) || oversees(work, enterprise_id, 'USERS', 'VIEW');

/** The person, and whoever sees the enterprise's users, see a whole profile. */
export const seesWhole = async (profile: UserProfile, work: Work): Promise<boolean> =>
  accountIdOf(profile) === work.caller.userId || seesAsUser(profile, work);

type Town = Pick<AddressEntry, 'city' | 'state' | 'country' | 'primary'>;
export interface KnownContact {
  /** With the primary one first. */
  readonly addresses: readonly (Town & Partial<AddressEntry>)[];
  readonly phone?: string;
}

/** Whether the caller learns a person's street, postcode and phone number. */
export const seesContact = async (profile: UserProfile, work: Work): Promise<boolean> =>
  (await seesWhole(profile, work)) || mayOn(work, 'PEOPLE', 'LOCATE', profile.enterprise.enterprise_id);

/** Where somebody lives and how to call them. Others who may open the directory learn the town. */
export async function contactOf(
  profile: UserProfile,
  account: UserAccount | undefined,
  work: Work,
): Promise<KnownContact> {
  const addresses = (profile.address ?? []).toSorted((a, b) => Number(!!b.primary) - Number(!!a.primary));
  if (await seesContact(profile, work))
    return { addresses, phone: account?.mobile_number || addresses[0]?.phone || profile.alternative_phone };
  if (!(await mayOn(work, 'PEOPLE', 'VIEW', profile.enterprise.enterprise_id))) return { addresses: [] };
  return { addresses: addresses.map(({ city, state, country, primary }) => ({ city, state, country, primary })) };
}

export const privateFields = async (profile: UserProfile, work: Work) =>
  (await seesWhole(profile, work))
    ? []
    : ([...Object.keys(profile), ...PRIVATE_IN_ACCOUNT].filter(
        (name) => !SHOWN_TO_OTHERS.includes(name),
      ) as (keyof UserProfile)[]);
