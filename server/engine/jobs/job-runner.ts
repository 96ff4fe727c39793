import type { Server } from '../server.ts';
import type { Job } from './job.ts';

/** Runs each job in its rhythm, never twice at once. The result stops them all. */
export function startJobs(server: Server, jobs: readonly Job[]): () => void {
  const timers = jobs.map((job) => {
    let running = false;
    return setInterval(async () => {
      if (running) return;
      running = true;
      try {
        await job.run(server);
      } catch (error) {
        server.log(`job ${job.name}`, error);
      } finally {
        running = false;
      }
    }, job.everySeconds * 1000);
  });
  return () => timers.forEach(clearInterval);
}
