import { setImmediate as nextTurn } from 'node:timers/promises';

/** Runs one change at a time. Who reads waits for the one that runs, but for none of those that wait themselves. */
export class OneChange {
  #last: Promise<unknown> = Promise.resolve();
  #running?: Promise<void>;

  async read<T>(read: () => Promise<T>): Promise<T> {
    while (this.#running) await this.#running;
    return read();
  }

  change<T>(change: () => Promise<T>): Promise<T> {
    const result = this.#last.then(() => this.#run(change));
    // Those who have waited to read come before the next one.
    this.#last = result.catch(() => undefined).then(() => nextTurn());
    return result;
  }

  async #run<T>(change: () => Promise<T>): Promise<T> {
    const end = Promise.withResolvers<void>();
    this.#running = end.promise;
    try {
      return await change();
    } finally {
      this.#running = undefined;
      end.resolve();
    }
  }
}
