import type { ChatChange } from '../../../domain/messaging/chat/chat-changes.ts';
import { groupSummaryRoom, userSummaryRoom } from '../../../domain/messaging/chat/chat-rooms.ts';
import type { Work } from '../../engine/work.ts';
import { participantIds, type Room } from './chat-access.ts';

/** Tells people of a change once it is stored: in the chat room and in their own summary rooms. */
export function announceTo(work: Work, profileIds: readonly number[], msg: ChatChange): void {
  const { sockets } = work.server;
  work.afterCommit(() => {
    sockets.toProfiles(profileIds, msg.message_room, { msg });
    for (const id of profileIds) sockets.toProfiles([id], userSummaryRoom(id), { msg });
  });
}

/** Tells those who take part at this moment. */
export async function announce(work: Work, room: Room, msg: ChatChange): Promise<void> {
  const people = await participantIds(work, room);
  if (room.group_id === undefined) return announceTo(work, people, msg);
  work.afterCommit(() => {
    for (const event of [room.message_room, groupSummaryRoom(room.group_id!)])
      work.server.sockets.toProfiles(people, event, { msg });
  });
}
