import type { Server } from '../server.ts';
import type { Job } from './job.ts';

/** Runs each job at its interval, never overlapping. The returned function stops them and waits for running ones. */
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
