import { userProfile, type UserProfile } from '../../domain/admin/users/user-profile.ts';
import { callRecord } from '../../domain/messaging/call-record.ts';
import { idOf } from '../../domain/messaging/call-rules.ts';
import { chatMessage } from '../../domain/messaging/chat/chat-message.ts';
import { conversation, type StoredConversation } from '../../domain/messaging/chat/conversation.ts';
import type { EnterpriseRef } from '../../domain/records/references.ts';
import type { Stored } from '../engine/records/records.ts';
import { GUEST_ROLE, inCircle, mayActIn, type Caller } from '../engine/session/caller.ts';
import { accountIdOf, isActive } from '../engine/session/sessions.ts';
import type { Work } from '../engine/work.ts';
import { talkersIn } from '../social/index.ts';

type Person = Stored<UserProfile>;

export interface Standing {
  readonly person: Person;
  /** The enterprise in which the caller may turn to the person, unless one of them has blocked the other. */
  readonly place?: EnterpriseRef;
  readonly blocked?: 'caller' | 'person';
}

/** The other one of a conversation between two people, who may both be the caller by different profiles. */
export const otherIn = (
  { profileId, ownProfileIds }: Caller,
  { user1_id, user2_id }: Pick<StoredConversation, 'user1_id' | 'user2_id'>,
) => (user2_id !== profileId && ownProfileIds.includes(user1_id!) ? user2_id! : user1_id!);

/** The conversations that the caller has had with others, by these others' accounts, whichever profiles either has used. */
export async function conversationsWith({ caller, records }: Work, accountIds: readonly number[]) {
  const profiles = await records.settled.find(userProfile, { path: 'user_id', is: [caller.userId, ...accountIds] });
  const accounts = new Map(profiles.map((one) => [one._id, accountIdOf(one)]));
  const [mine, theirs] = [true, false].map((isMine) =>
    profiles.map(({ _id }) => _id).filter((id) => caller.ownProfileIds.includes(id) === isMine),
  );
  const between = (one: string, other: string) => ({
    all: [
      { path: one, is: mine! },
      { path: other, is: theirs! },
    ],
  });
  const rooms = await records.find(conversation, {
    all: [
      { path: 'enterprise.enterprise_id', is: [...new Set(profiles.map((one) => one.enterprise.enterprise_id))] },
      { any: [between('user1_id', 'user2_id'), between('user2_id', 'user1_id')] },
    ],
  });
  return Map.groupBy(rooms, (room) => accounts.get(otherIn(caller, room)));
}

/** Who of two people is blocked: the first block stands until it is lifted. */
export function blockedIn({ caller }: Work, rooms: readonly StoredConversation[] = []): Standing['blocked'] {
  const block = rooms.map((room) => room.blocked_user_profile_id).find(Boolean);
  if (!block) return undefined;
  return caller.ownProfileIds.includes(block.user_profile_id) ? 'caller' : 'person';
}

/** Where each of these people has written to the caller, or rung them other than in a group's call. */
async function placesOfTurning(
  { caller, records }: Work,
  people: readonly Person[],
  conversations: readonly StoredConversation[],
) {
  const me = caller.profileId;
  const ids = people.map(({ _id }) => _id);
  const rooms = conversations.filter(
    ({ enterprise, user1_id, user2_id }) =>
      [user1_id, user2_id].includes(me) && caller.enterprises.has(enterprise.enterprise_id),
  );
  const [writers, calls, own] = await Promise.all([
    records.idsAt(
      chatMessage,
      {
        all: [
          { path: 'enterprise.enterprise_id', is: [...caller.enterprises] },
          { path: 'message_room', is: rooms.map(({ message_room }) => message_room) },
          { path: 'created_by._id', is: ids },
        ],
      },
      'created_by._id',
    ),
    records.find(callRecord, { all: [me, ids].map((is) => ({ path: 'participants.user_profile_id._id', is })) }),
    records.settled.get(userProfile, me),
  ]);
  const ringers = calls.flatMap((call) => call.participants.map((one) => idOf(one) === me && one.rung_by));
  return (id: number): EnterpriseRef[] => [
    ...rooms.filter((room) => writers.includes(id) && otherIn(caller, room) === id).map((room) => room.enterprise),
    ...(ringers.includes(id) && own ? [own.enterprise] : []),
  ];
}

/**
 * Members begin with the people of their enterprise, but the platform's own people are nobody's fellow members. Whoever has
 * several profiles may write from each to the others.
 */
function isFellow({ caller }: Work, person: Person): boolean {
  const { enterprise_id } = person.enterprise;
  const isFellowMember = mayActIn(caller, enterprise_id) && inCircle(caller, 'members', enterprise_id);
  return isFellowMember || accountIdOf(person) === caller.userId;
}

/** Anybody can become a fan, so whoever is no fellow member only answers, where both still are. */
async function placeToAnswer(work: Work, { _id, enterprise }: Person, places: readonly EnterpriseRef[]) {
  const shared = places.find((place) => place.enterprise_id === enterprise.enterprise_id);
  if (shared || !places.length) return shared;
  const them = await work.server.sessions.actingAs(work.tx, _id, enterprise.enterprise_id, work.now);
  return places.find((place) => them && mayActIn(them, place.enterprise_id));
}

/** How the caller stands with each of these people who is active, by their profiles. */
export async function standingsWith(work: Work, profileIds: readonly number[]): Promise<ReadonlyMap<number, Standing>> {
  const found = profileIds.length ? await work.records.settled.find(userProfile, { path: '_id', is: profileIds }) : [];
  const people = found.filter(
    (one) => one._id !== work.caller.profileId && one.user_role.lookup_name !== GUEST_ROLE && isActive(one),
  );
  if (!people.length) return new Map();
  const rooms = await conversationsWith(work, people.map(accountIdOf));
  const others = people.filter((one) => !isFellow(work, one));
  const placesOf = others.length ? await placesOfTurning(work, others, [...rooms.values()].flat()) : () => [];
  const standings = people.map(async (person): Promise<[number, Standing]> => {
    const blocked = blockedIn(work, rooms.get(accountIdOf(person)));
    const place = isFellow(work, person) ? person.enterprise : await placeToAnswer(work, person, placesOf(person._id));
    return [person._id, { person, blocked, place }];
  });
  return new Map(await Promise.all(standings));
}

/**
 * Those of the named people to whom the caller may turn at this moment, by writing, calling or signalling. In a group's call
 * these are also the others of the group.
 */
export async function reachablePeople(work: Work, profileIds: readonly number[], groupId?: number): Promise<Person[]> {
  const me = work.caller.profileId;
  const standings = [...(await standingsWith(work, profileIds)).values()].filter(({ blocked }) => !blocked);
  const talkers = groupId === undefined ? undefined : await talkersIn(work, groupId, [me, ...profileIds]);
  return standings
    .filter(({ place, person }) => place || (talkers?.has(me) && talkers.has(person._id)))
    .map(({ person }) => person);
}
