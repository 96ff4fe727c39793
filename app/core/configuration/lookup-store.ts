/** The local document store "lookupcodes": one document for each enterprise, replaced whole. */
interface LookupDocument {
  readonly _id: string;
  readonly lookupcodes: readonly object[];
}

const open = (): Promise<IDBDatabase> =>
  new Promise((resolve, reject) => {
    const request = indexedDB.open('lookupcodes', 1);
    request.onupgradeneeded = () => request.result.createObjectStore('documents', { keyPath: '_id' });
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

export async function putLookupCodes(document: LookupDocument): Promise<void> {
  const database = await open();
  try {
    await new Promise<void>((resolve, reject) => {
      const change = database.transaction('documents', 'readwrite');
      change.objectStore('documents').put(document);
      change.oncomplete = () => resolve();
      change.onerror = () => reject(change.error);
    });
  } finally {
    database.close();
  }
}
