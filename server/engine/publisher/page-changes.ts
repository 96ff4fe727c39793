import type { Page } from '../pages/page.ts';
import type { Written } from './publisher.ts';

/** Many changes in a row are told as one. */
const TOLD_AFTER_MS = 2000;

/**
 * When the records of each page changed last. Devices compare it with what they hold, so a date that is too late only
 * costs them a read; after a start of the server all pages count as changed.
 */
export class PageChanges {
  readonly #startedAt = new Date().toISOString();
  readonly #pagesOf = new Map<string, string[]>();
  readonly #changes = new Map<string, string>();
  readonly #tell: (enterprises: readonly number[]) => Promise<void>;
  #latest = this.#startedAt;
  #started = false;
  #untold = new Set<number>();
  #timer?: ReturnType<typeof setTimeout>;

  constructor(pages: readonly Page[], tell: (enterprises: readonly number[]) => Promise<void>) {
    for (const { page, tables } of pages)
      for (const table of tables) this.#pagesOf.set(table, [...(this.#pagesOf.get(table) ?? []), page]);
    this.#tell = tell;
  }

  /** What comes before is part of the first files. */
  start(): void {
    this.#started = true;
  }

  note(written: Written): void {
    if (!this.#started) return;
    const now = this.#later();
    for (const [collection, owners] of written)
      for (const page of this.#pagesOf.get(collection) ?? [])
        for (const owner of owners) {
          this.#changes.set(`${page}/${owner}`, now);
          this.#untold.add(owner);
        }
    if (this.#untold.size) this.#timer ??= setTimeout(() => void this.#tellAll(), TOLD_AFTER_MS);
  }

  /** The platform's records are seen in all enterprises. */
  lastOf(page: string, enterpriseId: number): string {
    const dates = [0, enterpriseId].map((owner) => this.#changes.get(`${page}/${owner}`) ?? this.#startedAt);
    return dates[0]! > dates[1]! ? dates[0]! : dates[1]!;
  }

  /** What has not been told yet follows at once, as the files outlive the server. */
  async stop(): Promise<void> {
    if (this.#untold.size) await this.#tellAll();
  }

  /** A clock can be set back, but devices overlook a change that seems older than what they hold. */
  #later(): string {
    const now = new Date().toISOString();
    this.#latest = now > this.#latest ? now : new Date(Date.parse(this.#latest) + 1).toISOString();
    return this.#latest;
  }

  async #tellAll(): Promise<void> {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    const owners = [...this.#untold];
    this.#untold = new Set();
    await this.#tell(owners);
  }
}
