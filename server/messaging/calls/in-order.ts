import type { Connection } from '../../engine/sockets/socket-hub.ts';

const QUEUE = 'call events';

/** Runs after the connection's earlier call events have ended: hanging up must not overtake ringing or entering. */
export function inOrder(connection: Connection, step: () => void | Promise<void>): Promise<void> {
  const done = Promise.resolve(connection.memory.get(QUEUE)).then(step, step);
  connection.memory.set(QUEUE, done);
  return done;
}
