/*
 * Answers, for one row and viewer, whether a record counts as active and whether the viewer may
 * edit or delete it. The active state is worked out from the status name, with the organizer
 * deciding for projects that have no known status. Editing and deleting are tables keyed by list
 * name, whose predicates combine ownership, role, server flags and time. The closing argument true
 * is the answer for lists outside the table.
 */
import { listPageNamesEnum as lists } from '../constants/list-page-names.ts';
import { pageEnum } from '../constants/pages.ts';
import { recordStatusEnum } from '../constants/record-statuses.ts';
import { trackViewNamesEnum } from '../constants/track-views.ts';
import {
  mayEditConsultation,
  mayRemoveSurvey,
  runs as runsConsultation,
} from '../engagement/consultations/consultation.ts';
import { looksAfterEvent } from '../events/event-rules.ts';
import { byKind } from './listed-rows.ts';
import { isOnItsOwn, isOrganizer, runs } from './organizers.ts';
import { hasReserved } from '../facilities/reservations/reservation-rules.ts';
import { isMe, isOfPlatform, isPrivileged } from '../records/actor.ts';
import { isAhead, type RowRule } from './row-context.ts';

const RECORD = 'COMMON_BUTTONS.BUTTON_RECORD';

/** Whether the record is active, which decides between inactivating and activating it. */
export const getActiveStatus: RowRule = (row, context) => {
  // A null or absent status becomes an empty name, and 'Active' matches after upper-casing.
  // Outside projects an unknown name gives undefined, so neither switching entry appears.
  const { status, page_name, ...rest } = row as { page_name?: string; status?: { lookup_name?: string } | null };
  const name = String(status?.lookup_name ?? '').toUpperCase();
  if (name === recordStatusEnum.ACTIVE) return { answer: true };
  if (name === recordStatusEnum.INACTIVE) return { answer: false, title: ['COMMON_BUTTONS.BUTTON_ACTIVATE', RECORD] };
  if (name === recordStatusEnum.DEACTIVATE) return { answer: false, title: ['Deactivated Record'] };
  if (page_name !== lists.PROJECTS) return undefined;
  return { answer: isOrganizer(rest, context) || context.role === 'ENTERPRISE_ADMIN' };
};

/** Who may edit a record. */
export const getUserStatus = byKind(
  {
    [lists.GROUPS]: (row, context) => !!row.actions?.activate_status && isOrganizer(row, context) && isOnItsOwn(row),
    [lists.EVENTS]: looksAfterEvent,
    [pageEnum.Surveys]: (row, context) => mayEditConsultation(row, context, row.count_responses),
    [lists.PROJECTS]: runs,
    // A poll starting exactly now has begun and can no longer be edited.
    [lists.POLLS]: (row, context) => runsConsultation(row, context) && isAhead(row.start_datetime, context),
    [lists.FACILITIES]: (row, context) => isMe(row.created_by, context) || isPrivileged(context),
    // A row without a profile id is refused, since it can't be told apart from the viewer's own
    // account.
    [lists.USERS]: (row, context) =>
      isPrivileged(context) && row.userProfileId !== undefined && !isMe(row.userProfileId, context),
    [pageEnum.ENTERPRISES]: (row, context) =>
      isOfPlatform(context) || (row.parent_enterprise_id?._id !== undefined && row._id !== context.enterpriseId),
  },
  true,
);

export const deleteAccess = byKind(
  {
    [lists.GROUPS]: (row, context) => !!row.actions?.delete_status && isOrganizer(row, context) && isOnItsOwn(row),
    [lists.FACILITIES]: (row, context) => isMe(row.created_by, context) || isPrivileged(context),
    [lists.RESERVATIONS]: hasReserved,
    [pageEnum.Surveys]: mayRemoveSurvey,
    [lists.POLLS]: runsConsultation,
    [lists.EFFORT_LOGS]: ({ status }) => status !== undefined && status.lookup_name !== recordStatusEnum.APPROVED,
    // Administrators may delete an absence at any time, end users until it starts, guests not at
    // all.
    [trackViewNamesEnum.ABSENCE]: ({ start }, context) =>
      isPrivileged(context) || (context.role === 'ENTERPRISE_END_USER' && isAhead(start, context)),
    // Status is a plain string here, not a lookup object.
    [lists.TREASURE_HUNTS_CLUES]: ({ status }) => status === pageEnum.YET_TO_START,
    [lists.TOURNAMENT_EVENT_MEMBERS]: ({ status }) => status === recordStatusEnum.YET_TO_START,
  },
  true,
);
