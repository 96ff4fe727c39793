import { listPageNamesEnum as lists } from '../constants/list-page-names.ts';
import { pageEnum } from '../constants/pages.ts';
import { recordStatusEnum } from '../constants/record-statuses.ts';
import { byKind } from './listed-rows.ts';
import { isCoordinator, isOnItsOwn, isOpen, isOrganizer, runs } from './organizers.ts';
import { isMe } from '../records/actor.ts';
import { isAhead, isReached, type RuleAnswer } from './row-context.ts';

const isActiveGroup = ({ group_status }: { group_status?: { lookup_name?: string } }) =>
  group_status?.lookup_name === recordStatusEnum.ACTIVE;
const isPublic = ({ privacy_type }: { privacy_type?: { lookup_name?: string } }) =>
  privacy_type?.lookup_name?.toUpperCase() === pageEnum.PUBLIC;

/** Who may invite others. Where all are invited already, nobody. */
export const inviteAccess = byKind({
  [lists.GROUPS]: (row) => isActiveGroup(row) && !!row.actions?.invite_status && isOnItsOwn(row),
  [lists.EVENTS]: (row, context) =>
    (isOrganizer(row, context) || isCoordinator(row, context)) && isOpen(row) && row.invite_all === false,
  [lists.LIVE_EVENTS]: (row, context) =>
    row.invite_all === false && (runs(row, context) || isCoordinator(row, context)),
});

const asking = (answer: boolean): RuleAnswer => ({
  answer,
  title: ['COMMON_BUTTONS.BUTTON_SEND_REQUEST'],
  label: 'COMMON_BUTTONS.BUTTON_SEND_REQUEST',
});

/** Asking to join a group, and registering for an event. */
export const checkTypePublic = byKind({
  [lists.GROUPS]: (row) => asking(isActiveGroup(row) && isOnItsOwn(row) && !!row.actions?.request_status),
  [lists.EVENTS]: (row) => ({
    answer:
      isPublic(row) &&
      row.eventRegistrationData?._id === undefined &&
      isOpen(row) &&
      row.invite_all === false &&
      row.Requested === false,
    title: ['COMMON_BUTTONS.BUTTON_REGISTER'],
    label: 'COMMON_BUTTONS.BUTTON_REGISTER',
  }),
  [lists.EVENT_BUY_TICKETS]: (row) => asking(isOpen(row)),
  [lists.BUY_LIVE_EVENTS]: (row, context) =>
    asking(
      isPublic(row) &&
        row.organizer !== undefined &&
        !isOrganizer(row, context) &&
        !isCoordinator(row, context) &&
        !!row.enterprise?.enterprise_id &&
        row.invite_all === false &&
        row.Requested === false,
    ),
});

/** Joining the call of an online event. */
export const getEventStatus = byKind({
  [lists.EVENTS]: (row) => row.event_location_type?.lookup_name === pageEnum.ONLINE && isOpen(row),
  [lists.LIVE_EVENTS]: (row) => row.event_location_type?.lookup_name === pageEnum.ONLINE,
});

export const voipCallAccess = byKind({
  Callrecords: (_row, context) => context.voiceCalling,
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

export const getResponse = byKind(
  {
    [pageEnum.Surveys]: (row, context) =>
      row.surveyVoteEnable === true &&
      row.canceled_status === false &&
      row.enabled_status === true &&
      isReached(row.start_datetime, context) &&
      isAhead(row.end_datetime, context) &&
      context.can(pageEnum.SURVEYS, 'RESPOND'),
  },
  true,
);

export const getvoteAccess = byKind({
  [lists.POLLS]: (row, context) =>
    !!row.pollVoteEnable &&
    row.canceled_status === false &&
    row.enabled_status === true &&
    isReached(row.start_datetime, context) &&
    isAhead(row.end_datetime, context),
});
