import { callConstantsEnum } from '../../../domain/constants/calls.ts';
import { socketEventsEnum } from '../../../domain/constants/channels.ts';
import type { CallPerson } from '../../../domain/messaging/call-record.ts';
import { idOf } from '../../../domain/messaging/call-rules.ts';
import { calleeOf, callRoomOf, callStatusRoomOf, signalEvents } from '../../../domain/messaging/call-signals.ts';
import { Refusal } from '../../engine/http/refusal.ts';
import { isObject } from '../../engine/records/clean-body.ts';
import type { Server } from '../../engine/server.ts';
import type { Caller } from '../../engine/session/caller.ts';
import { socketEvent } from '../../engine/sockets/socket-event.ts';
import type { Connection } from '../../engine/sockets/socket-hub.ts';
import type { Work } from '../../engine/work.ts';
import { talkersIn } from '../../social/index.ts';
import { callSettings, checkEntry, isRoom, reachableIn } from './admission.ts';
import { announceGroupCall, holdCall, isIn, latestCall, noteStatuses, openCall } from './call-log.ts';
import { withPictures } from './call-records.ts';
import { inOrder } from './in-order.ts';
import { endRing, keepRing, openRing } from './open-rings.ts';

const CALLEE = 'callee';
const TUNED_ROOM = 'tuned room';
const TAKEN: readonly unknown[] = [callConstantsEnum.CALL_ANSWERED, callConstantsEnum.CALL_CANCELLED];

const messageIn = (payload: unknown): Record<string, unknown> | undefined => {
  const message = isObject(payload) ? payload['msg'] : undefined;
  return isObject(message) ? message : undefined;
};

/** Anyone who is rung becomes a participant, and so may enter. Ringing after the end makes a new call in the same room. */
async function noteRing(work: Work, room: string, callee: CallPerson): Promise<void> {
  const call = await holdCall(work, room);
  await callSettings(work, await checkEntry(work, room, call));
  const known = call?.participants.find((one) => idOf(one) === callee._id);
  if (!call || known?.participant_status === 'ADDED') return;
  const isOfGroup = call.group && (await talkersIn(work, call.group.group_id, [callee._id])).size > 0;
  const rung = [[callee, 'ADDED', { rung_by: isOfGroup ? undefined : work.caller.profileId }]] as const;
  const noted = await (call.status === 'ACTIVE' ? noteStatuses(work, call, rung) : openCall(work, call, rung));
  await announceGroupCall(work, noted, [callee._id]);
}

/** The call's record knows whether the person has answered, refused or missed it since. */
async function repeatRing(caller: Caller, connection: Connection, server: Server): Promise<void> {
  const ring = openRing(server, caller.profileId);
  if (!ring) return;
  const call = await server.read(caller, (work) => latestCall(work, ring.room));
  const self = call?.participants.find((one) => idOf(one) === caller.profileId);
  const isOpen = !call || (call.status === 'ACTIVE' && self?.participant_status === 'ADDED');
  if (isOpen && openRing(server, caller.profileId) === ring)
    connection.emit(callRoomOf(caller.profileId), ring.payload);
}

export default [
  /**
   * Sets the recipient of this connection's next signals. People receive their own room's without joining; a device that
   * joins it also hears the call that rings already.
   */
  socketEvent(socketEventsEnum.SET_VIDEO_AUDIO_ROOM, async (callRoom, caller, connection, server) => {
    const callee = calleeOf(callRoom);
    connection.memory.set(CALLEE, callee);
    if (callee === caller.profileId) await inOrder(connection, () => repeatRing(caller, connection, server));
  }),

  socketEvent(signalEvents.CALL_SIGNAL, async (payload, caller, connection, server) => {
    const signal = isObject(payload) ? payload['data'] : undefined;
    const id = connection.memory.get(CALLEE) as number | undefined;
    if (id === undefined || !isObject(signal)) return;
    const { room, status } = signal;
    if (room && !isRoom(room)) return;
    const relay = async (work: Work) => {
      const call = isRoom(room) ? await latestCall(work, room) : undefined;
      const [callee] = await withPictures(work, await reachableIn(work, call, [id]));
      if (!callee) return;
      if (isRoom(room) && !status) await noteRing(work, room, callee);
      const msg = { data: { ...signal, user: caller.person } };
      work.afterCommit(() => {
        if (isRoom(room) && !status) keepRing(server, id, { room, payload: { msg } }, connection);
        else endRing(server, id, room);
        server.sockets.toProfiles([id], callRoomOf(id), { msg });
      });
    };
    await inOrder(connection, () =>
      server.write(caller, relay).catch((error: unknown) => {
        if (!(error instanceof Refusal)) throw error;
      }),
    );
  }),

  socketEvent(signalEvents.CALL_STATUS, async (payload, { profileId }, _connection, server) => {
    const { room, status } = messageIn(payload) ?? {};
    if (typeof room !== 'string' || !TAKEN.includes(status)) return;
    endRing(server, profileId, room);
    server.sockets.toProfiles([profileId], callStatusRoomOf(profileId, room), {
      msg: { user_profile_id: profileId, status },
    });
  }),

  /** Names the call whose other participants hear the next caller tune. */
  socketEvent(socketEventsEnum.USER_CALLER_TUNE, async (room, _caller, connection) => {
    connection.memory.set(TUNED_ROOM, room);
  }),

  socketEvent(signalEvents.CALLER_TUNE, async (payload, caller, connection, server) => {
    const message = messageIn(payload);
    const room = connection.memory.get(TUNED_ROOM);
    if (!message || !isRoom(room)) return;
    const partners = await server.read(caller, async (work) => {
      const call = await latestCall(work, room);
      return call && isIn(call, caller.profileId) ? reachableIn(work, call, call.participants.map(idOf)) : [];
    });
    const ids = partners.map(({ _id }) => _id);
    server.sockets.toProfiles(ids, signalEvents.CALLER_TUNE, {
      msg: { ...message, room, user: caller.person, user_profile_id: caller.profileId },
    });
  }),
];
