import { flag, person, reference, unstored } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { EnterpriseRef, NamedPerson, TenantRecord } from '../../records/references.ts';
import { group, organizes, type Group } from './group.ts';
import { MEMBER_TABS, type MembershipStatus } from './membership-statuses.ts';
import { managesItsGroup, membershipWorkflow } from './membership-transitions.ts';
import type { PersonRow } from './person-row.ts';

export interface GroupRef {
  group_id: number;
  group_name: string;
}

/** A person's one relation to a group. */
export interface GroupMember extends TenantRecord {
  group: GroupRef;
  user_profile: NamedPerson;
  membership_status: MembershipStatus;
  joined_at?: string;
  /** When a manager put them out. */
  removed_at?: string;
  /** The person is not active in the enterprise. Groups neither show nor count them until they are back. */
  is_away?: boolean;
  /** In replies. */
  NAME?: string;
  is_coordinator?: boolean;
  is_organizer?: boolean;
  person?: PersonRow;
}

/** The server goes by the stored membership, whatever `previousStatus` says. */
export interface GroupMembershipChange {
  currentStatus: MembershipStatus;
  previousStatus?: MembershipStatus;
  group: GroupRef;
  enterprise: EnterpriseRef;
  /** Null stands for the caller. */
  user_profile: NamedPerson | null;
}

export interface CoordinatorChange extends Pick<GroupMembershipChange, 'group' | 'enterprise' | 'user_profile'> {
  is_coordinator: boolean;
}

export interface GroupInvitation extends Pick<GroupMembershipChange, 'group' | 'enterprise'> {
  user_profile_ids: number[];
  /** Those of them who have had to do with the group before. */
  participatedInfoUsers?: number[];
}

export interface GroupCallInvitation extends Pick<GroupMembershipChange, 'group' | 'enterprise'> {
  status: 'INVITED';
  /** Those who are rung; the caller is not among them. */
  user_profile: (NamedPerson & { group: GroupRef })[];
}

const isActive = ({ membership_status }: GroupMember) => membership_status === 'is_active';

export const groupMember = core<GroupMember>({
  path: 'groupmembers',
  display: 'user_profile.f_name',
  search: ['user_profile.f_name', 'user_profile.l_name'],
  page: 'GROUP',
  fields: {
    group: reference('groups', { id: 'group_id', copy: ['group_name'], by: 'group_name', required: true }),
    user_profile: person({ required: true }),
    is_coordinator: unstored(),
    is_away: flag(false, { owned: true }),
  },
  owners: ['user_profile.user_profile_id'],
  parent: { core: group, by: 'group.group_id' },
  unique: [['group.group_id', 'user_profile.user_profile_id']],
  indexed: ['membership_status', 'user_profile.f_name'],
  actions: {
    MAKE_COORDINATOR: {
      who: managesItsGroup,
      when: (one, _actor, of) => isActive(one) && !organizes(of as Group, one.user_profile.user_profile_id),
    },
    REMOVE_COORDINATOR: { who: managesItsGroup, when: isActive },
  },
  workflow: membershipWorkflow,
  counters: [
    {
      on: group,
      by: 'group.group_id',
      count: Object.fromEntries(
        MEMBER_TABS.map((tab) => [
          `count_${tab}_members`,
          (one: GroupMember) => one.membership_status === `is_${tab}` && !one.is_away,
        ]),
      ),
    },
  ],
});
