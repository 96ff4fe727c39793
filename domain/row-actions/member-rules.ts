import type { RowAction as ActionName } from '../constants/row-actions.ts';
import { eventRegistration } from '../events/event-registration.ts';
import { isPossible } from '../records/action-rules.ts';
import type { AnyCore } from '../records/record-core.ts';
import { groupMember, type GroupMember } from '../social/groups/group-member.ts';
import { type Group, manages } from '../social/groups/group.ts';
import type { RowRule } from './row-context.ts';

/** Members are listed in the page of their group or event, which the core's conditions read. Other rows are not known. */
const judge =
  (core: AnyCore) =>
  (action: ActionName): RowRule =>
  (row, context) => {
    const { parent } = context;
    const actor = { ...context, can: (right: Parameters<typeof context.can>[1]) => context.can(core.page!, right) };
    if (!parent || !(core.workflow!.field! in row)) return undefined;
    return { answer: isPossible(core, action, row, actor, parent) };
  };

/** The switch that makes a member a coordinator, and the one that ends it. */
const coordinating =
  (is: boolean): RowRule =>
  (row, { me, parent }) => {
    const { membership_status, is_coordinator = false } = row as GroupMember;
    const isActive = membership_status === 'is_active' && is_coordinator === is;
    return parent && { answer: isActive && manages(parent as Group, me) };
  };

export const getGroupViewStatus = (action: ActionName): RowRule =>
  action === 'MAKE_COORDINATOR' || action === 'REMOVE_COORDINATOR'
    ? coordinating(action === 'REMOVE_COORDINATOR')
    : judge(groupMember)(action);
export const getEventViewStatus = judge(eventRegistration);
