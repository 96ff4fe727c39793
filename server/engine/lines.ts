import { AsyncLocalStorage } from 'node:async_hooks';

interface Line {
  running: number;
  readonly waiting: (() => void)[];
}

/** Runs only a few tasks at a time for each name. Its others wait in a line of their own, in which nobody else stands. */
export class Lines {
  readonly #lines = new Map<string, Line>();
  readonly #inside = new AsyncLocalStorage<true>();

  async run<T>(name: string, most: number, task: () => Promise<T>): Promise<T> {
    // What a task waits for can't wait for the end of tasks.
    if (this.#inside.getStore()) return task();
    const line = this.#lines.get(name) ?? { running: 0, waiting: [] };
    this.#lines.set(name, line);
    if (line.running < most) line.running++;
    else await new Promise<void>((begin) => line.waiting.push(begin));
    try {
      return await this.#inside.run(true, task);
    } finally {
      // Who comes next takes over the place, after whatever else the event loop has to do.
      const next = line.waiting.shift();
      if (next) setImmediate(next);
      else if (!--line.running) this.#lines.delete(name);
    }
  }
}
