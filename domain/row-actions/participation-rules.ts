/*
 * Decides for a row whether a person may invite, ask to join, register, join a call, respond or
 * vote. Each rule is built by byKind from one condition per kind of list, and these combine the
 * state of the record, the person's part in it and what the context allows. Except in getResponse,
 * a kind that is not named gets no answer, which differs from a refusal.
 */
import { listPageNamesEnum as lists } from '../constants/list-page-names.ts';
import { pageEnum } from '../constants/pages.ts';
import { recordStatusEnum } from '../constants/record-statuses.ts';
import { takesAnswers } from '../engagement/consultations/consultation.ts';
import { isOnline, isOpenEvent, isPublicEvent, mayInvite } from '../events/event-rules.ts';
import { mayRequest } from '../events/member-rules.ts';
import { byKind } from './listed-rows.ts';
import { isCoordinator, isOnItsOwn, isOpen, isOrganizer, runs } from './organizers.ts';
import { isMe } from '../records/actor.ts';
import { isActiveGroup } from '../social/groups/group.ts';
import type { RuleAnswer } from './row-context.ts';

/** Who may invite others. Where all are invited already, nobody. */
export const inviteAccess = byKind({
  [lists.GROUPS]: (row) => isActiveGroup(row) && !!row.actions?.invite_status && isOnItsOwn(row),
  [lists.EVENTS]: mayInvite,
  // Needs an explicit false: if invite_all is missing, nobody is offered this.
  [lists.LIVE_EVENTS]: (row, context) =>
    row.invite_all === false && (runs(row, context) || isCoordinator(row, context)),
});

/**
 * Gives the button its request wording along with the answer. The wording is there for a refusal
 * too, since the action may still be shown disabled.
 */
const asking = (answer: boolean): RuleAnswer => ({
  answer,
  title: ['COMMON_BUTTONS.BUTTON_SEND_REQUEST'],
  label: 'COMMON_BUTTONS.BUTTON_SEND_REQUEST',
});

/** Asking to join a group, and registering for an event. */
export const checkTypePublic = byKind({
  [lists.GROUPS]: (row) => asking(isActiveGroup(row) && isOnItsOwn(row) && !!row.actions?.request_status),
  [lists.EVENTS]: (row, { now }) => ({
    answer: mayRequest(row, row.eventRegistrationData, now),
    title: ['COMMON_BUTTONS.BUTTON_REGISTER'],
    label: 'COMMON_BUTTONS.BUTTON_REGISTER',
  }),
  // Both status flags must be false, so a row without a status is refused.
  [lists.EVENT_BUY_TICKETS]: (row) => asking(isOpen(row)),
  // A row without an organizer is refused, as it would otherwise pass for an event of somebody
  // else. The organizer and coordinators do not ask to join their own event.
  [lists.BUY_LIVE_EVENTS]: (row, context) =>
    asking(
      isPublicEvent(row) &&
        row.organizer !== undefined &&
        !isOrganizer(row, context) &&
        !isCoordinator(row, context) &&
        !!row.enterprise?.enterprise_id &&
        row.invite_all === false &&
        !row.Requested,
    ),
});

/** Joining the call of an online event. */
export const getEventStatus = byKind({
  [lists.EVENTS]: (row, { now }) => isOnline(row) && isOpenEvent(row, now),
  [lists.LIVE_EVENTS]: isOnline,
});

export const voipCallAccess = byKind({
  Callrecords: (_row, context) => context.voiceCalling,
  // A person cannot call themselves. A user whose status is missing is refused, just like a
  // deactivated one.
  [pageEnum.USERS]: ({ _id, status }, context) =>
    context.voiceCalling &&
    !isMe(_id, context) &&
    status !== undefined &&
    status.lookup_name !== recordStatusEnum.DEACTIVATE,
  // Calls of a group go through the enterprise that the person signed in to.
  [lists.GROUPS]: (row, context) =>
    isActiveGroup(row) &&
    !!row.actions?.call_status &&
    context.voiceCalling &&
    context.enterpriseId === context.selectedEnterpriseId &&
    isOnItsOwn(row),
});

/**
 * Only surveys are judged here; the final true allows responding on all other kinds.
 */
export const getResponse = byKind(
  {
    [pageEnum.Surveys]: (row, context) =>
      row.surveyVoteEnable === true && takesAnswers(row, context.now) && context.can(pageEnum.SURVEYS, 'RESPOND'),
  },
  true,
);

export const getvoteAccess = byKind({
  [lists.POLLS]: (row, { now }) => !!row.pollVoteEnable && takesAnswers(row, now),
});
