import { text, list, number, type ValuesOf } from '../../../domain/records/fields.ts';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import type { UserProfile } from '../../../domain/admin/users/user-profile.ts';
import {
  callRecord,
  type CallGroup,
  type CallParticipant,
  type CallPerson,
  type CallRecord,
  type ParticipantStatus,
} from '../../../domain/messaging/call-record.ts';
import { callDuration, idOf, isActiveParticipant } from '../../../domain/messaging/call-rules.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { fullName } from '../../../domain/records/person.ts';
import { group } from '../../../domain/social/groups/group.ts';
import { badRequest, duplicate, notAllowed, notFound } from '../../engine/http/refusal.ts';
import { collection, type ActionRequest, action } from '../../engine/records/collection.ts';
import type { Stored } from '../../engine/records/records.ts';
import { accountIdOf, personOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { talkersIn, talkingGroupIdsOf } from '../../social/index.ts';
import { participantsById } from '../chat/participants.ts';
import { reachablePeople } from '../reachable-people.ts';
import { admit, callSettings, checkEntry, roomIn } from './admission.ts';
import {
  announceGroupCall,
  callPerson,
  holdCall,
  isIn,
  isMissed,
  latestCall,
  missCall,
  MOST_PARTICIPANTS,
  noteStatuses,
  ONE_RING_MS,
  openCall,
  recount,
  stillCalled,
  takesPart,
} from './call-log.ts';
import { peopleIn } from './call-rooms.ts';

const OWN_STATUSES: readonly ParticipantStatus[] = ['JOINED', 'LEFT', 'REJECTED', 'NOT_AVAILABLE'];

type Request = ActionRequest<CallRecord>;
const NEW_CALL = {
  roomnumber: text(),
  status: text(),
  intiated_user: text(),
  Name: text(),
  Id: list(),
  'group.group_id': number(),
};
type NewCall = ValuesOf<typeof NEW_CALL>;
const OWN_STATUS = { room: text(), status: text(), conference_left: text() };

export async function withPictures(work: Work, people: readonly Stored<UserProfile>[]): Promise<CallPerson[]> {
  const accounts = await work.records.find(userAccount, { path: '_id', is: people.map(accountIdOf) });
  const byId = new Map(accounts.map((account) => [account._id, account]));
  return people.map((person) => personOf(person, byId.get(accountIdOf(person))));
}

async function groupIn(work: Work, values: NewCall): Promise<CallGroup | undefined> {
  if (values.Name !== 'Group') return undefined;
  const id = values.group?.group_id ?? 0;
  const found = (await talkingGroupIdsOf(work)).includes(id) && (await work.records.get(group, id));
  if (!found) throw notAllowed();
  return { group_id: found._id, group_name: found.group_name };
}

/** The call by which somebody is ringing the caller right now: two who call each other at once meet in it. */
async function callFrom(work: Work, otherId: number): Promise<CallRecord | undefined> {
  const { profileId } = work.caller;
  const pair = [profileId, otherId].toSorted((a, b) => a - b).join();
  await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', [`call between ${pair}`]);
  const from = new Date(work.now.getTime() - ONE_RING_MS).toISOString();
  const calls = await work.records.find(callRecord, { all: [takesPart(profileId), { path: 'createdAt', from }] });
  return calls.find(
    ({ status, group, participants }) =>
      status === 'ACTIVE' &&
      !group &&
      participants.length === 2 &&
      participants.some((one) => idOf(one) === otherId && one.participant_status === 'JOINED') &&
      participants.some((one) => idOf(one) === profileId && one.participant_status === 'ADDED'),
  );
}

async function startCall(work: Work, room: string, values: NewCall): Promise<CallRecord> {
  const { enterprise, profileId } = work.caller;
  const ids = [...new Set(values.Id?.map(Number))].filter(Number.isSafeInteger);
  if (!ids.length || ids.length >= MOST_PARTICIPANTS) throw badRequest('Whom to call?');
  await callSettings(work, enterprise.enterprise_id);
  const isOccupied = peopleIn(work.server, room).some((one) => one.user_profile_id._id !== profileId);
  if ((await holdCall(work, room)) || isOccupied) throw duplicate();
  const inGroup = await groupIn(work, values);
  const talkers = inGroup && (await talkersIn(work, inGroup.group_id, ids));
  const called = await reachablePeople(work, talkers ? [...talkers] : ids, inGroup?.group_id);
  const callees = await withPictures(work, called);
  if (!callees.length) throw notAllowed();
  const theirs = callees.length === 1 && !inGroup && (await callFrom(work, callees[0]!._id));
  if (theirs) return theirs;
  const call = await openCall(
    work,
    { room, enterprise, group: inGroup, participants: [] },
    callees.map((person) => [person, 'ADDED', inGroup ? undefined : { rung_by: profileId }]),
  );
  await announceGroupCall(work, call, call.participants.map(idOf));
  return call;
}

async function noteMissed(work: Work, room: string, callerName: unknown): Promise<CallRecord> {
  const call = await holdCall(work, room);
  const name = typeof callerName === 'string' ? callerName.slice(0, 200) : '';
  return missCall(work, room, work.caller.person, call && isIn(call, work.caller.profileId) ? call : undefined, name);
}

/** Notes how the caller took a call, joined it or left it. Nobody reports for anybody else. */
async function noteStatus({
  work,
  values,
}: ActionRequest<CallRecord, ValuesOf<typeof OWN_STATUS>>): Promise<CallRecord | undefined> {
  const status = OWN_STATUSES.find((known) => known === values.status);
  if (!status) throw badRequest('Not a status');
  const call = await holdCall(work, roomIn(values.room));
  // A room that nobody has rung has no record to keep.
  if (!call) return undefined;
  if (!isIn(call, work.caller.profileId)) throw notFound();
  const noted = await noteStatuses(work, call, [[work.caller.person, status]]);
  return values.conference_left === 'LEFT' && noted.status !== 'ACTIVE'
    ? work.records.update(callRecord, call._id, { conference_left: 'LEFT' })
    : noted;
}

/** Takes each participant's status and nothing else: nobody is added, dropped or renamed. */
async function saveParticipants({
  work,
  record,
  values,
}: ActionRequest<CallRecord, { participants?: unknown[] }>): Promise<CallRecord> {
  if (!record || !values.participants) throw badRequest('Which participants?');
  const sent = new Map(values.participants.map((one) => [valueAt(one, 'user_profile_id._id'), valueAt(one, 'status')]));
  await holdCall(work, record.room);
  const { participants } = (await work.records.get(callRecord, record._id))!;
  return work.records.update(callRecord, record._id, {
    participants: participants.map((one) => ({
      ...one,
      participantName: one.user_profile_id.f_name,
      status: isActiveParticipant({ status: String(sent.get(idOf(one)) ?? one.status) }) ? 'ACTIVE' : 'INACTIVE',
    })),
  });
}

function partnersOf({ group, participants, initiated_user }: CallRecord, me: number): string {
  const others = participants.filter((one) => idOf(one) !== me).map((one) => fullName(one.user_profile_id));
  return group?.group_name ?? (others.join(', ') || initiated_user);
}

const unseen = ({ caller }: Work) => ({ path: 'unseen_by', is: caller.profileId });

async function markSeen({ work }: Request): Promise<void> {
  const entries = await work.records.find(callRecord, unseen(work));
  for (const { _id } of entries) await work.records.update(callRecord, _id, { unseen_by: undefined });
  if (entries.length) recount(work, work.caller.profileId);
}

/** Calls join people across enterprises: those who take part see them wherever they work, and nobody else does. */
export default collection(callRecord, {
  scope: 'platform',
  access: { read: 'external', write: 'nobody' },
  sort: 'createdAt$-1',
  visible({
    work: {
      caller: { profileId },
    },
    query: listQuery,
  }) {
    const notTwice = listQuery ? [{ not: { path: 'missed_ids', is: profileId } }] : [];
    return {
      any: [{ path: 'missed_by', is: profileId }, { all: [takesPart(profileId), { not: isMissed }, ...notTwice] }],
    };
  },
  filters: { missed_calls: ({ work: { caller } }) => ({ path: 'missed_by', is: caller.profileId }) },
  async present({ records: calls, work }) {
    const { now, caller } = work;
    const people = await participantsById(
      work,
      calls.flatMap(({ participants }) => participants.map(idOf)),
    );
    const reachable = new Set<CallParticipant>();
    for (const [groupId, some] of Map.groupBy(calls, ({ group }) => group?.group_id)) {
      const called = await stillCalled(
        work,
        groupId,
        some.flatMap(({ participants }) => participants),
      );
      const found = await reachablePeople(work, [...new Set(called.map(idOf))], groupId);
      for (const one of called) if (found.some(({ _id }) => _id === idOf(one))) reachable.add(one);
    }
    for (const call of calls) {
      call.participants = call.participants.map((one) => ({
        ...one,
        is_reachable: reachable.has(one),
        user_profile_id: callPerson(people.get(idOf(one)) ?? one.user_profile_id),
      }));
      Object.assign(call, {
        partners: partnersOf(call, caller.profileId),
        callroom: call.room,
        participantsdata: call.participants,
        status_lookup_name: call.status,
        page_name: 'Callrecords',
        duration: callDuration(call.createdAt, call.ended_at, now),
      });
    }
  },
  actions: {
    start: action({
      openTo: 'external',
      takes: NEW_CALL,
      run: ({ work, values }) => {
        const room = roomIn(values.roomnumber);
        return values.status === 'NOT_AVAILABLE'
          ? noteMissed(work, room, values.intiated_user)
          : startCall(work, room, values);
      },
    }),
    status: action({ openTo: 'external', takes: OWN_STATUS, run: noteStatus }),
    admit: action({
      openTo: 'external',
      takes: { room: text() },
      run: ({ work, values }) => admit(work, roomIn(values.room)),
    }),
    participants: action({ openTo: 'external', takes: { participants: list() }, run: saveParticipants }),
    seen: { openTo: 'external', run: markSeen },
  },
  reads: {
    missedcount: {
      openTo: 'guests',
      run: async ({ work }) => ({ missed_calls_count: (await work.records.count(callRecord, unseen(work))).total }),
    },
    activepeople: {
      openTo: 'external',
      async run({ work, query }) {
        const room = roomIn(query['roomnumber']);
        await checkEntry(work, room, await latestCall(work, room));
        return { rows: peopleIn(work.server, room) };
      },
    },
  },
});
