import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { text, json, type ValuesOf } from '../../../domain/records/fields.ts';
import { chatMessage } from '../../../domain/messaging/chat/chat-message.ts';
import { groupRoom, personalRoom } from '../../../domain/messaging/chat/chat-rooms.ts';
import {
  conversation,
  friendOf,
  type ChatGroup,
  type Conversation,
  type ConversationPage,
  type InboxReply,
  type Participant,
  type StoredConversation,
} from '../../../domain/messaging/chat/conversation.ts';
import { readPosition } from '../../../domain/messaging/chat/read-position.ts';
import { searchedText } from '../../../domain/records/searched-text.ts';
import { group, type Group } from '../../../domain/social/groups/group.ts';
import type { NamedPerson } from '../../../domain/records/references.ts';
import { hasArchive, outsideArchives } from '../../admin/config/data-archives.ts';
import { badRequest, notAllowed, notFound } from '../../engine/http/refusal.ts';
import { collection, type ActionRequest, action } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { readListRequest } from '../../engine/records/list-request.ts';
import { dropFiles } from '../../engine/records/uploads.ts';
import { accountIdOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { isListed, talkingGroupIdsOf } from '../../social/index.ts';
import { blockedIn, conversationsWith, otherIn, standingsWith, type Standing } from '../reachable-people.ts';
import { announce } from './announcements.ts';
import {
  enterRoom,
  holdRoom,
  inRoom,
  mayChat,
  mayWriteToGroup,
  participantIds,
  participantsOnly,
  takenPartIn,
  withinReach,
  type Room,
} from './chat-access.ts';
import { participantsById } from './participants.ts';
import { START, unreadIn } from './read-positions.ts';
import { noteRead, READ } from './receipts.ts';

type Request = ActionRequest<StoredConversation>;

/** Of one person, the most recent first. */
const MOST_CONVERSATIONS = 1000;
const MOST_MEMBERS_OFFERED = 50;

const chatGroup = (one: Group, me: number): ChatGroup => ({
  group_id: one._id,
  group_name: one.group_name,
  imageDisplay: one.group_image_name ? `${one.group_image_path}/${one.group_image_name}` : undefined,
  isAllowedToSendMessage: mayWriteToGroup(one, me),
  ActiveMembersCount: one.count_active_members ?? 0,
  groupUsers: { adminFirstName: one.organizer.f_name, adminLastName: one.organizer.l_name },
});

/** By the profile with which the blocked one of the two takes part in the conversation. */
function blockedPerson(
  { caller }: Work,
  room: Room,
  blocked: Standing['blocked'],
  people: ReadonlyMap<number, Participant>,
): NamedPerson | '' {
  if (!blocked) return '';
  const other = otherIn(caller, room);
  const id = blocked === 'person' ? other : room.user1_id! + room.user2_id! - other;
  const { f_name = '', l_name = '' } = people.get(id) ?? {};
  return { user_profile_id: id, f_name, l_name };
}

const gone = (id: number): Participant => ({ _id: id, user_profile_id: id, user_id: 0, f_name: '', l_name: '' });

async function positionsIn(work: Work, rooms: readonly Room[], profileIds: readonly number[]) {
  const positions = await work.records.find(readPosition, {
    all: [
      { path: 'enterprise.enterprise_id', is: [...new Set(rooms.map((room) => room.enterprise.enterprise_id))] },
      { path: 'message_room', is: rooms.map((room) => room.message_room) },
      { path: 'user_profile_id', is: profileIds },
    ],
  });
  const byPlace = new Map(positions.map((one) => [`${one.message_room} ${one.user_profile_id}`, one]));
  return (room: Room, profileId?: number) => byPlace.get(`${room.message_room} ${profileId}`) ?? START;
}

async function asSeenByCaller(work: Work, rooms: readonly Room[]): Promise<Conversation[]> {
  const me = work.caller.profileId;
  const ids = [me, ...rooms.flatMap((room) => (room.group_id === undefined ? [room.user1_id!, room.user2_id!] : []))];
  const groupIds = rooms.flatMap((room) => room.group_id ?? []);
  const people = await participantsById(work, ids.slice(1));
  const groups = groupIds.length ? await work.records.find(group, { path: '_id', is: groupIds }) : [];
  const positionOf = await positionsIn(work, rooms, ids);
  const standings = await standingsWith(work, [...people.keys()]);
  return rooms.map((room) => {
    const { user1_id, user2_id, group_id, created_by, updated_by, ...shown } = room;
    const friendId = otherIn(work.caller, room);
    const [mine, friends] = [positionOf(room, me), positionOf(room, friendId)];
    const standing = standings.get(friendId);
    const found = groups.find(({ _id }) => _id === group_id);
    return {
      ...shown,
      ...(found
        ? { flag: 3, group: chatGroup(found, me) }
        : {
            flag: user1_id === me ? 1 : 2,
            user_profile_id1: people.get(user1_id!) ?? gone(user1_id!),
            user_profile_id2: people.get(user2_id!) ?? gone(user2_id!),
            blocked_user_profile_id: blockedPerson(work, room, standing?.blocked, people),
            is_out_of_reach: !standing?.place,
          }),
      conversation_summary: unreadIn(room, mine),
      last_read_message_id: mine.last_read_message_id,
      friend_last_read_message_id: friends.last_read_message_id,
      friend_last_delivered_message_id: friends.last_delivered_message_id,
    };
  });
}

/** Conversations with a message that is not archived. */
const written = async (work: Work, mine: Condition): Promise<Condition> => ({
  all: [
    withinReach(work),
    mine,
    { path: 'updatedTime', from: '0' },
    ...(await outsideArchives(work, 'conversation_messages', ({ last_archived_date }) => [
      { path: 'updatedTime', to: last_archived_date },
    ])),
  ],
});

const nameOf = (person?: Participant) => [person?.f_name, person?.l_name, person?.nick_name].join(' ');
const hasWords = (text: string, search: string) =>
  searchedText(search)
    .split(/[\s,]+/)
    .every((word) => searchedText(text).includes(word));

async function listMine({ work, query }: Request): Promise<ConversationPage> {
  const { page, limit = 20, search } = readListRequest(query);
  const mine = await written(work, await participantsOnly(work));
  const skip = (page - 1) * limit;
  const read = async (part: { skip?: number; limit: number }) =>
    asSeenByCaller(work, await work.records.find(conversation, mine, { sort: 'updatedTime$-1', ...part }));
  const reply = async (rows: Conversation[], totalCount: number) => ({
    rows,
    totalCount,
    pages: Math.ceil(totalCount / limit),
    isArchived:
      skip + limit >= totalCount &&
      (await hasArchive(work, 'conversation_messages', work.caller.enterprise.enterprise_id)),
  });
  if (!search) return reply(await read({ skip, limit }), (await work.records.count(conversation, mine)).total);
  // Names are not stored with a conversation, since they change.
  const found = (await read({ limit: MOST_CONVERSATIONS })).filter((one) =>
    hasWords(`${one.group?.group_name ?? nameOf(friendOf(one))} ${one.last_message}`, search),
  );
  return reply(found.slice(skip, skip + limit), found.length);
}

async function inbox({ work }: Request): Promise<InboxReply> {
  if (!(await mayChat(work))) return { rooms: [], groupIds: [] };
  const me = work.caller.profileId;
  const groupIds = await talkingGroupIdsOf(work);
  const rooms = await work.records.find(conversation, await written(work, takenPartIn(me, groupIds)), {
    sort: 'updatedTime$-1',
    limit: MOST_CONVERSATIONS,
  });
  const positionOf = await positionsIn(work, rooms, [me]);
  return {
    groupIds,
    rooms: rooms.map((room) => ({
      message_room: room.message_room,
      last_message_id: room.last_message_id!,
      unread_count: unreadIn(room, positionOf(room, me)).unread_count,
      is_delivered: positionOf(room, me).last_delivered_message_id >= room.last_message_id!,
    })),
  };
}

const BLOCKED = { message_room: text(), blocked_user_profile_id: json() };

/**
 * A block holds between two people, whichever profiles they use: all their conversations show it. Only who blocked can unblock,
 * and the blocked one can't turn it round.
 */
async function setBlocked({
  work,
  values,
}: ActionRequest<StoredConversation, ValuesOf<typeof BLOCKED>>): Promise<Conversation> {
  const room = await holdRoom(work, values.message_room);
  if (room.group_id !== undefined) throw badRequest('A group is not blocked');
  const friend = await work.records.get(userProfile, otherIn(work.caller, room));
  if (!friend) throw notFound();
  const account = accountIdOf(friend);
  if (account === work.caller.userId) throw badRequest('Nobody blocks themselves');
  const roomsWithThem = async () => (await conversationsWith(work, [account])).get(account)!;
  const before = await roomsWithThem();
  if (blockedIn(work, before) === 'caller') throw notAllowed();
  const people = await participantsById(
    work,
    before.flatMap((one) => [one.user1_id!, one.user2_id!]),
  );
  const isBlock = !!values.blocked_user_profile_id;
  for (const one of isBlock ? [room] : before.filter((one) => blockedIn(work, [one]) === 'person'))
    await work.records.update(conversation, one._id, {
      blocked_user_profile_id: blockedPerson(work, one, isBlock ? 'person' : undefined, people),
    });
  const blocked = blockedIn(work, await roomsWithThem());
  for (const one of before) {
    const { _id, message_room } = one;
    const blocked_user_profile_id = blockedPerson(work, one, blocked, people);
    await announce(work, one, { blockedUser: true, _id, message_room, blocked_user_profile_id });
  }
  return (await asSeenByCaller(work, [room]))[0]!;
}

export default collection(conversation, {
  access: { read: 'external', write: 'nobody' },
  visible: ({ work }) => participantsOnly(work),
  reads: {
    mine: { openTo: 'external', run: listMine },
    unread: { openTo: 'external', run: inbox },
    with: {
      openTo: 'external',
      async run({ work, query }) {
        const id = query['with'] ?? '';
        const name = query['kind'] === 'GROUP' ? groupRoom(id) : personalRoom(work.caller.profileId, id);
        return (await asSeenByCaller(work, [await enterRoom(work, name)]))[0];
      },
    },
    members: {
      openTo: 'external',
      async run({ work, query }): Promise<Participant[]> {
        const is = await participantIds(work, await enterRoom(work, query['message_room']));
        const people = await participantsById(
          work,
          await work.records.ids(userProfile, { all: [{ path: '_id', is }, isListed] }),
        );
        const found = [...people.values()].filter((person) => hasWords(nameOf(person), query['search'] ?? ''));
        return found.slice(0, MOST_MEMBERS_OFFERED);
      },
    },
  },
  actions: {
    read: action({
      openTo: 'external',
      ownTransactions: true,
      takes: READ,
      run: noteRead,
    }),
    block: action({ openTo: 'external', takes: BLOCKED, run: setBlocked }),
  },
  async otherRemoved({ record, core, work }) {
    if (core.path !== group.path) return;
    const room = inRoom({ enterprise: (record as Group).enterprise, message_room: groupRoom(record._id) });
    for (const kind of [chatMessage, readPosition, conversation])
      for (const one of await work.records.removeAll<object>(kind, room)) dropFiles(kind, one, work);
  },
});
