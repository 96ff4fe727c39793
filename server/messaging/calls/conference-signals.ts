import { randomUUID } from 'node:crypto';
import { callRecord } from '../../../domain/messaging/call-record.ts';
import { idOf, withStatus } from '../../../domain/messaging/call-rules.ts';
import { conferenceEvents, type RoomNews } from '../../../domain/messaging/conference.ts';
import { Refusal } from '../../engine/http/refusal.ts';
import { job } from '../../engine/jobs/job.ts';
import { isObject } from '../../engine/records/clean-body.ts';
import type { Server } from '../../engine/server.ts';
import { socketEvent } from '../../engine/sockets/socket-event.ts';
import type { Connection } from '../../engine/sockets/socket-hub.ts';
import type { Work } from '../../engine/work.ts';
import { callSettings, checkEntry, isRoom } from './admission.ts';
import { callPerson, holdCall, noteStatuses, openCall, storeParticipants } from './call-log.ts';
import { inRoom, occupantsOf, peopleIn } from './call-rooms.ts';
import { inOrder } from './in-order.ts';

/** Time for a page to get its camera and enter, after the call has been logged. */
const GRACE_MS = 45_000;

const tell = (connection: Connection, news: RoomNews) => connection.emit(conferenceEvents.NEWS, news);
const isThere = (server: Server, room: string, profileId: number) =>
  peopleIn(server, room).some((peer) => peer.user_profile_id._id === profileId);

function vacate(server: Server, connection: Connection): void {
  const leaving = occupantsOf(server).get(connection);
  if (!leaving) return;
  occupantsOf(server).delete(connection);
  for (const [other, { room }] of inRoom(server, leaving.room))
    tell(other, { room, kind: 'left', id: leaving.peer.id });
}

/** Two who meet in the room of an ended call make a new one. Gives the enterprise that hosts the room. */
async function noteEntry(work: Work, room: string): Promise<number> {
  const { person } = work.caller;
  const call = await holdCall(work, room);
  const host = await checkEntry(work, room, call);
  await callSettings(work, host);
  const others = peopleIn(work.server, room).filter((peer) => peer.user_profile_id._id !== person._id);
  const joined = [person, ...others.map((peer) => peer.user_profile_id)].map((one) => [one, 'JOINED'] as const);
  if (call?.status === 'ACTIVE') await noteStatuses(work, call, joined);
  else if (call && others.length) await openCall(work, call, joined);
  return host;
}

/** Brings a running call's record in line with who is in its room. */
async function reconcile(work: Work, room: string): Promise<void> {
  const call = await holdCall(work, room);
  if (call?.status !== 'ACTIVE') return;
  const participants = call.participants.map((one) =>
    withStatus(one, isThere(work.server, room, idOf(one)) ? 'JOINED' : 'LEFT', work.now),
  );
  if (participants.some((one, i) => one.participant_status !== call.participants[i]!.participant_status))
    await storeParticipants(work, call, participants);
}

export default [
  socketEvent(conferenceEvents.ENTER, (room, caller, connection, server) =>
    inOrder(connection, async () => {
      if (!isRoom(room) || occupantsOf(server).get(connection)?.room === room) return;
      vacate(server, connection);
      try {
        const enterpriseId = await server.write(caller, (work) => noteEntry(work, room));
        // A person is in a call once: the earlier connection is another device's, or has dropped unnoticed.
        for (const [earlier, one] of inRoom(server, room))
          if (one.peer.user_profile_id._id === caller.profileId) {
            vacate(server, earlier);
            tell(earlier, { room: one.room, kind: 'moved' });
          }
        const present = inRoom(server, room);
        const peer = {
          id: randomUUID(),
          user_profile_id: callPerson(caller.person),
          joined_at: new Date().toISOString(),
        };
        occupantsOf(server).set(connection, { room, peer, enterpriseId });
        tell(connection, { room, kind: 'entered', peers: present.map(([, one]) => one.peer) });
        for (const [other, { room }] of present) tell(other, { room, kind: 'joined', peer });
        // A connection that drops may come back, so the record is left to the job below.
        void connection.closed.then(() => vacate(server, connection));
      } catch (error) {
        tell(connection, { room, kind: 'refused' });
        if (!(error instanceof Refusal)) throw error;
      }
    }),
  ),

  /** Also from a page that is closed before it has entered: the phones that it made ring must stop. */
  socketEvent(conferenceEvents.LEAVE, (room, caller, connection, server) =>
    inOrder(connection, async () => {
      vacate(server, connection);
      if (!isRoom(room) || isThere(server, room, caller.profileId)) return;
      await server.write(caller, async (work) => {
        const call = await holdCall(work, room);
        if (call?.participants.some((one) => idOf(one) === caller.profileId && one.participant_status === 'JOINED'))
          await noteStatuses(work, call, [[caller.person, 'LEFT']]);
      });
    }),
  ),

  /** Offers, answers and network candidates go to one device in the sender's own room. */
  socketEvent(conferenceEvents.RELAY, async (payload, _caller, connection, server) => {
    const sender = occupantsOf(server).get(connection);
    if (!sender || !isObject(payload)) return;
    for (const [other, { room, peer }] of inRoom(server, sender.room))
      if (peer.id === payload['to']) tell(other, { room, kind: 'relayed', id: sender.peer.id, data: payload['data'] });
  }),

  // A browser that crashes or loses its network reports nothing.
  job('abandoned calls', 15, async (server) => {
    const running = await server.read(server.itself, ({ records }) =>
      records.find(callRecord, { path: 'status', is: 'ACTIVE' }),
    );
    for (const { room, updatedAt } of running)
      if (Date.parse(updatedAt) < Date.now() - GRACE_MS)
        await server.write(server.itself, (work) => reconcile(work, room));
  }),
];
