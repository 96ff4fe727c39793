import { oncePer } from '../../engine/once-per.ts';
import type { Server } from '../../engine/server.ts';
import type { Connection } from '../../engine/sockets/socket-hub.ts';
import { ONE_RING_MS } from './call-log.ts';

interface Ring {
  readonly room: string;
  /** What the callee's devices were sent. */
  readonly payload: object;
}

const ringsOf = oncePer((_server: Server) => new Map<number, Ring>());

/** The latest ring of a person, for devices that connect while it lasts. */
export const openRing = (server: Server, profileId: number): Ring | undefined => ringsOf(server).get(profileId);

/** It lasts no longer than the caller's connection. */
export function keepRing(server: Server, profileId: number, ring: Ring, caller: Connection): void {
  const known = ringsOf(server);
  known.set(profileId, ring);
  const end = () => known.get(profileId) === ring && known.delete(profileId);
  const timer = setTimeout(end, ONE_RING_MS).unref();
  void caller.closed.then(() => {
    clearTimeout(timer);
    end();
  });
}

export function endRing(server: Server, profileId: number, room: unknown): void {
  if (openRing(server, profileId)?.room === room) ringsOf(server).delete(profileId);
}
