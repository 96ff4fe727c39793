import { signalEvents } from '../../domain/messaging/call-signals.ts';
import { valueAt } from '../../domain/records/paths.ts';
import { socketEvent } from '../engine/sockets/socket-event.ts';
import { reachablePeople } from './reachable-people.ts';

/** Tells a person's menus that their counts have changed. */
export default socketEvent(signalEvents.MENU_NOTIFICATION, async (payload, caller, _connection, server) => {
  const notifyroom = valueAt(payload, 'msg.notifyroom');
  const id = /^(\d{1,15})-menunotification$/.exec(String(notifyroom))?.[1];
  if (id === undefined) return;
  const people = await server.read(caller, (work) => reachablePeople(work, [Number(id)]));
  server.sockets.toProfiles(
    people.map((person) => person._id),
    String(notifyroom),
    { msg: { notifyroom } },
  );
});
