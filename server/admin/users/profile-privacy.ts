import { ACCOUNT_FIELDS, userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import type { RightsField } from '../../../domain/constants/rights.ts';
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

/** The person and the enterprise's administrators see a whole profile. */
export const isPrivyTo = (profile: UserProfile, caller: Caller): boolean => {
  const { enterprise_id } = profile.enterprise;
  return (
    accountIdOf(profile) === caller.userId ||
    (mayActIn(caller, enterprise_id) && inCircle(caller, 'admins', enterprise_id))
  );
};

/** Whether the caller has a right of the users page in an enterprise. */
export const mayForUsers = async ({ caller, server }: Work, right: RightsField, enterpriseId: number) =>
  mayActIn(caller, enterpriseId) && (await server.rights.can(caller, 'USERS', right, enterpriseId));

export const seesWhole = async (profile: UserProfile, work: Work): Promise<boolean> =>
  isPrivyTo(profile, work.caller) || mayForUsers(work, 'VIEW', profile.enterprise.enterprise_id);

export const privateFields = async (profile: UserProfile, work: Work) =>
  (await seesWhole(profile, work))
    ? []
    : ([...Object.keys(profile), ...PRIVATE_IN_ACCOUNT].filter(
        (name) => !SHOWN_TO_OTHERS.includes(name),
      ) as (keyof UserProfile)[]);
