import { registrationKindsEnum } from '../../constants/vocabulary.ts';
import { type Actor, isMe, isPrivileged } from '../../records/actor.ts';
import { datetime, number, reference, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { workflow } from '../../records/workflow.ts';
import { mayManage } from './managing-people.ts';
import type { UserAccount } from './user-account.ts';
import type { UserProfile } from './user-profile.ts';
import { SPORT_TEXTS } from '../../sports/teams/sport.ts';
import { USER_TYPE_TEXTS } from './user-type.ts';

/** A person asks to be registered as a user type of the enterprise. All requests together are the person's history. */
export interface UserTypeRegistration extends TenantRecord {
  user_profile_id: number;
  display_name: string;
  user_id: number;
  /** Copied from the account, so that the list can be searched and sorted by them. */
  fname: string;
  mname?: string;
  lname: string;
  nickname?: string;
  email: string;
  user_type_id: number;
  user_type_name: string;
  user_type_display_name: string;
  referral_code?: string;
  /** The sports that the person has named in the request. */
  sports?: { sport_id: number; sport_name: string }[];
  /** In centimetres and kilograms; only athletes give them. */
  height?: number;
  weight?: number;
  start_datetime: string;
  end_datetime?: string;
  status: 'REQUESTED' | 'APPROVED' | 'REJECTED';
  is_active: boolean;
  is_rejected: boolean;
  /** In replies: the role of the person who asks. */
  user_role?: LookupRef;
}

/** As replies carry it. */
export interface ShownUserTypeRegistration extends Omit<UserTypeRegistration, 'user_profile_id' | 'user_id'> {
  user_profile_id: Pick<UserProfile, '_id'> &
    Partial<Pick<UserProfile, 'f_name' | 'l_name' | 'display_name' | 'sports'>>;
  user_id: Pick<UserAccount, '_id' | 'date_of_birth'>;
}

type OfType = Pick<UserTypeRegistration, 'user_type_name'>;

// By the type's key, since its display name is translated and can be changed.
export const isForAthlete = ({ user_type_name }: OfType) => user_type_name === registrationKindsEnum.ATHLETES;
export const isForCoach = ({ user_type_name }: OfType) => user_type_name === registrationKindsEnum.COACHES;

/** Nobody decides about those who stand above them. */
const isManaged = ({ user_role }: UserTypeRegistration, { role }: Actor) =>
  !user_role || mayManage(role, user_role.lookup_name);

/** Athletes and coaches each have their own right; either right does for any other type. Others approve one's own request. */
const mayApprove = (request: UserTypeRegistration, actor: Actor) =>
  isManaged(request, actor) &&
  (isPrivileged(actor) || !isMe(request.user_profile_id, actor)) &&
  ((!isForCoach(request) && actor.can('ATHLETE_APPROVE')) || (!isForAthlete(request) && actor.can('COACH_APPROVE')));

export const userTypeRegistration = core<UserTypeRegistration>({
  path: 'userrolesandtypeshistory',
  display: 'display_name',
  search: ['display_name', 'fname', 'mname', 'lname', 'nickname', 'email', 'user_type_display_name'],
  page: 'USERTYPE_REGISTRATION_APPROVALS',
  fields: {
    user_profile_id: reference('userprofiles', { owned: true, flat: true, copy: ['display_name'] }),
    user_id: reference('users', {
      flat: true,
      copy: { fname: 'f_name', mname: 'm_name', lname: 'l_name', nickname: 'nick_name', email: 'email' },
    }),
    user_type_id: reference('usertypes', {
      texts: USER_TYPE_TEXTS,
      flat: true,
      copy: ['user_type_display_name', 'user_type_name'],
      required: true,
    }),
    referral_code: text({ max: 120 }),
    sports: reference('sports', {
      texts: SPORT_TEXTS,
      id: 'sport_id',
      copy: { sport_name: 'display_name' },
      many: true,
    }),
    height: number({ min: 30, max: 300, decimals: true }),
    weight: number({ min: 1, max: 500, decimals: true }),
    start_datetime: datetime({ owned: true }),
    end_datetime: datetime({ owned: true }),
  },
  indexed: ['user_profile_id', 'status', 'user_type_id', 'start_datetime'],
  owners: ['user_profile_id'],
  actions: { DELETE: { who: isManaged } },
  workflow: workflow<UserTypeRegistration, UserTypeRegistration['status']>({
    field: 'status',
    flags: { APPROVED: 'is_active', REJECTED: 'is_rejected' },
    start: 'REQUESTED',
    transitions: {
      approve: { from: ['REQUESTED'], to: 'APPROVED', who: [mayApprove] },
      reject: {
        from: ['REQUESTED'],
        to: 'REJECTED',
        who: [(request, actor) => actor.can('REJECT') && isManaged(request, actor)],
      },
    },
  }),
});
