import { listPageNamesEnum as lists } from '../constants/list-page-names.ts';
import { pageEnum } from '../constants/pages.ts';
import { hasReserved, holdsReservation } from '../facilities/reservations/reservation-holders.ts';
import { byKind, type ListedRows } from './listed-rows.ts';
import { isCoordinator, isOpen, isOrganizer, runs } from './organizers.ts';
import { isBeforeEnd, isWaiting, mayCopy } from './reservation-times.ts';
import { instantOf, isReached, type RowContext } from './row-context.ts';

type Registration = ListedRows['Events']['eventRegistrationData'];

const COPY = 'COMMON_BUTTONS.BUTTON_COPY';

const isActive = (registration: Registration) => registration?.registration_status?.is_active === true;
const isInside = (registration: Registration) => !!registration?.check_in_datetime && !registration.check_out_datetime;

export const getCheckInStatus = byKind({
  [lists.RESERVATIONS]: (row, context) => holdsReservation(row, context) && isWaiting(row) && isBeforeEnd(row, context),
  [lists.EVENTS]: (row, context) =>
    (isOrganizer(row, context) || isActive(row.eventRegistrationData)) &&
    isOpen(row) &&
    context.can(pageEnum.EVENTS, 'CHECKIN') &&
    !row.eventRegistrationData?.check_in_datetime &&
    isReached(row.start_datetime, context),
  [lists.LIVE_EVENTS]: (row, context) =>
    runs(row, context) || (isActive(row.eventRegistrationData) && !row.eventRegistrationData?.check_in_datetime),
});

export const getCheckOutStatus = byKind({
  [lists.RESERVATIONS]: (row, context) =>
    holdsReservation(row, context) &&
    !row.is_canceled &&
    !!row.check_in_datetime &&
    !row.check_out_datetime &&
    isBeforeEnd(row, context),
  [lists.EVENTS]: (row) => isInside(row.eventRegistrationData),
  [lists.LIVE_EVENTS]: (row, context) =>
    (runs(row, context) || isActive(row.eventRegistrationData)) && isInside(row.eventRegistrationData),
});

/** Polls and surveys can be given more time while they run. */
const canRunOn = (row: ListedRows['Polls'], context: RowContext) =>
  runs(row, context) &&
  row.canceled_status === false &&
  row.enabled_status === true &&
  isReached(row.start_datetime, context) &&
  instantOf(row.end_datetime, context) >= context.now;

export const getExtendStatus = byKind({
  [lists.RESERVATIONS]: (row, context) => hasReserved(row, context) && isWaiting(row) && isBeforeEnd(row, context),
  [lists.POLLS]: (row, context) => canRunOn(row, context) && context.can(pageEnum.POLL, 'EXTEND'),
  [pageEnum.Surveys]: canRunOn,
  [lists.EVENTS]: (row, context) => (isOrganizer(row, context) || isCoordinator(row, context)) && isOpen(row),
  [lists.LIVE_EVENTS]: runs,
  [lists.TREASURE_HUNTS]: (row, context) => isOrganizer(row, context) && row.status === pageEnum.IN_PROGRESS,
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
    answer: (isOrganizer(row, context) || isCoordinator(row, context)) && row.status?.is_closed === true,
    title: [COPY],
    label: COPY,
  }),
});
