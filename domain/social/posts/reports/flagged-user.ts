import { lookup, number, object, unstored } from '../../../records/fields.ts';
import { core } from '../../../records/record-core.ts';
import type { EnterpriseRef, LookupRef, NamedPerson, StoredRecord, TenantRecord } from '../../../records/references.ts';

export interface UserFlagReport {
  reported_user_profile: NamedPerson;
  user_flag_reason: LookupRef;
  enterprise: EnterpriseRef;
}

export interface UserReport extends Omit<StoredRecord, '_id'> {
  reported_user_profile: { user_profile_id: number };
  user_flagged_by: NamedPerson;
  user_flag_reason: LookupRef;
  /** Of the chat message that was reported, if it was one. */
  message_text?: string;
}

/** All reports of one person; its `_id` is that person's profile id. */
export interface FlaggedUser extends TenantRecord {
  f_name: string;
  l_name: string;
  users: { reported_user_profile: NamedPerson; user_flag_status: LookupRef; UserReportsCount: number };
  count_groups_active: number;
  UserReportsCount: number;
  /** In requests: the status that the person gets. */
  status?: LookupRef;
  userReports: UserReport[];
  /** In replies, which also carry the names as they are now. */
  user_image_path?: string;
  user_image_name?: string;
  /** In replies: whether the caller may switch this person off or on. */
  can_moderate?: boolean;
}

export const flaggedUser = core<FlaggedUser>({
  path: 'flaggedusers',
  display: 'users.reported_user_profile.f_name',
  search: ['f_name', 'l_name'],
  page: 'FLAGGED_USERS',
  fields: {
    users: object(),
    'users.user_flag_status': lookup('USER_STATUSES'),
    count_groups_active: number(),
    UserReportsCount: number(),
    status: unstored(),
  },
  indexed: ['users.user_flag_status.lookup_name'],
  tiles: {
    TOTAL_USERS_FLAGGED: {},
    TOTAL_USERS_ACTIVE_FLAGGED: { 'users.user_flag_status.lookup_name': 'ACTIVE' },
    TOTAL_USERS_INACTIVE_FLAGGED: { 'users.user_flag_status.lookup_name': { not: 'ACTIVE' } },
  },
});
