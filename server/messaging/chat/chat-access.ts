import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { groupRoom, personalRoom, targetOf } from '../../../domain/messaging/chat/chat-rooms.ts';
import { conversation, type StoredConversation } from '../../../domain/messaging/chat/conversation.ts';
import { group, isActiveGroup, manages, type Group } from '../../../domain/social/groups/group.ts';
import { notAllowed, notFound, ruleBroken } from '../../engine/http/refusal.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { isGuest, isPlatform, mayActIn } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { activeMemberIds, activeMembersAmong, groupIdsOf } from '../../social/index.ts';
import { reachablePeople } from '../reachable-people.ts';

export const BLOCKED = 2110;
export const MANAGERS_ONLY = 2111;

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
  (await mayChat(work)) ? takenPartIn(work.caller.profileId, await groupIdsOf(work)) : { any: [] };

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
) => (group_id === undefined ? [user1_id!, user2_id!] : activeMemberIds(work, [group_id]));

export const mayWriteToGroup = (one: Group, profileId: number) => !one.messages_broadcasting || manages(one, profileId);

const emptyRoom = (name: unknown) =>
  ({ message_room: name as string, blocked_user_profile_id: '', message_count: 0 }) as const;

/** A group's conversation, and who of these people takes part in it. */
export async function groupRoomOf(work: Work, groupId: number, profileIds: readonly number[]) {
  const found = await work.records.settled.get(group, groupId);
  if (!found || !isActiveGroup(found)) return undefined;
  const members = await activeMembersAmong(work, found, profileIds);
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
  const [friend] = await reachablePeople(work, [target.friendId]);
  if (!friend || !mayActIn(caller, friend.enterprise.enterprise_id)) throw notFound();
  // It is in the other person's enterprise, where both may act.
  return { ...empty, enterprise: friend.enterprise, user1_id: caller.profileId, user2_id: friend._id };
}

/** Whether that person has blocked the caller. */
export async function isBlockedBy(work: Work, profileId: number): Promise<boolean> {
  const me = work.caller.profileId;
  const room = await work.records.first(conversation, {
    all: [withinReach(work), { path: 'message_room', is: personalRoom(me, profileId) }],
  });
  return !!room?.blocked_user_profile_id && room.blocked_user_profile_id.user_profile_id === me;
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
  if (room.blocked_user_profile_id) throw ruleBroken(BLOCKED, 'The conversation is blocked');
  if (room.group_id === undefined) {
    if (!(await work.records.get(userProfile, room.user1_id === me ? room.user2_id! : room.user1_id!)))
      throw notFound();
  } else if (!mayWriteToGroup((await work.records.settled.get(group, room.group_id))!, me))
    throw ruleBroken(MANAGERS_ONLY, 'Only the managers of the group write here');
}
