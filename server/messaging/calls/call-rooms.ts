import type { Peer } from '../../../domain/messaging/conference.ts';
import { oncePer } from '../../engine/once-per.ts';
import type { Server } from '../../engine/server.ts';
import type { Connection } from '../../engine/sockets/socket-hub.ts';

export interface Occupant {
  readonly room: string;
  readonly peer: Peer;
  readonly enterpriseId: number;
}

/** The devices that are in a call now. It is not stored: after a restart they enter again. */
export const occupantsOf = oncePer((_server: Server) => new Map<Connection, Occupant>());

/** Like stored names, those of rooms are compared without case. */
export const inRoom = (server: Server, room: string): [Connection, Occupant][] =>
  [...occupantsOf(server)].filter(([, one]) => one.room.toLowerCase() === room.toLowerCase());

export const peopleIn = (server: Server, room: string): Peer[] => inRoom(server, room).map(([, { peer }]) => peer);
