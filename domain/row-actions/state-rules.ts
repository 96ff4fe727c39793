import { listPageNamesEnum as lists } from '../constants/list-page-names.ts';
import { recordStatusEnum } from '../constants/record-statuses.ts';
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
