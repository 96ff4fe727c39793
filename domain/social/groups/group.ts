import { administers } from '../../admin/users/administrators.ts';
import { nameMaxLength } from '../../constants/figures.ts';
import type { Actor } from '../../records/actor.ts';
import { flag, image, list, lookup, person, text, object } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, NamedPerson, TenantRecord } from '../../records/references.ts';
import type { MembershipStatus } from './membership-statuses.ts';

/** The audience of posts, chats, calls and invitations. */
export interface Group extends TenantRecord {
  group_name: string;
  description?: string;
  /** "PUBLIC": anybody may ask to join. "PRIVATE": known to its own people only. */
  privacy_type: LookupRef;
  group_status: LookupRef;
  organizer: NamedPerson;
  /** Always active members: who stops being one loses the role. */
  coordinators?: NamedPerson[];
  /** Its members can't leave. */
  is_mandatory: boolean;
  /** Only its managers write in its chat. */
  messages_broadcasting: boolean;
  /** The enterprise's own group, which everybody who joins the enterprise is put in. */
  is_everyone?: boolean;
  /** The page that the group belongs to, such as an event's. */
  source_page?: { page_name: string };
  group_image_path?: string;
  group_image_name?: string;
  attributes?: object[];
  count_active_members?: number;
  count_requested_members?: number;
  count_invited_members?: number;
  count_rejected_members?: number;
  count_blocked_members?: number;
  /** In replies: the caller's own membership, and what they can do with the group. */
  current_status?: MembershipStatus;
  is_manager?: boolean;
  actions?: Record<'activate_status' | 'invite_status' | 'delete_status' | 'call_status' | 'request_status', boolean>;
  group_names?: string;
  short_name?: string;
}

export const EVERYONE_GROUP_NAME = 'All';

export const isActiveGroup = ({ group_status }: Group) => group_status.lookup_name === 'ACTIVE';
export const isPublicGroup = ({ privacy_type }: Group) => privacy_type.lookup_name !== 'PRIVATE';
export const organizes = ({ organizer }: Group, profileId: number) => organizer.user_profile_id === profileId;
export const coordinates = ({ coordinators = [] }: Group, profileId: number) =>
  coordinators.some(({ user_profile_id }) => user_profile_id === profileId);
export const manages = (group: Group, profileId: number) =>
  organizes(group, profileId) || coordinates(group, profileId);

const oversees = (role: string) => administers(role) || role === 'SUPER_ADMIN' || role === 'SUB_ADMIN';

/** Whether the person may switch the group off or delete it. */
export const mayClose = (group: Group, { me, role }: Pick<Actor, 'me' | 'role'>) =>
  !group.is_everyone && !group.source_page && (organizes(group, me) || oversees(role));

export const group = core<Group>({
  path: 'groups',
  display: 'group_name',
  search: ['group_name', 'description'],
  page: 'GROUP',
  json: 'groupsData',
  fields: {
    group_name: text({ required: true, max: nameMaxLength }),
    description: text({ max: 1000 }),
    privacy_type: lookup('GROUP_TYPES', { required: true }),
    // Its status and coordinators have actions of their own.
    group_status: lookup('GROUP_STATUSES', { fixed: 'kept' }),
    organizer: person({ required: true }),
    coordinators: person({ fixed: 'kept', many: true }),
    is_mandatory: flag(false),
    messages_broadcasting: flag(false),
    group_image_path: image('groupImage', 'group_image_name', { public: true }),
    attributes: list(),
    is_everyone: flag(false, { owned: true }),
    source_page: object({ owned: true }),
    short_name: text({ owned: true }),
  },
  unique: [['group_name']],
  indexed: ['group_status.lookup_name', 'privacy_type.lookup_name', 'is_everyone'],
  actions: {
    EDIT: { when: (one, { me, role }) => organizes(one, me) || oversees(role) },
    DELETE: { when: mayClose },
    activate: { right: 'ACTIVATE', when: (one, actor) => mayClose(one, actor) && !isActiveGroup(one) },
    inactivate: { right: 'INACTIVATE', when: (one, actor) => mayClose(one, actor) && isActiveGroup(one) },
  },
});
