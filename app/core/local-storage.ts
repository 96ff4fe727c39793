import type { PageKey } from '../../domain/constants/storage-keys.ts';

let isReplaced = false;

/** For a window whose session was replaced in another tab: what it still receives belongs to the old one. */
export const stopStoring = (): void => void (isReplaced = true);

/** The web view's key-value storage, which holds texts only. */
export const LocalStorageUtils = {
  /** Objects and lists are kept as their JSON text, everything else as its text. */
  storeValue(key: string, value: unknown): void {
    if (!isReplaced)
      localStorage.setItem(key, value !== null && typeof value === 'object' ? JSON.stringify(value) : String(value));
  },
  getValue(key: PageKey): string | null {
    return localStorage.getItem(key);
  },
  hasValue(key: PageKey): boolean {
    return !!localStorage.getItem(key);
  },
  removeValue(key: string): void {
    if (!isReplaced) localStorage.removeItem(key);
  },
};

/** The stored text; nothing when there is none, and for the texts "null" and "undefined", which mean the same. */
export function stored(key: PageKey): string | undefined {
  const text = localStorage.getItem(key);
  return text === null || text === '' || text === 'null' || text === 'undefined' ? undefined : text;
}

/** The stored object, or nothing when there is none that can be read. */
export function storedObject<T>(key: PageKey): T | undefined {
  const text = stored(key);
  if (text === undefined) return undefined;
  try {
    return JSON.parse(text) as T;
  } catch {
    return undefined;
  }
}
