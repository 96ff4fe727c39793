import { pageEnum } from '../constants/pages.ts';
import type { ListedRows } from './listed-rows.ts';
import { isMe, isPrivileged } from '../records/actor.ts';
import { type RowContext } from './row-context.ts';

type Organized = ListedRows['projects'];

export const isOrganizer = (row: Organized, context: RowContext): boolean =>
  isMe(row.organizer?.user_profile_id, context);
export const isCoordinator = (row: Organized, context: RowContext): boolean =>
  row.coordinators?.some(({ user_profile_id }) => isMe(user_profile_id, context)) ?? false;
/** The organizer, and those who may act for them. */
export const runs = (row: Organized, context: RowContext): boolean =>
  isOrganizer(row, context) || isPrivileged(context);

/** Events can be joined and changed until they are over or called off. */
export const isOpen = ({ status }: ListedRows['EventTickets']): boolean =>
  status?.is_closed === false && status.is_canceled === false;

/** The event leads a group that belongs to it. */
export const isOnItsOwn = ({ source_page }: ListedRows['Groups']): boolean =>
  source_page?.page_name !== pageEnum.EVENTS;
