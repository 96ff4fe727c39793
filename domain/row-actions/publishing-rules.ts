/*
 * Decides who may publish a row, take it back, download it or get a receipt, with one condition
 * per kind of list. Publishing and taking back media share the same owner check and differ in the
 * published flag, so a row is never offered both.
 */
import { listPageNamesEnum as lists } from '../constants/list-page-names.ts';
import { byKind, type ListedRows } from './listed-rows.ts';
import { isMe, isPrivileged } from '../records/actor.ts';
import { type RowContext } from './row-context.ts';

type Media = ListedRows['digitalassets'];

const ownsMedia = ({ created_by }: Media, context: RowContext) => isMe(created_by, context) || isPrivileged(context);

export const publishAcces = byKind({
  // Only the person on the notification may publish it; being privileged does not help here, as it
  // does with media.
  [lists.NOTIFICATIONS]: (row, context) => !row.is_published && isMe(row.user_profile_id, context),
  // Any other status, or none, refuses.
  email: ({ email_status }) => email_status?.lookup_name === 'DRAFT',
  // There is something new since the last publication.
  datapublish: ({ last_synced_date: synced, original_last_published_date: published }) =>
    !!synced && (!published || synced > published),
  [lists.DIGITAL_ASEETS]: (row, context) => !row.is_published && ownsMedia(row, context),
});

/** Published media are taken back by those who may publish them. */
export const unpublishAccess = byKind({
  [lists.DIGITAL_ASEETS]: (row, context) => row.is_published === true && ownsMedia(row, context),
});

export const getdownloadStatus = byKind({
  [lists.REPORT_SUBMISSIONS]: ({ status }) => status?.lookup_name === 'COMPLETED',
  workPayroll: () => true,
  [lists.DIGITAL_ASEETS]: (row) => !!row.is_downloadable,
  // Tickets are told apart by their list, not by their contents.
  [lists.EVENT_TICKETS]: () => true,
  [lists.EVENT_BUY_TICKETS]: () => false,
  [lists.EVENT_REQUESTED_TICKETS]: () => false,
  // They have receipts instead.
  donations: () => false,
});

export const hasReceipt = byKind({ donations: () => true });
