import type { Server } from '../server.ts';
import type { Job } from './job.ts';

/** Runs each job in its rhythm, never twice at once. The result stops them all and waits for those that run. */
export function startJobs(server: Server, jobs: readonly Job[]): () => Promise<void> {
  const running = new Map<Job, Promise<void>>();
  const timers = jobs.map((job) =>
    setInterval(() => {
      if (running.has(job)) return;
      const run = Promise.resolve()
        .then(() => job.run(server))
        .catch((error: unknown) => server.log(`job ${job.name}`, error))
        .finally(() => running.delete(job));
      running.set(job, run);
    }, job.everySeconds * 1000),
  );
  return async () => {
    timers.forEach(clearInterval);
    await Promise.all(running.values());
  };
}
