import { createServer, type Server } from 'node:net';
import { availableParallelism } from 'node:os';
import { setTimeout as pause } from 'node:timers/promises';

const SLOTS = Math.max(1, Math.ceil(availableParallelism() / 3));

// An abstract socket is a machine-wide lock that the kernel releases when its process ends, however it ends.
const tryLock = (slot: number): Promise<Server | undefined> =>
  new Promise((resolve, reject) => {
    const lock = createServer();
    lock.once('error', (error: NodeJS.ErrnoException) =>
      error.code === 'EADDRINUSE' ? resolve(undefined) : reject(error),
    );
    lock.listen(`\0enterprise-community-slot-${slot}`, () => resolve(lock));
  });

/** Limits how many worktrees of one machine compile at once. Only Linux has the lock; elsewhere the work just runs. */
export async function withMachineSlot<T>(work: () => Promise<T>): Promise<T> {
  if (process.platform !== 'linux') return work();
  for (; ; await pause(100 + Math.random() * 200))
    for (let slot = 0; slot < SLOTS; slot++) {
      const lock = await tryLock(slot);
      if (lock) return work().finally(() => lock.close());
    }
}
