import type { Server } from '../server.ts';

/** Something that the server does by itself, again and again. */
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
