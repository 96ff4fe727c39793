import { computed, DestroyRef, inject, Injectable, signal, type Signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom, map, Subject, type Observable } from 'rxjs';
import type { CoreOf } from '../../../domain/records/record-core.ts';
import { ConnectionService } from '../connection.ts';
import { LoggerService } from '../logger.ts';
import { parseApiError } from '../rest/api-error.ts';
import { AuthService } from '../rest/auth-service.ts';
import { CollectionClient, type RecordFiles } from '../rest/collections.ts';
import { session } from '../session/session.ts';
import { OutboxStore, type OutboxEntry } from './outbox-store.ts';

export interface Waiting<Body = object, Shown = unknown> {
  readonly id: string;
  readonly record: Body;
  readonly shown: Shown;
  readonly lane: string;
  readonly writtenAt: string;
  /** A local URL for the file of each part. */
  readonly urls: Readonly<Record<string, string | undefined>>;
  readonly state: 'waiting' | 'sending' | 'refused';
  readonly failure?: string;
}

export interface Parcel<Shown> {
  readonly files?: RecordFiles;
  /** Entries of one lane reach the server in the order written; lanes don't wait for each other. */
  readonly lane?: string | number;
  /** Kept for the placeholder, and never sent. */
  readonly shown?: Shown;
}

/** The outbox's entries for one collection. */
export interface OutboxQueue<T, Body, Shown> {
  /** The signed-in person's, oldest first. */
  readonly waiting: Signal<Waiting<Body, Shown>[]>;
  /** Emits just before the entry leaves `waiting`, also when another tab has sent it. */
  readonly sent: Observable<{ id: string; stored: T; shown: Shown }>;
  /** Returns the entry's id at once. A refused entry stays until it is retried or discarded. */
  add(record: Body, parcel?: Parcel<Shown>): string;
  /** For forms: the stored record, or nothing when it has to wait. A refusal is thrown, and nothing is kept. */
  submit(record: Body, parcel?: Parcel<Shown>): Promise<T | undefined>;
  /** Changes what waits. False when it is too late, because the entry is on its way or has gone. */
  revise(id: string, changes: Partial<Body>, files?: RecordFiles): boolean;
  retry(id: string): void;
  discard(id: string): boolean;
}

interface Sent {
  readonly id: string;
  readonly path: string;
  readonly author: string;
  readonly stored: unknown;
  readonly shown: unknown;
}

const RETRY_MS = 3000;
/** No connection, an expired session, or a server that is busy or restarting. */
const TEMPORARY = [0, 401, 408, 429, 502, 503, 504];
/** An entry that keeps crashing the server must not block its lane for good. */
const MOST_SERVER_ERRORS = 3;

const newId = () => [...crypto.getRandomValues(new Uint32Array(4))].map((part) => part.toString(36)).join('');
const laneOf = ({ path, lane }: OutboxEntry) => `${path}/${lane}`;

/**
 * Keeps new records until the server has them. Each carries a random id, by which the server recognises a repeat whose
 * first reply was lost.
 */
@Injectable({ providedIn: 'root' })
export class Outbox {
  readonly #store = inject(OutboxStore);
  readonly #rest = inject(AuthService);
  readonly #logger = inject(LoggerService);
  readonly #tabs = new BroadcastChannel('outbox');
  readonly #entries = signal<readonly OutboxEntry[]>([]);
  readonly #sending = signal<readonly string[]>([]);
  readonly #online = signal(navigator.onLine !== false);
  readonly #sent = new Subject<Sent>();
  /** Emits a lane each time that it stops, empty or not. */
  readonly #stopped = new Subject<string>();
  readonly #running = new Set<string>();
  /** Entries that the store could not take: they last as long as this tab. */
  readonly #unsaved = new Set<string>();
  readonly #serverErrors = new Map<string, number>();
  readonly #urls = new Map<string, Waiting['urls']>();
  /** Store operations run one after the other, and a read counts only if nothing changed meanwhile. */
  #storing: Promise<void> = Promise.resolve();
  #changes = 0;
  #isLoaded = false;
  #timer?: ReturnType<typeof setTimeout>;

  readonly online = this.#online.asReadonly();

  constructor() {
    inject(ConnectionService)
      .monitor()
      .pipe(takeUntilDestroyed())
      .subscribe((online) => {
        this.#online.set(online);
        this.#flush();
      });
    this.#tabs.onmessage = ({ data }: MessageEvent<Sent | null>) => {
      if (data) this.#sent.next(data);
      void this.#load().then(() => this.#flushLater());
    };
    inject(DestroyRef).onDestroy(() => {
      this.#online.set(false);
      clearTimeout(this.#timer);
      this.#tabs.close();
    });
    void this.#load().then(() => this.#flush());
  }

  of<T extends object, Body extends object = Partial<T>, Shown = undefined>(
    core: CoreOf<T>,
    idField: `offline_${string}_id`,
  ): OutboxQueue<T, Body, Shown> {
    const add = (record: Body, { files, lane = '', shown }: Parcel<Shown> = {}): string => {
      const id = newId();
      const order = Math.max(Date.now(), (this.#entries().at(-1)?.order ?? 0) + 1);
      const { path, json } = core;
      const place = { id, author: this.#author(), path, json, lane: String(lane), order };
      this.#put({ ...place, record: { ...record, [idField]: id }, files, shown });
      this.#flush(id);
      return id;
    };
    return {
      waiting: computed(() =>
        this.#own()
          .filter(({ path }) => path === core.path)
          .map((entry) => this.#waiting(entry) as Waiting<Body, Shown>),
      ),
      sent: this.#sent.pipe(
        filter(({ path, author }) => path === core.path && author === this.#author()),
        map(({ id, stored, shown }) => ({ id, stored: stored as T, shown: shown as Shown })),
      ),
      add,
      submit: (record, parcel) => this.#outcome(add(record, parcel)) as Promise<T | undefined>,
      revise: (id, changes, files) => this.#revise(id, changes, files),
      retry: (id) => this.retry(id),
      discard: (id) => this.discard(id),
    };
  }

  retry(id: string): void {
    this.#revise(id, {});
  }

  discard(id: string): boolean {
    if (!this.#idle(id)) return false;
    this.#remove(id);
    return true;
  }

  #revise(id: string, changes: object, files?: RecordFiles): boolean {
    const entry = this.#idle(id);
    if (!entry) return false;
    if (files) this.#releaseUrls(id);
    this.#serverErrors.delete(id);
    this.#put({ ...entry, record: { ...entry.record, ...changes }, files: files ?? entry.files, failure: undefined });
    this.#flush();
    return true;
  }

  async #outcome(id: string): Promise<unknown> {
    const lane = laneOf(this.#find(id)!);
    let result: unknown;
    const watch = this.#sent.subscribe((sent) => sent.id === id && (result = sent.stored));
    await (this.#running.has(lane) ? firstValueFrom(this.#stopped.pipe(filter((one) => one === lane))) : this.#storing);
    watch.unsubscribe();
    const failure = this.#find(id)?.failure;
    if (failure === undefined) return result;
    this.#remove(id);
    throw failure;
  }

  /** Empty unless the token that requests carry is the stored session's: another tab may have changed that. */
  #author(): string {
    if (session.token !== this.#rest.userToken) return '';
    return `${session.me}@${session.enterpriseId}`;
  }

  #own(): OutboxEntry[] {
    const author = this.#author();
    return this.#entries().filter((entry) => author && entry.author === author);
  }
  #due(): OutboxEntry[] {
    return this.#own().filter(({ failure }) => failure === undefined);
  }
  #find(id: string): OutboxEntry | undefined {
    return this.#entries().find((entry) => entry.id === id);
  }
  #idle(id: string): OutboxEntry | undefined {
    return this.#sending().includes(id) ? undefined : this.#find(id);
  }

  #flush(addedId?: string): void {
    if (!this.#online()) return;
    for (const lane of new Set(this.#due().map(laneOf))) if (!this.#running.has(lane)) void this.#run(lane, addedId);
  }

  #flushLater(): void {
    clearTimeout(this.#timer);
    if (this.#online() && this.#due().length) this.#timer = setTimeout(() => this.#flush(), RETRY_MS);
  }

  async #run(lane: string, addedId?: string): Promise<void> {
    const next = () => this.#due().find((entry) => laneOf(entry) === lane);
    this.#running.add(lane);
    // No other tab knows an entry that was just added: with nothing before it, it needn't wait for store and lock.
    const head = next()!;
    const early = this.#isLoaded && head.id === addedId ? this.#send(head) : true;
    const drain = async () => {
      if (!(await early)) return false;
      // Another tab may have sent or discarded entries while it held the lock.
      await this.#load();
      for (let entry = next(); entry; entry = next()) if (!(await this.#send(entry))) return false;
      return true;
    };
    try {
      // Locks exist on secure origins only; elsewhere the server's check for repeats has to do.
      const locked = () => (navigator.locks ? navigator.locks.request(`outbox ${lane}`, drain) : drain());
      while ((await locked()) && next());
    } finally {
      this.#running.delete(lane);
      this.#stopped.next(lane);
      this.#flushLater();
    }
  }

  /** False when the lane has to wait. */
  async #send(entry: OutboxEntry): Promise<boolean> {
    const { id, path, json, author, shown } = entry;
    this.#sending.update((ids) => [...ids, id]);
    try {
      const client = new CollectionClient({ path, json, display: '' }, this.#rest);
      const sent = { id, path, author, shown, stored: await client.create(entry.record, entry.files) };
      this.#sent.next(sent);
      this.#remove(id, sent);
      await this.#storing;
      return true;
    } catch (failure) {
      this.#logger.setLoggerError('Outbox', 'sendOfflinemessages', failure);
      if (this.#isTemporary(id, parseApiError(failure).status)) return false;
      this.#put({ ...entry, failure: String(failure) });
      return true;
    } finally {
      this.#sending.update((ids) => ids.filter((one) => one !== id));
    }
  }

  #isTemporary(id: string, status: number): boolean {
    if (status !== 500) return TEMPORARY.includes(status);
    this.#serverErrors.set(id, (this.#serverErrors.get(id) ?? 0) + 1);
    return this.#serverErrors.get(id)! < MOST_SERVER_ERRORS;
  }

  #put(entry: OutboxEntry): void {
    this.#show([...this.#entries().filter(({ id }) => id !== entry.id), entry]);
    this.#write(async () => {
      this.#unsaved.add(entry.id);
      await this.#store.put(entry);
      this.#unsaved.delete(entry.id);
    });
  }

  #remove(id: string, sent?: Sent): void {
    this.#show(this.#entries().filter((entry) => entry.id !== id));
    this.#write(() => this.#store.remove(id), sent);
  }

  #write(change: () => Promise<void>, sent: Sent | null = null): void {
    this.#changes++;
    void this.#queue('write', async () => {
      await change();
      this.#tabs.postMessage(sent);
    });
  }

  async #load(): Promise<void> {
    let outdated = false;
    const changes = this.#changes;
    await this.#queue('load', async () => {
      const kept = (await this.#store.all()).filter(({ id }) => !this.#unsaved.has(id));
      outdated = changes !== this.#changes;
      if (!outdated) this.#show([...kept, ...this.#entries().filter(({ id }) => this.#unsaved.has(id))]);
    });
    if (outdated) await this.#load();
    this.#isLoaded = true;
  }

  #queue(operation: string, step: () => Promise<void>): Promise<void> {
    const log = (error: unknown) => this.#logger.setLoggerError('Outbox', operation, error);
    return (this.#storing = this.#storing.then(step).catch(log));
  }

  #show(entries: OutboxEntry[]): void {
    for (const id of this.#urls.keys()) if (!entries.some((entry) => entry.id === id)) this.#releaseUrls(id);
    this.#entries.set(entries.sort((a, b) => a.order - b.order));
  }

  #waiting({ id, record, shown, lane, order, files = {}, failure }: OutboxEntry): Waiting {
    if (!this.#urls.has(id)) {
      const blobs = Object.entries(files).filter((part): part is [string, Blob] => part[1] instanceof Blob);
      this.#urls.set(id, Object.fromEntries(blobs.map(([part, file]) => [part, URL.createObjectURL(file)])));
    }
    const state = failure !== undefined ? 'refused' : this.#sending().includes(id) ? 'sending' : 'waiting';
    const writtenAt = new Date(order).toISOString();
    return { id, record, shown, lane, writtenAt, urls: this.#urls.get(id)!, state, failure };
  }

  #releaseUrls(id: string): void {
    for (const url of Object.values(this.#urls.get(id) ?? {})) URL.revokeObjectURL(url!);
    this.#urls.delete(id);
  }
}
