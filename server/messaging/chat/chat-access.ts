import { groupRoom, targetOf } from '../../../domain/messaging/chat/chat-rooms.ts';
import { conversation, type StoredConversation } from '../../../domain/messaging/chat/conversation.ts';
import { group, isActiveGroup, manages, type Group } from '../../../domain/social/groups/group.ts';
import { notAllowed, notFound, ruleBroken } from '../../engine/http/refusal.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { isGuest, isPlatform } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { talkersIn, talkingGroupIdsOf } from '../../social/index.ts';
import { otherIn, standingsWith } from '../reachable-people.ts';

export const BLOCKED = 2110;
export const MANAGERS_ONLY = 2111;
export const OUT_OF_REACH = 2112;

/** A conversation that may not be stored yet. */
export type Room = Omit<StoredConversation, '_id' | 'createdAt' | 'updatedAt'> & { _id?: number };

export const mayChat = async ({ caller, server }: Work, enterpriseId = caller.enterprise.enterprise_id) =>
  !isGuest(caller) && (await server.rights.can(caller, 'MESSAGES', 'VIEW', enterpriseId));

export const takenPartIn = (me: number, groupIds: readonly number[]): Condition => ({
  any: [
    { path: 'user1_id', is: me },
    { path: 'user2_id', is: me },
    { path: 'group_id', is: groupIds },
  ],
});

/** The conversations and messages of the caller. No role and no right widens this. */
export const participantsOnly = async (work: Work): Promise<Condition> =>
  (await mayChat(work)) ? takenPartIn(work.caller.profileId, await talkingGroupIdsOf(work)) : { any: [] };

/** All enterprises where the caller acts: an administrator's answer may come from a child. */
export const withinReach = ({ caller }: Work): Condition =>
  isPlatform(caller) ? { all: [] } : { path: 'enterprise.enterprise_id', is: [...caller.enterprises] };

/** Names the enterprise too, with which every index starts. */
export const inRoom = ({ enterprise, message_room }: Pick<Room, 'enterprise' | 'message_room'>): Condition => ({
  all: [
    { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id },
    { path: 'message_room', is: message_room },
  ],
});

export const participantIds = async (
  work: Work,
  { group_id, user1_id, user2_id }: Pick<Room, 'group_id' | 'user1_id' | 'user2_id'>,
) => (group_id === undefined ? [user1_id!, user2_id!] : [...(await talkersIn(work, group_id))]);

export const mayWriteToGroup = (one: Group, profileId: number) => !one.messages_broadcasting || manages(one, profileId);

const emptyRoom = (name: unknown) =>
  ({ message_room: name as string, blocked_user_profile_id: '', message_count: 0 }) as const;

/** A group's conversation, and who of these people takes part in it. */
export async function groupRoomOf(work: Work, groupId: number, profileIds: readonly number[]) {
  const found = await work.records.settled.get(group, groupId);
  if (!found || !isActiveGroup(found)) return undefined;
  const members = await talkersIn(work, groupId, profileIds);
  const room: Room = { ...emptyRoom(groupRoom(groupId)), enterprise: found.enterprise, group_id: found._id };
  return { members, room: (await work.records.first(conversation, inRoom(room))) ?? room };
}

/** The caller's conversation of that name. Both their own enterprise and the conversation's must let them chat. */
export async function enterRoom(work: Work, name: unknown): Promise<Room> {
  if (!(await mayChat(work))) throw notAllowed();
  const room = await roomNamed(work, name);
  if (!(await mayChat(work, room.enterprise.enterprise_id))) throw notAllowed();
  return room;
}

/** Any conversation but the caller's own is answered as if it did not exist. */
async function roomNamed(work: Work, name: unknown): Promise<Room> {
  const { caller, records } = work;
  const target = targetOf(name, caller.profileId);
  if (!target) throw notFound();
  if (target.groupId !== undefined) {
    const found = await groupRoomOf(work, target.groupId, [caller.profileId]);
    if (!found?.members.has(caller.profileId)) throw notFound();
    return found.room;
  }
  const empty = emptyRoom(name);
  const stored = await records.first(conversation, {
    all: [withinReach(work), { path: 'message_room', is: empty.message_room }],
  });
  if (stored) return stored;
  const friend = (await standingsWith(work, [target.friendId])).get(target.friendId);
  if (!friend?.place) throw notFound();
  return { ...empty, enterprise: friend.place, user1_id: caller.profileId, user2_id: target.friendId };
}

/** Serialises the writes to one conversation, so that it is made once and its messages are numbered in order. */
export const lockRoom = (work: Work, name: unknown) =>
  work.tx.query('select pg_advisory_xact_lock(hashtext($1))', [`chat ${String(name)}`]);

export async function holdRoom(work: Work, name: unknown): Promise<StoredConversation> {
  await lockRoom(work, name);
  const room = await enterRoom(work, name);
  return room._id === undefined ? work.records.insert(conversation, room) : (room as StoredConversation);
}

export async function checkMayWrite(work: Work, room: Room): Promise<void> {
  const me = work.caller.profileId;
  if (room.group_id === undefined) {
    const friendId = otherIn(work.caller, room);
    const friend = (await standingsWith(work, [friendId])).get(friendId);
    if (friend?.blocked) throw ruleBroken(BLOCKED, 'The conversation is blocked');
    if (!friend?.place) throw ruleBroken(OUT_OF_REACH, 'The other person is out of reach');
  } else if (!mayWriteToGroup((await work.records.settled.get(group, room.group_id))!, me))
    throw ruleBroken(MANAGERS_ONLY, 'Only the managers of the group write here');
}
