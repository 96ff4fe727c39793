import { CHAT_EVENT, type ReadReceipt } from '../../../domain/messaging/chat/chat-changes.ts';
import { chatMessage, type ChatMessage } from '../../../domain/messaging/chat/chat-message.ts';
import type { UnreadCounts } from '../../../domain/messaging/chat/conversation.ts';
import { readPosition, withMark, type ReadPosition } from '../../../domain/messaging/chat/read-position.ts';
import { notFound, Refusal } from '../../engine/http/refusal.ts';
import { isObject } from '../../engine/records/clean-body.ts';
import { collection } from '../../engine/records/collection.ts';
import { socketEvent } from '../../engine/sockets/socket-event.ts';
import type { Work } from '../../engine/work.ts';
import { announceTo } from './announcements.ts';
import { enterRoom, inRoom, lockRoom, type Room } from './chat-access.ts';

export type Position = Omit<
  ReadPosition,
  '_id' | 'createdAt' | 'updatedAt' | 'enterprise' | 'message_room' | 'user_profile_id'
>;

export const START: Position = {
  last_read_message_id: 0,
  read_count: 0,
  last_delivered_message_id: 0,
  tagged_in: [],
  reads: [],
  deliveries: [],
};

export const unreadIn = (room: Room, position: Position): UnreadCounts => ({
  unread_count: room.message_count - position.read_count,
  unread_tagcount: position.tagged_in.length,
});

/** The caller holds the room's lock. */
export async function movePosition(
  { records }: Work,
  room: Room,
  profileId: number,
  move: (position: Position) => Partial<Position> | undefined,
): Promise<{ position: Position; moved: boolean }> {
  const stored = await records.first(readPosition, { all: [inRoom(room), { path: 'user_profile_id', is: profileId }] });
  const changes = move(stored ?? START);
  if (!changes) return { position: stored ?? START, moved: false };
  const { enterprise, message_room } = room;
  const position = stored
    ? await records.update(readPosition, stored._id, changes)
    : await records.insert(readPosition, {
        ...START,
        enterprise,
        message_room,
        user_profile_id: profileId,
        ...changes,
      });
  return { position, moved: true };
}

const deliveredUpTo = (position: Position, { _id }: ChatMessage, now: Date) =>
  _id > position.last_delivered_message_id
    ? { last_delivered_message_id: _id, deliveries: withMark(position.deliveries, _id, now.toISOString()) }
    : undefined;

export const readUpTo = (position: Position, message: ChatMessage, now: Date): Partial<Position> | undefined =>
  message._id > position.last_read_message_id
    ? {
        ...deliveredUpTo(position, message, now),
        last_read_message_id: message._id,
        read_count: message.message_number,
        tagged_in: position.tagged_in.filter((id) => id > message._id),
        reads: withMark(position.reads, message._id, now.toISOString()),
      }
    : undefined;

/** Moves the caller's position forwards, never back. In a group only their own devices are told. */
export async function noteReceipt(
  work: Work,
  status: ReadReceipt['status'],
  { message_room, last_message_id }: Record<string, unknown>,
): Promise<ReadReceipt> {
  const me = work.caller.profileId;
  await lockRoom(work, message_room);
  const room = await enterRoom(work, message_room);
  const message = await work.records.first(chatMessage, { path: '_id', is: Number(last_message_id) });
  if (message?.message_room !== room.message_room) throw notFound();
  const step = status === 'DELIVERED' ? deliveredUpTo : readUpTo;
  const { position, moved } = await movePosition(work, room, me, (before) => step(before, message, work.now));
  const receipt: ReadReceipt = {
    status,
    conversation_id: room._id!,
    message_room: room.message_room,
    user_profile_id: me,
    last_message_id: position.last_delivered_message_id,
    last_read_message_id: position.last_read_message_id,
  };
  const own = { ...receipt, conversation_summary: unreadIn(room, position) };
  if (moved && status === 'MESSAGE_READ') announceTo(work, [me], own);
  if (moved && room.group_id === undefined)
    announceTo(work, [room.user1_id === me ? room.user2_id! : room.user1_id!], receipt);
  return own;
}

export default [
  collection(readPosition, { access: { write: 'nobody' } }),
  socketEvent(CHAT_EVENT, async (payload, caller, _connection, server) => {
    const receipt = isObject(payload) ? payload['msg'] : undefined;
    if (!isObject(receipt)) return;
    const { status } = receipt;
    if (status !== 'DELIVERED' && status !== 'MESSAGE_READ') return;
    try {
      await server.write(caller, (work) => noteReceipt(work, status, receipt));
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
    }
  }),
];
