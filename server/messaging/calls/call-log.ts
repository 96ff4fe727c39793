import { listedName } from '../../../domain/records/person.ts';
import { callConstantsEnum } from '../../../domain/constants/calls.ts';
import {
  callRecord,
  type CallParticipant,
  type CallPerson,
  type CallRecord,
  type ParticipantStatus,
} from '../../../domain/messaging/call-record.ts';
import { callStatusOf, idOf, withStatus } from '../../../domain/messaging/call-rules.ts';
import { callRoomOf, CANCELLED_BY_CALLER } from '../../../domain/messaging/call-signals.ts';
import { menuRoomOf } from '../../../domain/notifications/notification.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Work } from '../../engine/work.ts';
import { notify } from '../../notifications/index.ts';
import { talkersIn } from '../../social/index.ts';

/** An index of ids holds no more. */
export const MOST_PARTICIPANTS = 70;
/** A person's devices all ring and time out together: reports within this window count as one missed call. */
export const ONE_RING_MS = 30_000;

export const isMissed: Condition = { path: 'missed_by', from: '0' };
export const takesPart = (profileId: number): Condition => ({
  path: 'participants.user_profile_id._id',
  is: profileId,
});
export const isIn = (call: CallRecord, profileId: number) => call.participants.some((one) => idOf(one) === profileId);

export const callPerson = ({ _id, f_name, l_name, user_image_path, user_image_name }: CallPerson): CallPerson => ({
  _id,
  f_name,
  l_name,
  user_image_path,
  user_image_name,
});
export const participant = (person: CallPerson, participant_status: ParticipantStatus): CallParticipant => ({
  user_profile_id: callPerson(person),
  participant_status,
  status: 'ACTIVE',
});
/** In a group's call, whoever was rung in person stays without being of the group. */
const formerParticipant = ({ user_profile_id, rung_by }: CallParticipant): CallParticipant => ({
  ...participant(user_profile_id, 'LEFT'),
  rung_by,
});

export const latestCall = (work: Work, room: string): Promise<CallRecord | undefined> =>
  work.records.first(callRecord, { all: [{ path: 'room', is: room }, { not: isMissed }] }, '_id$-1');

/** The latest call in a room. Others who want to change the room's records wait until the transaction ends. */
export async function holdCall(work: Work, room: string): Promise<CallRecord | undefined> {
  await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', [`call ${room.toLowerCase()}`]);
  return latestCall(work, room);
}

/** Makes a person's open devices read their count of missed calls again. */
export function recount(work: Work, profileId: number): void {
  const notifyroom = menuRoomOf(profileId);
  work.afterCommit(() => work.server.sockets.toProfiles([profileId], notifyroom, { msg: { notifyroom } }));
}

/** One entry for each call that a person has missed. `callerName` is for a ring in a room without a record. */
export async function missCall(work: Work, room: string, person: CallPerson, call?: CallRecord, callerName = '') {
  const since = call?.createdAt ?? new Date(work.now.getTime() - ONE_RING_MS).toISOString();
  const theirs = { path: 'missed_by', is: person._id };
  const known = await work.records.first(callRecord, { all: [theirs, { path: 'room', is: room }] }, '_id$-1');
  if (known && known.createdAt >= since) return known;
  const initiator = call?.participants[0];
  recount(work, person._id);
  return work.records.insert(callRecord, {
    enterprise: call?.enterprise ?? work.caller.enterprise,
    room,
    initiated_user: call?.initiated_user ?? callerName,
    group: call?.group,
    participants: [...(initiator ? [formerParticipant(initiator)] : []), participant(person, 'NOT_AVAILABLE')],
    status: callConstantsEnum.STATUS_NOT_AVAILABLE,
    ended_at: work.now.toISOString(),
    missed_by: person._id,
    unseen_by: person._id,
  });
}

/** Stores the participants of a running call. When that ends it, whoever is still being rung has missed it. */
export async function storeParticipants(work: Work, call: CallRecord, participants: CallParticipant[]) {
  const status = callStatusOf(participants);
  if (status === 'ACTIVE') return work.records.update(callRecord, call._id, { participants });
  const missed = participants.filter((one) => !one.joined_at && one.participant_status !== 'LEFT');
  for (const one of missed) await missCall(work, call.room, one.user_profile_id, call);
  const ringing = participants.filter((one) => one.participant_status === 'ADDED').map(idOf);
  const data = { room: call.room, status: CANCELLED_BY_CALLER };
  work.afterCommit(() =>
    ringing.forEach((id) => work.server.sockets.toProfiles([id], callRoomOf(id), { msg: { data } })),
  );
  return work.records.update(callRecord, call._id, {
    participants: participants.map((one) => withStatus(withStatus(one, 'LEFT', work.now), 'NOT_AVAILABLE', work.now)),
    status,
    ended_at: work.now.toISOString(),
    missed_ids: missed.map(idOf),
  });
}

type Change = readonly [CallPerson, ParticipantStatus, more?: Pick<CallParticipant, 'rung_by'>];

function changed(participants: readonly CallParticipant[], changes: readonly Change[], now: Date): CallParticipant[] {
  const byId = new Map(participants.map((one) => [idOf(one), one]));
  for (const [person, status, more] of changes) {
    const known = byId.get(person._id);
    if (known || byId.size < MOST_PARTICIPANTS)
      byId.set(person._id, withStatus({ ...(known ?? participant(person, 'LEFT')), ...more }, status, now));
  }
  return [...byId.values()];
}

/** Notes what people have done in a call; an ended call stays as it is. */
export const noteStatuses = async (work: Work, call: CallRecord, changes: readonly Change[]): Promise<CallRecord> =>
  call.status === 'ACTIVE' ? storeParticipants(work, call, changed(call.participants, changes, work.now)) : call;

/** Those who are still called with a group: whoever has left it since only where somebody has rung them in person. */
export async function stillCalled(
  work: Work,
  groupId: number | undefined,
  participants: readonly CallParticipant[],
): Promise<readonly CallParticipant[]> {
  if (groupId === undefined) return participants;
  const talkers = await talkersIn(work, groupId, participants.map(idOf));
  return participants.filter((one) => one.rung_by || talkers.has(idOf(one)));
}

/** Logs a call that the caller makes. Those of an earlier call in the room stay its participants. */
export async function openCall(
  work: Work,
  { room, group, enterprise, participants }: Pick<CallRecord, 'room' | 'group' | 'enterprise' | 'participants'>,
  changes: readonly Change[],
): Promise<CallRecord> {
  const { person } = work.caller;
  const own = participants.find((one) => idOf(one) === person._id);
  const earlier = (await stillCalled(work, group?.group_id, participants))
    .filter((one) => one !== own)
    .map((one) => ({ ...formerParticipant(one), status: one.status }));
  return work.records.insert(callRecord, {
    enterprise,
    room,
    group,
    initiated_user: listedName(person),
    participants: changed(
      [participant(person, 'LEFT'), ...earlier],
      [[person, 'JOINED', { rung_by: own?.rung_by }], ...changes],
      work.now,
    ),
    status: 'ACTIVE',
  });
}

/** The invitation also reaches those who have no page open. */
export async function announceGroupCall(work: Work, call: CallRecord, to: readonly number[]): Promise<void> {
  if (!call.group) return;
  // The room stands between the first two colons, and braces would be read as a placeholder.
  const name = call.group.group_name.replace(/[:{}]/g, ' ');
  await notify(work, {
    to,
    enterprise: call.enterprise,
    about: { page: 'CALL_RECORD', id: call._id, name: `${name}:${call.room}:` },
    type: 'CALL',
    text: {
      en: `{actor} invited you to a call of ${name}`,
      hd: `{actor} ने आपको ${name} की कॉल में बुलाया है`,
      sp: `{actor} te invitó a una llamada de ${name}`,
      te: `{actor} మిమ్మల్ని ${name} కాల్‌కు ఆహ్వానించారు`,
    },
    once: `call:${call.room}`,
  });
}
