import { Injectable } from '@angular/core';
import type { RecordFiles } from '../rest/collections.ts';

/** A create request that has not reached the server yet. */
export interface OutboxEntry {
  readonly id: string;
  /** The profile and the enterprise of the session that wrote it. */
  readonly author: string;
  readonly path: string;
  /** The multipart part that carries the record. */
  readonly json?: string;
  readonly lane: string;
  /** Milliseconds; rises with each entry. */
  readonly order: number;
  readonly record: object;
  readonly files?: RecordFiles;
  readonly shown?: unknown;
  /** The server's refusal. Such an entry is not sent again until its author asks. */
  readonly failure?: string;
}

const ENTRIES = 'entries';

/** The outbox's entries in IndexedDB, which takes files and outlasts a sign-out. */
@Injectable({ providedIn: 'root' })
export class OutboxStore {
  #database?: Promise<IDBDatabase>;

  all(): Promise<OutboxEntry[]> {
    return this.#run('readonly', (entries) => entries.getAll());
  }
  async put(entry: OutboxEntry): Promise<void> {
    await this.#run('readwrite', (entries) => entries.put(entry));
  }
  async remove(id: string): Promise<void> {
    await this.#run('readwrite', (entries) => entries.delete(id));
  }

  async #run<T>(mode: IDBTransactionMode, ask: (entries: IDBObjectStore) => IDBRequest): Promise<T> {
    const transaction = (await this.#open()).transaction(ENTRIES, mode);
    const request = ask(transaction.objectStore(ENTRIES));
    return new Promise((resolve, reject) => {
      transaction.oncomplete = () => resolve(request.result as T);
      transaction.onabort = () => reject(transaction.error);
    });
  }

  #open(): Promise<IDBDatabase> {
    return (this.#database ??= new Promise((resolve, reject) => {
      const request = indexedDB.open('outbox', 1);
      request.onupgradeneeded = () => request.result.createObjectStore(ENTRIES, { keyPath: 'id' });
      request.onerror = () => reject(request.error);
      request.onsuccess = () => {
        request.result.onclose = () => (this.#database = undefined);
        resolve(request.result);
      };
    }));
  }
}
