import { inject } from '@angular/core';
import { Router } from '@angular/router';
import type { Actor } from '../../../domain/records/actor.ts';
import { mayTake } from '../../../domain/records/workflow.ts';
import { groupMember } from '../../../domain/social/groups/group-member.ts';
import { isActiveGroup, type Group } from '../../../domain/social/groups/group.ts';
import { NO_MEMBERSHIP, type MembershipAction } from '../../../domain/social/groups/membership-transitions.ts';
import { ChatOpener } from '../../core/navigation/chat-opener.ts';
import { Screen } from '../../core/screen.ts';
import type { RecordAction, RecordActionTable } from '../../framework/actions/record-action.ts';
import type { PageContext } from '../../framework/kinds/kind.ts';
import { ListState } from '../../framework/lists/list-state.ts';
import { RowContexts } from '../../framework/table/row-contexts.ts';
import { GroupsService } from './groups-service.ts';

const CONFIRM = 'COMMON_CONFIRM_MESSAGES.CONFIRM_';
const TOAST = 'COMMON_TOAST_MESSAGES.TOAST_';

/** The places of the list's tabs. */
const TAB = { own: 0, requested: 1, others: 2 };

export const groupAddress = (id: number | string, page: string) => `/groups/groups/${id}/${page}`;
export const groupViewAddress = (id: number | string) =>
  groupAddress(id, inject(Screen).isMobileWindow() ? 'mobileview' : 'view');

export const isForChat = ({ route }: Pick<PageContext<Group>, 'route'>) => route.snapshot.data['isForChat'] === true;

const isMember = (one: Group) => one.current_status === 'is_active' && isActiveGroup(one);
const isTalker = (one: Group) => isMember(one) && !!one.actions?.call_status;
export const opensChat = (one: Group, context: Pick<PageContext<Group>, 'route'>) =>
  isForChat(context) && isTalker(one);

function mayTakeOwn(name: MembershipAction, one: Group, actor: Actor): boolean {
  const own = { user_profile: { user_profile_id: actor.me }, membership_status: one.current_status ?? NO_MEMBERSHIP };
  return mayTake(groupMember, name, own, actor, one);
}

/** A change of one's own membership. A list then opens the tab to which the group has moved. */
const ownChange = (name: MembershipAction, tab: () => number | undefined, steps: RecordAction<Group>) =>
  ({
    right: true,
    when: (one, context) => mayTakeOwn(name, one, context),
    async send(one) {
      const [groups, list, next] = [inject(GroupsService), inject(ListState, { optional: true }), tab()];
      await groups.change(name, one);
      if (next !== undefined && next !== list?.question().tab) void list?.openTab(next);
    },
    ...steps,
  }) satisfies RecordAction<Group>;

const switching = (action: 'activate' | 'inactivate', icon: string): RecordAction<Group> => ({
  action,
  label: `COMMON_BUTTONS.BUTTON_${action.toUpperCase()}`,
  icon,
  confirm: `GROUPS.CONFIRM_${action.toUpperCase()}`,
  toast: `${TOAST}SUCCESS_EDIT`,
  view: { after: 'back' },
});

export const groupActions: RecordActionTable<Group> = {
  acceptInvitation: ownChange('ACCEPT_INVITE', () => TAB.own, {
    label: 'COMMON_BUTTONS.BUTTON_ACCEPT',
    icon: 'check',
    refuse: (one) => inject(GroupsService).refusalWhenFull(one),
    toast: `${TOAST}SUCCESS_ACCEPT`,
    view: { confirm: `${CONFIRM}ACCEPT_INVITE` },
  }),
  rejectInvitation: ownChange('REJECT_INVITE', () => TAB.requested, {
    label: 'COMMON_BUTTONS.BUTTON_REJECT',
    icon: 'xmark',
    view: { confirm: `${CONFIRM}REJECT_INVITE`, toast: `${TOAST}SUCCESS_REJECT` },
  }),
  REQUEST: ownChange('REQUEST', () => (inject(Screen).isMobileWindow() ? TAB.requested : undefined), {
    when: (one, context) => !!one.actions?.request_status && mayTakeOwn('REQUEST', one, context),
    toast: `${TOAST}SUCCESS_REQUEST`,
    logAs: 'sendRequest',
    view: true,
  }),
  cancelRequest: ownChange('CANCEL_REQUEST', () => TAB.others, {
    label: 'COMMON_BUTTONS.BUTTON_CANCEL_REQUEST',
    icon: 'xmark',
    view: { confirm: `${CONFIRM}CANCEL_REQUEST`, toast: `${TOAST}SUCCESS_CANCEL` },
  }),
  VIEW: {
    go: ({ _id }, { menuQuery }) => inject(Router).createUrlTree([groupViewAddress(_id)], { queryParams: menuQuery }),
  },
  OPEN: {
    only: 'tap',
    right: 'VIEW',
    when: opensChat,
    run: ({ _id }) => inject(ChatOpener).withGroup(_id),
  },
  GROUP_POST: { when: isMember, go: ({ _id }) => `/posts/posts/list?groupId=${_id}`, view: true },
  MESSAGE: { when: isTalker, run: ({ _id }) => inject(ChatOpener).withGroup(_id), view: true },
  INVITE: {
    right: 'INVITE_MEMBERS',
    when: (one) => !!one.actions?.invite_status && isActiveGroup(one) && !one.source_page,
    go: ({ _id }) => groupAddress(_id, 'invitemembers'),
    view: true,
  },
  VOIPCALL: {
    right: 'CALL',
    when: (one) => isTalker(one) && !one.source_page && inject(RowContexts).now().voiceCalling,
    go: ({ _id }) => groupAddress(_id, 'groupcallinvite'),
    view: true,
  },
  EDIT: {},
  ACTIVATE: switching('activate', 'circle-check'),
  INACTIVATE: switching('inactivate', 'ban'),
  leaveGroup: ownChange('LEAVE', () => TAB.own, {
    label: 'COMMON_BUTTONS.BUTTON_LEAVE',
    icon: 'right-from-bracket',
    view: {
      confirm: `${CONFIRM}LEAVE`,
      toast: `${TOAST}LEAVE_SUCCESSFULLY`,
      // A private group is closed to those who have left it.
      after: ({ privacy_type }) => (privacy_type.lookup_name === 'PRIVATE' ? 'back' : 'reload'),
    },
  }),
  DELETE: { logAs: 'deleteGroups', confirm: 'GROUPS.CONFIRM_DELETE', view: true },
};
