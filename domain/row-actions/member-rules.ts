import type { RowAction as ActionName } from '../constants/row-actions.ts';
import { eventRegistration } from '../events/event-registration.ts';
import { isPossible } from '../records/action-rules.ts';
import type { AnyCore } from '../records/record-core.ts';
import { groupMember, type GroupMember } from '../social/groups/group-member.ts';
import { actorFor, type RowRule } from './row-context.ts';

/** Members are listed in the page of their group or event, which the core's conditions read. Other rows are not known. */
const judge =
  (core: AnyCore) =>
  (action: ActionName): RowRule =>
  (row, context) => {
    const { parent } = context;
    if (!parent || !(core.workflow!.field! in row)) return undefined;
    return { answer: isPossible(core, action, row, actorFor(core, context), parent) };
  };

/** Of the two about coordinators, a member has the one that changes what they are. */
export const getGroupViewStatus =
  (action: ActionName): RowRule =>
  (row, context) => {
    const { is_coordinator } = row as GroupMember;
    const lacking = is_coordinator ? 'MAKE_COORDINATOR' : 'REMOVE_COORDINATOR';
    return action === lacking ? { answer: false } : judge(groupMember)(action)(row, context);
  };
export const getEventViewStatus = judge(eventRegistration);
