import type { Page } from '../pages/page.ts';
import type { AnyCollection } from '../records/collection.ts';
import { EVERY_ENTERPRISE, type Written } from './publisher.ts';

/** Changes are debounced. */
const TOLD_AFTER_MS = 2000;

/**
 * When each page's records last changed. Devices compare it with their copy, so a date that is too late only costs a
 * read; after a restart all pages count as changed.
 */
export class PageChanges {
  readonly #startedAt = new Date().toISOString();
  readonly #pagesOf = new Map<string, Set<string>>();
  readonly #changes = new Map<string, string>();
  readonly #tell: (enterprises: readonly number[]) => Promise<void>;
  #latest = this.#startedAt;
  #started = false;
  #untold = new Set<number>();
  #timer?: ReturnType<typeof setTimeout>;

  constructor(
    pages: readonly Page[],
    collections: readonly Pick<AnyCollection, 'core' | 'follows'>[],
    tell: (enterprises: readonly number[]) => Promise<void>,
  ) {
    const shows = (page: string, path: string) => this.#pagesOf.set(path, new Set(this.#pagesOf.get(path)).add(page));
    for (const { page, tables } of pages) for (const table of tables) shows(page, table);
    // The tables that a page names needn't be all: a view is named in place of what it shows.
    for (const { core, follows = [] } of collections)
      if (core.page) for (const { path } of [core, ...follows]) shows(core.page, path);
    this.#tell = tell;
  }

  /** Earlier changes are already in the initial files. */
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

  lastOf(page: string, enterpriseId: number): string {
    const dates = [EVERY_ENTERPRISE, enterpriseId].map(
      (owner) => this.#changes.get(`${page}/${owner}`) ?? this.#startedAt,
    );
    return dates[0]! > dates[1]! ? dates[0]! : dates[1]!;
  }

  /** Flushes pending changes, since the files outlive the server. */
  async stop(): Promise<void> {
    if (this.#untold.size) await this.#tellAll();
  }

  /** Kept monotonic: devices ignore a change that seems older than their copy. */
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
