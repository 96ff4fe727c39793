/*
 * Keeps bookmarks under prefixed keys in one of two engines: the browser's local storage or a
 * table in memory. Storage adds the prefix and does the filtering, while the engine only reads,
 * writes and removes by full key. The methods are async so that a storage on a server can take the
 * same place, and callers can treat both alike.
 */
import type { MapBookmark } from '../../../../domain/maps/map-bookmark.ts';
import { page } from '../page-state.ts';
import { forget, keys, store, stored, storedObject } from '../storage.ts';

/** The prefix of the bookmarks' keys in local storage. */
export const BOOKMARK_STORE = 'tavrin-bookmark-';

/** What didn't go through resolves to `undefined`. */
export interface BookmarkStorage {
  /** The bookmarks of the floor that is shown. */
  getAllItems(): Promise<MapBookmark[] | undefined>;
  setItem(id: string, record: MapBookmark): Promise<MapBookmark | undefined>;
  updateItem(id: string, record: MapBookmark): Promise<MapBookmark | undefined>;
  /** Null when there was no such record. */
  removeItem(id: string, record?: MapBookmark): Promise<MapBookmark | null | undefined>;
}

const randomLetter = () => String.fromCharCode(97 + Math.floor(Math.random() * 26));
/**
 * The time in hexadecimal follows the prefix: "k" at 1700000000000 gives "k18bcfe56800".
 */
export const unique = (prefix = randomLetter()): string => prefix + Date.now().toString(16);

/** A route changes the floor without storing it. */
export const shownFloor = (): string | null =>
  page.building ? page.thisGeoArea.floorToShow : (stored(keys.F_CURRENT_FLOOR_NAME) ?? null);

interface Engine {
  read(key: string): MapBookmark | undefined;
  write(key: string, record: MapBookmark): void;
  remove(key: string): void;
  keys(): string[];
  /**
   * Whether getAllItems() should include the record now.
   */
  lists(record: MapBookmark): boolean;
}

const LocalStorage: Engine = {
  read: storedObject,
  write: store,
  remove: forget,
  // These are the keys of everything in local storage. The prefix filter in getAllItems() picks
  // out the bookmarks.
  keys: () => Object.keys(localStorage),
  lists: ({ floor_name }) => floor_name === shownFloor(),
};

/**
 * Shared by every Storage that uses this engine, so only the prefixes keep their records apart.
 */
const table = new Map<string, MapBookmark>();
const GlobalStorage: Engine = {
  read: (key) => table.get(key),
  write: (key, record) => table.set(key, record),
  remove: (key) => table.delete(key),
  keys: () => [...table.keys()],
  lists: () => true,
};

export const engineType = { GLOBALSTORAGE: 2, LOCALSTORAGE: 3 } as const;
type EngineType = (typeof engineType)[keyof typeof engineType];

const createEngine = (type: EngineType) => (type === engineType.GLOBALSTORAGE ? GlobalStorage : LocalStorage);

/** Keeps bookmarks on the device, or for as long as the page is open. */
export class Storage implements BookmarkStorage {
  readonly #prefix: string;
  readonly #engine: Engine;

  /**
   * Takes a name and an engine type, or a type alone. With a type alone the prefix is made up, so
   * the new storage doesn't find records kept under another name.
   */
  constructor(nameOrType: string | EngineType, type: EngineType = engineType.LOCALSTORAGE) {
    const isNamed = typeof nameOrType === 'string';
    this.#prefix = isNamed ? nameOrType : unique();
    this.#engine = createEngine(isNamed ? type : nameOrType);
  }

  async getAllItems(): Promise<MapBookmark[]> {
    const own = this.#engine.keys().filter((key) => key.startsWith(this.#prefix));
    // A key that yields no record is skipped.
    return own.flatMap((key) => this.#engine.read(key) ?? []).filter((one) => this.#engine.lists(one));
  }
  async getItem(id: string): Promise<MapBookmark | null> {
    return this.#engine.read(this.#prefix + id) ?? null;
  }
  async setItem(id: string, record: MapBookmark): Promise<MapBookmark> {
    this.#engine.write(this.#prefix + id, record);
    return record;
  }
  updateItem(id: string, record: MapBookmark): Promise<MapBookmark> {
    return this.setItem(id, record);
  }
  async removeItem(id: string): Promise<MapBookmark | null> {
    // Read before it is removed, since the caller gets the old record back, or null when there was
    // none.
    const removed = await this.getItem(id);
    this.#engine.remove(this.#prefix + id);
    return removed;
  }
}
