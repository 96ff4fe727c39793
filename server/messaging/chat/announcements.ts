import type { ChatChange } from '../../../domain/messaging/chat/chat-changes.ts';
import { groupSummaryRoom, userSummaryRoom } from '../../../domain/messaging/chat/chat-rooms.ts';
import type { Work } from '../../engine/work.ts';
import { talkersIn } from '../../social/index.ts';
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
  const { group_id } = room;
  if (group_id === undefined) return announceTo(work, await participantIds(work, room), msg);
  // Only who is connected can be told, so a large group costs no more than its open windows.
  const listening = work.server.sockets.connectedProfiles();
  const people = [...(await talkersIn(work, group_id, listening))];
  work.afterCommit(() => {
    for (const event of [room.message_room, groupSummaryRoom(group_id)])
      work.server.sockets.toProfiles(people, event, { msg });
  });
}
