interface Queue {
  running: number;
  readonly waiting: (() => void)[];
}

/** Runs only a few tasks at a time for each name. Its others queue, so a task must not wait for one of its own name. */
export class Queues {
  readonly #queues = new Map<string, Queue>();

  async run<T>(name: string, most: number, task: () => Promise<T>): Promise<T> {
    const queue = this.#queues.get(name) ?? { running: 0, waiting: [] };
    this.#queues.set(name, queue);
    if (queue.running < most) queue.running++;
    else await new Promise<void>((begin) => queue.waiting.push(begin));
    try {
      return await task();
    } finally {
      // The next one begins after whatever else the event loop has to do.
      const next = queue.waiting.shift();
      if (next) setImmediate(next);
      else if (!--queue.running) this.#queues.delete(name);
    }
  }
}
