import { parentPort } from 'node:worker_threads';

export type Outcome = { readonly result: unknown } | { readonly error: string };

/** Called in a thread of `LimitedThreads`, once it has loaded all that its tasks need. */
export function answerTasks<Task>(run: (task: Task) => unknown): void {
  const port = parentPort!;
  port.on('message', async (task: Task) => {
    try {
      port.postMessage({ result: await run(task) } satisfies Outcome);
    } catch (error) {
      port.postMessage({ error: String((error as Error).message) } satisfies Outcome);
    }
  });
  port.postMessage('ready');
}
