/**
 * Runs one task at a time for each key. Everybody who asks while one is running shares the next one, which begins after
 * all that they did before.
 */
export class SharedRuns<T = void> {
  readonly #last = new Map<string, Promise<unknown>>();
  readonly #next = new Map<string, Promise<T>>();

  run(key: string, task: () => Promise<T>): Promise<T> {
    const next = this.#next.get(key);
    if (next) return next;
    const run = (this.#last.get(key) ?? Promise.resolve()).then(() => {
      this.#next.delete(key);
      return task();
    });
    const ended = run
      .catch(() => undefined)
      .then(() => {
        if (this.#last.get(key) === ended) this.#last.delete(key);
      });
    this.#next.set(key, run);
    this.#last.set(key, ended);
    return run;
  }

  /** Resolves when nothing runs any more. */
  async ended(): Promise<void> {
    await Promise.all(this.#last.values());
  }
}
