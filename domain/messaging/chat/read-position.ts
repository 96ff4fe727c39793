import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';

/** Everything up to a message was read, or delivered, at a time. */
export type Mark = readonly [messageId: number, at: string];

/** How far one person has come in one conversation. */
export interface ReadPosition extends TenantRecord {
  message_room: string;
  user_profile_id: number;
  last_read_message_id: number;
  /** The number of that message, so that the unread count is a difference instead of a query. */
  read_count: number;
  last_delivered_message_id: number;
  /** The unread messages that tag the person. */
  tagged_in: number[];
  reads: Mark[];
  deliveries: Mark[];
}

export const readPosition = core<ReadPosition>({
  path: 'conversationreads',
  display: 'message_room',
  indexed: ['message_room', 'user_profile_id'],
});

const MOST_MARKS = 100;

/** The oldest mark loses its time when older ones are dropped: it no longer tells when those messages were reached. */
export function withMark(marks: readonly Mark[], messageId: number, at: string): Mark[] {
  const kept = [...marks, [messageId, at] as const].slice(-MOST_MARKS);
  return marks.length < MOST_MARKS ? kept : kept.with(0, [kept[0]![0], '']);
}

export const timeOf = (marks: readonly Mark[], messageId: number): string | undefined =>
  marks.find(([upTo]) => upTo >= messageId)?.[1] || undefined;
