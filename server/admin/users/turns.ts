/** Serialises work per subject, so that each try is counted before the next one is checked. */
export class Turns {
  readonly #last = new Map<string, Promise<unknown>>();

  async take<T>(subject: string, run: () => Promise<T>): Promise<T> {
    const result = (this.#last.get(subject) ?? Promise.resolve()).then(run);
    const settled = result.catch(() => undefined);
    this.#last.set(subject, settled);
    await settled;
    if (this.#last.get(subject) === settled) this.#last.delete(subject);
    return result;
  }
}
