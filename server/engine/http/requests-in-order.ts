import type { Socket } from 'node:net';
import { setImmediate as nextTurn } from 'node:timers/promises';
import type { FastifyInstance } from 'fastify';

/**
 * Begins with a connection's next request when the reply to the one before has left. One packet can hold hundreds of
 * them, and they are answered in their order anyway.
 */
export function takeRequestsInOrder(http: FastifyInstance): void {
  const open = new WeakMap<Socket, Promise<void>>();
  http.addHook('onRequest', async ({ raw: { socket } }, { raw: reply }) => {
    const before = open.get(socket);
    const left = new Promise<void>((leaves) => reply.once('close', leaves));
    open.set(socket, left);
    void left.then(() => open.get(socket) === left && open.delete(socket));
    if (!before) return;
    await before;
    await nextTurn();
  });
}
