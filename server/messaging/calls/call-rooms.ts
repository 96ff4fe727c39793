import type { Peer } from '../../../domain/messaging/conference.ts';
import type { Server } from '../../engine/server.ts';
import type { Connection } from '../../engine/sockets/socket-hub.ts';

export interface Occupant {
  readonly room: string;
  readonly peer: Peer;
  readonly enterpriseId: number;
}

const occupants = new WeakMap<Server, Map<Connection, Occupant>>();

/** The devices that are in a call now. It is not stored: after a restart they enter again. */
export function occupantsOf(server: Server): Map<Connection, Occupant> {
  if (!occupants.has(server)) occupants.set(server, new Map());
  return occupants.get(server)!;
}

/** Like stored names, those of rooms are compared without case. */
export const inRoom = (server: Server, room: string): [Connection, Occupant][] =>
  [...occupantsOf(server)].filter(([, one]) => one.room.toLowerCase() === room.toLowerCase());

export const peopleIn = (server: Server, room: string): Peer[] => inRoom(server, room).map(([, { peer }]) => peer);
