import type { ChatMessage } from '../../../domain/messaging/chat/chat-message.ts';
import type { UnreadCounts } from '../../../domain/messaging/chat/conversation.ts';
import { readPosition, withMark, type ReadPosition } from '../../../domain/messaging/chat/read-position.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Work } from '../../engine/work.ts';
import { inRoom, type Room } from './chat-access.ts';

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

type Move = (position: Position) => Partial<Position> | undefined;

/** How far people have come after their moves, and whether that changed anything. The caller holds the room's lock. */
export async function movePositions(
  { records }: Work,
  room: Room,
  moves: ReadonlyMap<number, Move>,
): Promise<Map<number, { position: Position; moved: boolean }>> {
  const stored = await records.find(readPosition, {
    all: [inRoom(room), { path: 'user_profile_id', is: [...moves.keys()] }],
  });
  const known = new Map(stored.map((one) => [one.user_profile_id, one]));
  const changed = new Map<number, Partial<Position>>();
  const started: (Position & { user_profile_id: number })[] = [];
  const reached = new Map(
    [...moves].map(([user_profile_id, move]) => {
      const before = known.get(user_profile_id);
      const changes = move(before ?? START);
      const position = { ...(before ?? START), ...changes };
      if (changes && before) changed.set(before._id, changes);
      else if (changes) started.push({ ...position, user_profile_id });
      return [user_profile_id, { position, moved: !!changes }];
    }),
  );
  if (changed.size) await records.updateAll(readPosition, changed);
  if (started.length) {
    const ids = await records.nextIds(started.length);
    const { enterprise, message_room } = room;
    await records.insertAll(
      readPosition,
      started.map((one, i) => ({ ...one, _id: ids[i]!, enterprise, message_room })),
    );
  }
  return reached;
}

export const deliveredUpTo = (position: Position, { _id }: ChatMessage, now: Date) =>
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

export default collection(readPosition, { access: { write: 'nobody' } });
