import { inject, Injectable } from '@angular/core';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import type { CoreOf } from '../../../domain/records/record-core.ts';
import { AuthService } from './auth-service.ts';
import { queryText, type QueryPart } from './query-text.ts';

/** The files of a record, by the part that carries them; an empty text or nothing keeps the stored one. */
export type RecordFiles = Readonly<Record<string, Blob | readonly (Blob | '' | undefined)[] | '' | undefined>>;

/** The REST client of one collection. */
export class CollectionClient<T extends object> {
  readonly #core: CoreOf<T>;
  readonly #rest: AuthService;

  constructor(core: CoreOf<T>, rest: AuthService) {
    this.#core = core;
    this.#rest = rest;
  }

  list(query: readonly QueryPart[], force = false, seconds?: number): Promise<ListReply<T>> {
    return this.#read(`?${queryText([['type', 'list'], ...query])}`, force, seconds);
  }
  pick<Option = { ID: number; NAME: string }>(query: readonly QueryPart[] = [], force = false): Promise<Option[]> {
    return this.#read(`?${queryText([['type', 'drop'], ...query])}`, force);
  }
  /** A named read (`?type=`) of the collection. */
  special<Reply>(type: string, query: readonly QueryPart[] = [], force = false): Promise<Reply> {
    return this.#read(`?${queryText([['type', type], ...query])}`, force);
  }
  get(id: number | string, query: readonly QueryPart[] = [], force = false): Promise<T> {
    const text = queryText(query);
    return this.#read(`/${id}${text && `?${text}`}`, force);
  }

  create(record: object, files?: RecordFiles): Promise<T> {
    return this.#rest.write<T>('POST', this.#path(), this.#body(record, files), { adds: true });
  }
  /** For those who have found none. Where a creation replaces the record, it is refused if somebody has made one since. */
  createFirst(record: object, files?: RecordFiles): Promise<T> {
    return this.create({ ...record, updatedAt: null }, files);
  }
  /**
   * Fields that the record does not name keep their stored values. With the `updatedAt` that was `seen`, the server
   * refuses what somebody else has changed since.
   */
  update(id: number | string, record: object, files?: RecordFiles, seen?: string): Promise<T> {
    return this.#rest.write<T>('PUT', this.#path(`/${id}`), this.#body(record, files), { seen });
  }
  patch(id: number | string, changes: object, seen?: string): Promise<T> {
    return this.#rest.write<T>('PATCH', this.#path(`/${id}`), changes, { seen });
  }
  /** `seen` as for an update. */
  remove(id: number | string, seen?: string): Promise<{ _id: number }> {
    return this.#rest.write('DELETE', this.#path(`/${id}`), undefined, { seen });
  }
  /** A named action (`?action=`) on a record or on the collection; `seen` as for an update. */
  run<Reply>(action: string, body: object = {}, id?: number | string, seen?: string): Promise<Reply> {
    return id === undefined
      ? this.#rest.write<Reply>('POST', this.#path(`?action=${action}`), body)
      : this.#rest.write<Reply>('PATCH', this.#path(`/${id}?action=${action}`), body, { seen });
  }

  #path(rest = ''): string {
    return `api/v1/${this.#core.path}${rest}`;
  }

  #read<Reply>(rest: string, force: boolean, seconds?: number): Promise<Reply> {
    return this.#rest.read<Reply>(this.#path(rest), { fresh: force, seconds });
  }

  #body(record: object, files: RecordFiles | undefined): object {
    if (!files) return record;
    const form = new FormData();
    form.append(this.#core.json ?? `${this.#core.path}Data`, JSON.stringify(record));
    for (const [part, value] of Object.entries(files))
      for (const file of Array.isArray(value)
        ? (value as readonly (Blob | '' | undefined)[])
        : [value as Blob | '' | undefined])
        form.append(part, file ?? '');
    return form;
  }
}

/** Hands out the client of a collection; all who ask for the same one share it. */
@Injectable({ providedIn: 'root' })
export class Collections {
  readonly #rest = inject(AuthService);
  readonly #clients = new Map<string, CollectionClient<never>>();

  of<T extends object>(core: CoreOf<T>): CollectionClient<T> {
    let client = this.#clients.get(core.path) as CollectionClient<T> | undefined;
    if (!client)
      this.#clients.set(core.path, (client = new CollectionClient(core, this.#rest)) as CollectionClient<never>);
    return client;
  }
}
