/*
 * Passes live call events between sockets. Clients first name a room, and the server works out
 * whom the caller may reach and remembers those ids on the connection; later signals go to the
 * remembered people, not to any named in the payload. Each signal therefore needs its naming event
 * before it. News of a taken call is the exception: it goes to the sender's own profile.
 */
import { callConstantsEnum } from '../../domain/constants/calls.ts';
import { socketEventsEnum } from '../../domain/constants/channels.ts';
import { calleeOf, callRoomOf, callStatusRoomOf, signalEvents } from '../../domain/messaging/call-signals.ts';
import { isObject } from '../engine/records/clean-body.ts';
import { socketEvent } from '../engine/sockets/socket-event.ts';
import type { Connection } from '../engine/sockets/socket-hub.ts';
import { ownCall } from './call-records.ts';
import { reachablePeople } from './reachable-people.ts';

const CALLEE = 'callee';
const CALL_PARTNERS = 'call partners';
/**
 * Statuses that may be passed on to the person's other devices; all others are ignored.
 */
const TAKEN: readonly unknown[] = [callConstantsEnum.CALL_ANSWERED, callConstantsEnum.CALL_CANCELLED];

/** The signal follows its target at once, so it is the answer still to come that is remembered. */
function remember(connection: Connection, what: string, profileIds: Promise<number[]>): Promise<unknown> {
  // The promise is stored before anything is awaited. A signal that arrives while the lookup runs
  // waits for it and doesn't use the previous target.
  connection.memory.set(what, profileIds);
  return profileIds;
}
/**
 * Without an earlier naming event the list is empty, and so the signal reaches nobody.
 */
const remembered = async (connection: Connection, what: string) => ((await connection.memory.get(what)) as number[] | undefined) ?? [];

const messageIn = (payload: unknown): Record<string, unknown> | undefined => {
  const message = isObject(payload) ? payload['msg'] : undefined;
  return isObject(message) ? message : undefined;
};

export default [
  /** Names whom the next signals of this connection are for. People hear their own room without asking. */
  socketEvent(socketEventsEnum.SET_VIDEO_AUDIO_ROOM, async (callRoom, caller, connection, server) => {
    const callee = calleeOf(callRoom);
    // A room that names no callee still replaces the remembered one, with an empty list.
    const reachable = server.read(caller, (work) => reachablePeople(work, callee === undefined ? [] : [callee]));
    await remember(connection, CALLEE, reachable.then((people) => people.map((person) => person._id)));
  }),

  socketEvent(signalEvents.CALL_SIGNAL, async (payload, caller, connection, server) => {
    const signal = isObject(payload) ? payload['data'] : undefined;
    const [callee] = await remembered(connection, CALLEE);
    if (callee === undefined || !isObject(signal)) return;
    // The user comes after the spread, so the session's person overrides whatever sender the
    // payload claims.
    server.sockets.toProfiles([callee], callRoomOf(callee), { msg: { data: { ...signal, user: caller.person } } });
  }),

  socketEvent(signalEvents.CALL_STATUS, async (payload, { profileId }, _connection, server) => {
    const { room, status } = messageIn(payload) ?? {};
    if (typeof room !== 'string' || !TAKEN.includes(status)) return;
    // Both the target and the id in the message come from the session; a user_profile_id in the
    // payload is ignored.
    server.sockets.toProfiles([profileId], callStatusRoomOf(profileId, room), { msg: { user_profile_id: profileId, status } });
  }),

  /** Names the call whose other participants hear the next caller tune. */
  socketEvent(socketEventsEnum.USER_CALLER_TUNE, async (room, caller, connection, server) => {
    // ownCall finds only calls that the caller takes part in, so outsiders get no partners.
    const call = server.read(caller, async (work) => (typeof room === 'string' ? ownCall(work, room) : undefined));
    const participants = call.then((found) => found?.participants.map((one) => one.user_profile_id._id) ?? []);
    await remember(connection, CALL_PARTNERS, participants.then((ids) => ids.filter((id) => id !== caller.profileId)));
  }),

  socketEvent(signalEvents.CALLER_TUNE, async (payload, caller, connection, server) => {
    const message = messageIn(payload);
    const partners = await remembered(connection, CALL_PARTNERS);
    if (!message) return;
    // Sender fields come last here too, replacing any that the message brought along.
    server.sockets.toProfiles(partners, signalEvents.CALLER_TUNE, {
      msg: { ...message, user: caller.person, user_profile_id: caller.profileId },
    });
  }),
];
