import { parentPort } from 'node:worker_threads';
import type { ServerError } from '../../../domain/records/list-reply.ts';
import { Refusal } from '../http/refusal.ts';

export type Outcome = { readonly result: unknown } | { readonly refused: ServerError } | { readonly error: string };

/** Called in a thread of `LimitedThreads`, once it has loaded all that its tasks need. */
export function answerTasks<Task>(run: (task: Task) => unknown): void {
  const port = parentPort!;
  const outcomeOf = async (task: Task): Promise<Outcome> => {
    try {
      return { result: await run(task) };
    } catch (error) {
      return error instanceof Refusal ? { refused: error.body } : { error: String((error as Error).message) };
    }
  };
  port.on('message', async (task: Task) => port.postMessage(await outcomeOf(task)));
  port.postMessage('ready');
}
