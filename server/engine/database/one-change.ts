import { setTimeout as pause } from 'node:timers/promises';

/** A page's reads come soon after each other; a longer change earns them no more. */
const LONGEST_ROOM_MS = 200;

/** Runs one change at a time. Who reads waits for the one that runs, but for none of those that wait themselves. */
export class OneChange {
  #last: Promise<unknown> = Promise.resolve();
  #running?: Promise<void>;
  #reads = 0;
  #took = 0;

  async read<T>(read: () => Promise<T>): Promise<T> {
    while (this.#running) await this.#running;
    this.#reads++;
    try {
      return await read();
    } finally {
      this.#reads--;
    }
  }

  change<T>(change: () => Promise<T>): Promise<T> {
    const result = this.#last.then(() => this.#run(change));
    this.#last = result.catch(() => undefined).then(() => this.#letRead());
    return result;
  }

  async #run<T>(change: () => Promise<T>): Promise<T> {
    const start = performance.now();
    const end = Promise.withResolvers<void>();
    this.#running = end.promise;
    try {
      return await change();
    } finally {
      this.#took = performance.now() - start;
      this.#running = undefined;
      end.resolve();
    }
  }

  /** A request reads several times, and would wait for another change each time. */
  async #letRead(): Promise<void> {
    const until = performance.now() + Math.min(this.#took, LONGEST_ROOM_MS);
    while (this.#reads && performance.now() < until) await pause(1);
  }
}
