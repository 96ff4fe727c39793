import { listPageNamesEnum as lists } from '../constants/list-page-names.ts';
import { pageEnum } from '../constants/pages.ts';
import { recordStatusEnum } from '../constants/record-statuses.ts';
import { byKind } from './listed-rows.ts';
import { isCoordinator, isOpen, isOrganizer, runs } from './organizers.ts';
import { hasReserved, isWaiting } from './reservation-times.ts';
import type { RowRule } from './row-context.ts';

/** Rules that pick one of two entries by the state that the row is in. */
const state =
  <Row>(isSo: (row: Row) => boolean): RowRule =>
  (row) => ({ answer: isSo(row as Row) });

export const isSubscribed = state(
  (row: { isSubscribed?: boolean; userProfileStatus?: { lookup_name?: string } }) =>
    row.isSubscribed === true && row.userProfileStatus?.lookup_name === recordStatusEnum.ACTIVE,
);
export const isLiked = state((row: { isLiked?: boolean }) => row.isLiked === true);
export const isGroup = state((row: { page_name?: string }) => row.page_name === lists.GROUPS);
/** The list's own flag takes precedence over the server's value. */
export const isRead = state(
  ({
    read_statusvalue,
    read_status,
  }: {
    read_statusvalue?: boolean;
    read_status?: string | { lookup_name?: string };
  }) =>
    read_statusvalue ??
    (typeof read_status === 'string' ? read_status : read_status?.lookup_name)?.toUpperCase() === 'READ',
);

interface Cancelable {
  readonly is_canceled?: boolean;
  readonly canceled_status?: boolean;
  readonly statusDisplay?: string;
}
const isCalledOff = ({ is_canceled, canceled_status, statusDisplay }: Cancelable) =>
  is_canceled === true ||
  canceled_status === true ||
  statusDisplay === pageEnum.CANCELED ||
  statusDisplay === pageEnum.CLOSED;

const onKind = byKind({
  [lists.EVENTS]: (row, context) => (runs(row, context) || isCoordinator(row, context)) && isOpen(row),
  [lists.LIVE_EVENTS]: (row, context) => (runs(row, context) || isCoordinator(row, context)) && isOpen(row),
  [lists.POLLS]: (row, context) => runs(row, context) && !isCalledOff(row),
  [pageEnum.Surveys]: (row, context) => runs(row, context) && !isCalledOff(row),
  [lists.TREASURE_HUNTS]: (row, context) => isOrganizer(row, context) && row.status !== pageEnum.CLOSED,
  [lists.RESERVATIONS]: (row, context) => hasReserved(row, context) && isWaiting(row),
  [lists.REPORT_SUBMISSIONS]: ({ status }) => status?.lookup_name === 'PENDING' || status?.lookup_name === 'RUNNING',
});

/** What has neither ended nor been called off can be called off, by those who answer for it. */
export const cancelAccess: RowRule = (row, context) => onKind(row, context) ?? { answer: !isCalledOff(row) };
