import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { groupMember, type GroupMember } from '../../../domain/social/groups/group-member.ts';
import { group, type Group } from '../../../domain/social/groups/group.ts';
import { MEMBER_TABS, type MemberTab } from '../../../domain/social/groups/membership-statuses.ts';
import { refusalToBlock, type MembershipAction } from '../../../domain/social/groups/membership-transitions.ts';
import { Screen } from '../../core/screen.ts';
import type { RecordAction } from '../../framework/actions/record-action.ts';
import { actions, fixed, text } from '../../framework/columns/column.ts';
import { kind, type PageContext } from '../../framework/kinds/kind.ts';
import { under } from '../../framework/kinds/mount.ts';
import { ListState } from '../../framework/lists/list-state.ts';
import { linkCell } from '../../framework/table/link-cell.ts';
import { GroupsService } from './groups-service.ts';
import { NotificationService } from '../../notifications/index.ts';
import { PersonActions } from './people/person-actions.ts';
import { addressColumns, nameOf, pictureOfPerson } from './people/person-columns.ts';

type Context = PageContext<GroupMember>;

const CONFIRM = 'COMMON_CONFIRM_MESSAGES.CONFIRM_';
const TOAST = 'COMMON_TOAST_MESSAGES.TOAST_';

const groupOf = ({ parent }: Context) => parent as Group;

interface Change extends RecordAction<GroupMember> {
  /** The tab that a phone opens afterwards. */
  readonly thenOpens?: MemberTab;
}

const change = (action: MembershipAction, question: string, toast: string, { thenOpens, ...steps }: Change = {}) =>
  ({
    action,
    confirm: CONFIRM + question,
    toast: TOAST + toast,
    async send(member, context) {
      const list = inject(ListState);
      const tab = thenOpens && inject(Screen).isMobileWindow() && groupOf(context).is_manager ? thenOpens : undefined;
      await inject(GroupsService).change(action, groupOf(context), member);
      if (tab) void list.openTab(MEMBER_TABS.indexOf(tab));
    },
    ...steps,
  }) satisfies RecordAction<GroupMember>;

const accepting: Change = {
  icon: 'check',
  refuse: (_member, context) => inject(GroupsService).refusalWhenFull(groupOf(context)),
  thenOpens: 'active',
};
const ending: Change = { sheet: { toast: `${TOAST}SUCCESS_EDIT` } };

const coordinating = (becomes: boolean, question: string, toast: string): RecordAction<GroupMember> => ({
  right: true,
  // In the table it reads as a switch that shows the present state.
  table: { icon: becomes ? 'toggle-off' : 'toggle-on' },
  confirm: CONFIRM + question,
  toast: TOAST + toast,
  send: ({ user_profile }, context) => inject(GroupsService).updateAdmin(groupOf(context), user_profile, becomes),
  logAs: 'changeGroupAdminStatus',
});

const isOther = ({ user_profile }: GroupMember, { me }: Context) => user_profile.user_profile_id !== me;
const onPerson = (tool: 'chat' | 'call' | 'locate' | 'report', steps: RecordAction<GroupMember>) =>
  ({
    only: 'sheet',
    when: (member, context) =>
      !!member.person && isOther(member, context) && inject(PersonActions).offers(tool, member.person),
    run: ({ person }) => inject(PersonActions)[tool](person!),
    ...steps,
  }) satisfies RecordAction<GroupMember>;

function linkedName({ user_profile }: GroupMember) {
  const [name, id] = [nameOf(user_profile), user_profile.user_profile_id];
  return { text: name, markup: linkCell(name, `member${id}`, inject(PersonActions).addressOf(id)) };
}

function roleOf({ is_organizer, is_coordinator }: GroupMember): string {
  const key = is_organizer ? 'COMMON_FIELDS.ORGANIZER' : is_coordinator && 'GROUPS.COORDINATOR';
  return key ? (inject(TranslateService).instant(key) as string) : '';
}

/** The memberships of one group, a tab for each status. It stands in the group's page. */
export const groupMembers = kind(
  { ...groupMember, display: 'NAME' },
  {
    title: 'GROUPS.MEMBERS',
    base: '/groups/groups/:parentId/view',
    parent: under(group, { key: 'groupId' }),
    module: 'groups',
    logAs: 'GroupViewComponent',
    fields: {},
    actions: {
      ACCEPT_REQUEST: change('ACCEPT_REQUEST', 'ACCEPT_REQUEST', 'SUCCESS_ACCEPT', { ...accepting, guest: 'sign-in' }),
      REJECT_REQUEST: change('REJECT_REQUEST', 'REJECT_REQUEST', 'SUCCESS_REJECT', {
        guest: 'sign-in',
        icon: 'xmark',
        thenOpens: 'rejected',
      }),
      CANCEL_REQUEST: change('CANCEL_REQUEST', 'CANCEL_REQUEST', 'SUCCESS_CANCEL', {
        guest: 'sign-in',
      }),
      ACCEPT_INVITE: change('ACCEPT_INVITE', 'ACCEPT_INVITE', 'SUCCESS_ACCEPT', accepting),
      REJECT_INVITE: change('REJECT_INVITE', 'REJECT_INVITE', 'SUCCESS_REJECT', {
        icon: 'xmark',
        thenOpens: 'rejected',
      }),
      CANCEL_INVITE: change('CANCEL_INVITE', 'CANCEL_INVITE', 'SUCCESS_CANCEL'),
      RESEND_INVITE: change('RESEND_INVITE', 'RESEND_INVITE', 'SUCCESS_INVITE', { thenOpens: 'invited' }),
      UNBLOCK: change('UNBLOCK', 'UNBLOCK_MEMBER', 'SUCCESS_UNBLOCK'),
      profile: {
        right: true,
        label: 'PEOPLE.PROFILE',
        icon: 'user',
        run: ({ user_profile }) => inject(PersonActions).profile(user_profile.user_profile_id),
        only: 'tap',
      },
      MESSAGE: onPerson('chat', {}),
      call: onPerson('call', { right: 'CALL', label: 'COMMON_FIELDS.CALL', icon: 'phone' }),
      locateUser: onPerson('locate', { right: 'LOCATE', label: 'NOTIFICATIONS.LOCATE', icon: 'location-dot' }),
      MAKE_COORDINATOR: coordinating(true, 'MAKE_COORDINATOR', 'SUCCESS_COORDINATOR'),
      REMOVE_COORDINATOR: coordinating(false, 'REMOVE_COORDINATOR', 'SUCCESS_REMOVED'),
      BLOCK: change('BLOCK', 'BLOCK_MEMBER', 'SUCCESS_BLOCK', {
        icon: 'ban',
        refuse: (member, context) => refusalToBlock(member, groupOf(context)),
      }),
      REMOVE: change('REMOVE', 'REMOVE', 'REMOVE_SUCCESSFULLY', ending),
      LEAVE: change('LEAVE', 'LEAVE', 'LEAVE_SUCCESSFULLY', {
        ...ending,
        after: (_member, context) => (groupOf(context).privacy_type.lookup_name === 'PRIVATE' ? 'back' : 'reload'),
      }),
      reportpopup: onPerson('report', { right: true, label: 'COMMON_BUTTONS.BUTTON_REPORT', icon: 'flag' }),
    },
    paths: { list: '/groups/groups/list' },
    list: {
      columns: [
        text('user_profile.f_name', 'COMMON_FIELDS.USER_NAME'),
        fixed(text('is_coordinator', 'GROUPS.ROLE')),
        ...addressColumns('person.'),
        actions(),
      ],
      cells: { 'user_profile.f_name': linkedName, is_coordinator: roleOf },
      lines: ['user_profile.f_name', ['is_coordinator', 'person.secondLine']],
      picture: ({ person }) => person && pictureOfPerson(person),
      empty: 'GROUPS.NOBODY_HERE',
      create: false,
      live: () => inject(NotificationService).changesOf('GROUP'),
      tabs: MEMBER_TABS.map((name) => ({
        label: `COMMON_BLOCK_TITLES.${name.toUpperCase()}`,
        query: [['membership_status.lookup_name', name.toUpperCase()]],
        disabled: (context) => inject(Screen).phoneWindow() && !groupOf(context).is_manager && name !== 'active',
      })),
      async fetch(context) {
        const reply = await inject(GroupsService).getGroupsActiveViewData(context.query);
        return { ...reply, rows: reply.rows.map((member) => ({ ...member, NAME: nameOf(member.user_profile) })) };
      },
    },
  },
);
