import { Injectable } from '@angular/core';

const VALUES = 'values';

/** Key-value storage that outlasts a sign-out, for what belongs to the device rather than to the session. */
@Injectable({ providedIn: 'root' })
export class DeviceStorage {
  get(key: string): Promise<string | undefined> {
    return this.#run('readonly', (values) => values.get(key));
  }
  async set(key: string, value: string): Promise<void> {
    await this.#run('readwrite', (values) => values.put(value, key));
  }
  async remove(key: string): Promise<void> {
    await this.#run('readwrite', (values) => values.delete(key));
  }

  async #run<T>(mode: IDBTransactionMode, ask: (values: IDBObjectStore) => IDBRequest): Promise<T> {
    const database = await new Promise<IDBDatabase>((resolve, reject) => {
      const request = indexedDB.open('device', 1);
      request.onupgradeneeded = () => request.result.createObjectStore(VALUES);
      request.onerror = () => reject(request.error);
      request.onsuccess = () => resolve(request.result);
    });
    try {
      const transaction = database.transaction(VALUES, mode);
      const request = ask(transaction.objectStore(VALUES));
      return await new Promise((resolve, reject) => {
        transaction.oncomplete = () => resolve(request.result as T);
        transaction.onabort = () => reject(transaction.error);
      });
    } finally {
      database.close();
    }
  }
}
