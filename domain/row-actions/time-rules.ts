import { listPageNamesEnum as lists } from '../constants/list-page-names.ts';
import { pageEnum } from '../constants/pages.ts';
import { mayExtendConsultation } from '../engagement/consultations/consultation.ts';
import { mayExtendHunt } from '../engagement/treasure-hunts/hunt-status.ts';
import { mayChange, mayRepeat } from '../events/event-rules.ts';
import { isTakingPart, mayCheckIn, mayCheckOut } from '../events/member-rules.ts';
import { hasReserved, holdsReservation, isOpen, mayCopy } from '../facilities/reservations/reservation-rules.ts';
import { byKind } from './listed-rows.ts';
import { runs } from './organizers.ts';

const COPY = 'COMMON_BUTTONS.BUTTON_COPY';

export const getCheckInStatus = byKind({
  [lists.RESERVATIONS]: (row, context) =>
    holdsReservation(row, context) && isOpen(row, context) && !row.check_in_datetime,
  [lists.EVENTS]: (row, context) =>
    context.can(pageEnum.EVENTS, 'CHECKIN') && mayCheckIn(row, row.eventRegistrationData, context),
  [lists.LIVE_EVENTS]: (row, context) =>
    runs(row, context) || (isTakingPart(row.eventRegistrationData) && !row.eventRegistrationData?.check_in_datetime),
});

export const getCheckOutStatus = byKind({
  [lists.RESERVATIONS]: (row, context) =>
    holdsReservation(row, context) && isOpen(row, context) && !!row.check_in_datetime,
  [lists.EVENTS]: (row) => mayCheckOut(row.eventRegistrationData),
  [lists.LIVE_EVENTS]: (row, context) =>
    (runs(row, context) || isTakingPart(row.eventRegistrationData)) && mayCheckOut(row.eventRegistrationData),
});

export const getExtendStatus = byKind({
  [lists.RESERVATIONS]: (row, context) => hasReserved(row, context) && isOpen(row, context) && !row.check_in_datetime,
  [lists.POLLS]: (row, context) => context.can(pageEnum.POLL, 'EXTEND') && mayExtendConsultation(row, context),
  [pageEnum.Surveys]: mayExtendConsultation,
  [lists.EVENTS]: mayChange,
  [lists.LIVE_EVENTS]: runs,
  [lists.TREASURE_HUNTS]: mayExtendHunt,
});

/** Making the record anew: a copy of a reservation or an event, another run of a report. */
export const getRebookStatus = byKind({
  [lists.RESERVATIONS]: (row, context) => ({
    answer: mayCopy(row, context),
    title: [COPY],
    label: COPY,
  }),
  [lists.REPORT_SUBMISSIONS]: ({ status }) => ({
    answer: !['PENDING', 'RUNNING'].includes(status?.lookup_name ?? ''),
    title: ['REPORTS.RERUN'],
    label: 'COMMON_BUTTONS.RERUN',
  }),
  [lists.EVENTS]: (row, context) => ({
    answer: mayRepeat(row, context),
    title: [COPY],
    label: COPY,
  }),
});
