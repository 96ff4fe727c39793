import { listPageNamesEnum as lists } from '../constants/list-page-names.ts';
import { pageEnum } from '../constants/pages.ts';
import { mayExtendConsultation } from '../engagement/consultations/consultation.ts';
import { mayExtendHunt } from '../engagement/treasure-hunts/hunt-status.ts';
import { mayChange, mayRepeat } from '../events/event-rules.ts';
import { isTakingPart, mayCheckIn, mayCheckOut } from '../events/member-rules.ts';
import { hasReserved, isOpen, mayCopy } from '../facilities/reservations/reservation-rules.ts';
import { type FacilityReservation, reservation } from '../facilities/reservations/reservation.ts';
import { mayTake } from '../records/workflow.ts';
import { byKind } from './listed-rows.ts';
import { runs } from './organizers.ts';
import { actorFor, type RowContext } from './row-context.ts';

const COPY = 'COMMON_BUTTONS.BUTTON_COPY';

const moves = (name: 'checkin' | 'checkout') => (row: FacilityReservation, context: RowContext) =>
  mayTake(reservation, name, row, actorFor(reservation, context));

export const getCheckInStatus = byKind({
  [lists.RESERVATIONS]: moves('checkin'),
  [lists.EVENTS]: (row, context) =>
    context.can(pageEnum.EVENTS, 'CHECKIN') && mayCheckIn(row, row.eventRegistrationData, context),
  [lists.LIVE_EVENTS]: (row, context) =>
    runs(row, context) || (isTakingPart(row.eventRegistrationData) && !row.eventRegistrationData?.check_in_datetime),
});

export const getCheckOutStatus = byKind({
  [lists.RESERVATIONS]: moves('checkout'),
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
