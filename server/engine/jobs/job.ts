import type { Server } from '../server.ts';

/** A periodic background task. */
export interface Job {
  readonly provides: 'job';
  readonly name: string;
  readonly everySeconds: number;
  run(server: Server): Promise<void>;
}

export const job = (name: string, everySeconds: number, run: Job['run']): Job => ({
  provides: 'job',
  name,
  everySeconds,
  run,
});
