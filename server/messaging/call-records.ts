/*
 * Keeps the records of calls: who started one in which room, how each participant took it, and who
 * missed it. Two kinds of record share the collection. A call itself has no missed_by, while a
 * missed-call entry carries the profile id of the one person it is for. Clients can't write
 * records directly; they go through the start and status actions, and start also takes the reports
 * of missed calls.
 */
import { callRecord, type CallParticipant, type CallRecord, type ParticipantStatus } from '../../domain/messaging/call-record.ts';
import { badRequest, duplicate, notAllowed, notFound } from '../engine/http/refusal.ts';
import { collection, type ActionRequest } from '../engine/records/collection.ts';
import type { Condition } from '../engine/records/conditions.ts';
import type { Stored } from '../engine/records/records.ts';
import type { Work } from '../engine/work.ts';
import { reachablePeople } from './reachable-people.ts';

/**
 * Counted after duplicates and unusable ids are dropped.
 */
const MOST_CALLEES = 100;
/** A person's devices ring together and give up together: what they report within this time is one missed call. */
const ONE_RING_MS = 30_000;
/**
 * What people may report about themselves. ADDED is absent, since only startCall gives it.
 */
const OWN_STATUSES: readonly ParticipantStatus[] = ['JOINED', 'LEFT', 'REJECTED', 'NOT_AVAILABLE'];

type Request = ActionRequest<CallRecord>;

/**
 * Matches the entries made by missCall, the only place that sets missed_by. Negated, it leaves the
 * calls themselves.
 */
const isMissed: Condition = { path: 'missed_by', from: '0' };
const takesPart = (profileId: number): Condition => ({ path: 'participants.user_profile_id._id', is: profileId });

/**
 * Copies just the id and the names, so nothing else about a person gets into a record that other
 * participants can read.
 */
const participant = (person: { _id: number; f_name: string; l_name: string }, status: ParticipantStatus): CallParticipant => ({
  user_profile_id: { _id: person._id, f_name: person.f_name, l_name: person.l_name },
  status,
});

function roomIn(value: unknown): string {
  if (typeof value !== 'string' || !value || value.length > 200) throw badRequest('Which room?');
  return value;
}

/** The latest call in a room, when the caller takes part in it. */
export const ownCall = (work: Work, room: string): Promise<Stored<CallRecord> | undefined> =>
  work.records.first(callRecord, { all: [{ path: 'room', is: room }, takesPart(work.caller.profileId), { not: isMissed }] }, '_id$-1');

async function startCall(work: Work, room: string, body: Request['body']): Promise<CallRecord> {
  // Ids may arrive as numbers or strings: [7, '7', 'x'] becomes 7, 7, NaN and ends as [7].
  const ids = Array.isArray(body['Id']) ? [...new Set(body['Id'].map(Number))].filter(Number.isSafeInteger) : [];
  if (!ids.length || ids.length > MOST_CALLEES) throw badRequest('Whom to call?');
  // A room holds one call for good: its status isn't looked at, so a finished call blocks the room
  // too. Missed-call entries don't.
  if (await work.records.first(callRecord, { all: [{ path: 'room', is: room }, { not: isMissed }] })) throw duplicate();
  const callees = await reachablePeople(work, ids);
  // People out of reach are dropped silently; the call is refused only if nobody is left.
  if (!callees.length) throw notAllowed();
  const { caller } = work;
  // The initiator must stay first among the participants: missCall reads position 0, and
  // noteStatus skips it.
  return work.records.insert(callRecord, {
    enterprise: caller.enterprise,
    room,
    initiated_user: `${caller.person.l_name} ${caller.person.f_name}`,
    participants: [participant(caller.person, 'JOINED'), ...callees.map((person) => participant(person, 'ADDED'))],
    ...(body['Name'] === 'Group' && body['group'] instanceof Object && { group: body['group'] }),
    status: 'ACTIVE',
  });
}

/**
 * Gives the caller an entry of their own for a missed call, or returns the one that another of
 * their devices has just made.
 */
async function missCall(work: Work, room: string, callerName: unknown): Promise<CallRecord> {
  const { caller, now } = work;
  // Two devices that report at the same moment wait for each other here.
  await work.tx.query('select pg_advisory_xact_lock($1)', [caller.profileId]);
  // Read only once the lock is held, so that the second device finds the entry of the first.
  const since = new Date(now.getTime() - ONE_RING_MS).toISOString();
  const same: Condition = { all: [{ path: 'missed_by', is: caller.profileId }, { path: 'room', is: room }] };
  const known = await work.records.first(callRecord, same, '_id$-1');
  // After an entry at 12:00:00, a report at 12:00:20 returns that entry and one at 12:00:31 adds a
  // new one. ISO times in UTC compare correctly as strings.
  if (known && known.createdAt > since) return known;
  // Undefined when the caller takes no part in a call in this room. Only then does the name sent
  // by the client count, cut to 200 characters.
  const call = await ownCall(work, room);
  const initiator = call?.participants[0];
  return work.records.insert(callRecord, {
    enterprise: caller.enterprise,
    room,
    initiated_user: call?.initiated_user ?? (typeof callerName === 'string' ? callerName.slice(0, 200) : ''),
    participants: [...(initiator ? [initiator] : []), participant(caller.person, 'NOT_AVAILABLE')],
    status: 'NOT_AVAILABLE',
    missed_by: caller.profileId,
  });
}

/** Notes how the caller took a call. A call that nobody takes is over. */
async function noteStatus(work: Work, { body }: Request): Promise<CallRecord> {
  const status = OWN_STATUSES.find((known) => known === body['status']);
  if (!status) throw badRequest('Not a status');
  const call = await ownCall(work, roomIn(body['room']));
  if (!call) throw notFound();
  const participants = call.participants.map((one) => (one.user_profile_id._id === work.caller.profileId ? { ...one, status } : one));
  // The initiator is skipped, as their JOINED would keep each call active. With one callee
  // REJECTED and another still ADDED, the call stays ACTIVE; once the second is NOT_AVAILABLE, it
  // is over. LEFT counts as taken.
  const untaken = participants.slice(1).every((one) => one.status === 'NOT_AVAILABLE' || one.status === 'REJECTED');
  return work.records.update(callRecord, call._id, { participants, status: untaken ? 'NOT_AVAILABLE' : 'ACTIVE' });
}

/** Calls join people across enterprises: those who take part see them wherever they work, and nobody else does. */
export default collection(callRecord, {
  scope: 'platform',
  access: { write: 'nobody' },
  // A missed-call entry lists the initiator as a participant, yet only the person who missed it
  // may see it.
  visible: ({ caller }) => ({
    any: [{ path: 'missed_by', is: caller.profileId }, { all: [takesPart(caller.profileId), { not: isMissed }] }],
  }),
  actions: {
    start: {
      run: (work, { body }) => {
        const room = roomIn(body['roomnumber']);
        // The same action serves both ends: a status of NOT_AVAILABLE marks a report from a device
        // that rang in vain.
        return body['status'] === 'NOT_AVAILABLE' ? missCall(work, room, body['intiated_user']) : startCall(work, room, body);
      },
    },
    status: { run: noteStatus },
  },
  reads: {
    missedcount: {
      run: async (work) => ({
        missed_calls_count: (await work.records.count(callRecord, { path: 'missed_by', is: work.caller.profileId })).total,
      }),
    },
  },
});
