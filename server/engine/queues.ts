import { AsyncLocalStorage } from 'node:async_hooks';

interface Queue {
  running: number;
  readonly waiting: (() => void)[];
}

/** Runs only a few tasks at a time for each name. Its others wait in a queue of their own. */
export class Queues {
  readonly #queues = new Map<string, Queue>();
  readonly #inside = new AsyncLocalStorage<true>();

  async run<T>(name: string, most: number, task: () => Promise<T>): Promise<T> {
    // What a task waits for can't wait for the end of tasks.
    if (this.#inside.getStore()) return task();
    const queue = this.#queues.get(name) ?? { running: 0, waiting: [] };
    this.#queues.set(name, queue);
    if (queue.running < most) queue.running++;
    else await new Promise<void>((begin) => queue.waiting.push(begin));
    try {
      return await this.#inside.run(true, task);
    } finally {
      // Who comes next takes over the place, after whatever else the event loop has to do.
      const next = queue.waiting.shift();
      if (next) setImmediate(next);
      else if (!--queue.running) this.#queues.delete(name);
    }
  }
}
