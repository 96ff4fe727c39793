import type { Server } from '../server.ts';
import type { Caller } from '../session/caller.ts';
import type { Connection } from './socket-hub.ts';

/** An event that the app sends on its socket. */
export interface SocketEvent {
  readonly provides: 'socket';
  readonly event: string;
  /** `caller` is who the connection belongs to; whatever the payload says about its sender means nothing. */
  receive(payload: unknown, caller: Caller, connection: Connection, server: Server): Promise<void>;
}

/** Guests listen, but send none. */
export const socketEvent = (event: string, receive: SocketEvent['receive']): SocketEvent => ({
  provides: 'socket',
  event,
  receive,
});
