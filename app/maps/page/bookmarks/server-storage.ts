import { formPairs, type MapBookmark } from '../../../../domain/maps/map-bookmark.ts';
import { whileBusy } from '../app-window.ts';
import { page } from '../page-state.ts';
import { apiBase, request } from '../requests.ts';
import { keys, stored } from '../storage.ts';
import { Bookmarks } from './bookmark-control.ts';
import { BOOKMARK_STORE, shownFloor, Storage, type BookmarkStorage } from './bookmark-storage.ts';

const copies = new Storage(BOOKMARK_STORE);
/** What was saved without a connection, until the server has it. */
const unsent = new Storage('tavrin-unsent-bookmark-');
const collection = () => `${apiBase()}api/v1/tavrinbookmarks`;
/** Nothing without a connection. */
const ask = (...asked: Parameters<typeof request>) => whileBusy(request(...asked).catch(() => undefined));

async function send(method: 'POST' | 'PUT' | 'DELETE', record: MapBookmark): Promise<MapBookmark | undefined> {
  const address = method === 'POST' ? collection() : `${collection()}/${record._id}`;
  const body = method === 'DELETE' ? undefined : new URLSearchParams(formPairs(record));
  const reply = await ask(address, { method, body });
  return reply?.ok ? (reply.json() as Promise<MapBookmark>) : undefined;
}

const isOwn = ({ user_profile }: MapBookmark) => String(user_profile.user_profile_id) === stored(keys.LOG_IN_USER_ID);

async function sendUnsent(): Promise<void> {
  for (const record of (await unsent.getAllItems()).filter(isOwn))
    if (await send(record._id ? 'PUT' : 'POST', record)) await unsent.removeItem(record.id);
}

const deviceStorage: BookmarkStorage = {
  getAllItems: () => copies.getAllItems(),
  setItem: (id, record) => unsent.setItem(id, record).then(() => copies.setItem(id, record)),
  updateItem: (id, record) => unsent.updateItem(id, record).then(() => copies.updateItem(id, record)),
  removeItem: (id) => unsent.removeItem(id).then(() => copies.removeItem(id)),
};

/** Each record is also copied to the device, where the local control finds it when the connection is gone. */
const serverStorage: BookmarkStorage = {
  setItem: (id, record) => copies.setItem(id, record).then(() => send('POST', record)),
  updateItem: (id, record) => copies.updateItem(id, record).then(() => send('PUT', record)),
  removeItem: (id, record) => copies.removeItem(id).then(() => send('DELETE', record!)),
  async getAllItems() {
    await sendUnsent();
    const query = new URLSearchParams({
      'enterprise.enterprise_id': stored(keys.SELECTED_ENTERPRISE) ?? '',
      floor_name: shownFloor() ?? '',
      'user_profile.user_profile_id': stored(keys.LOG_IN_USER_ID) ?? 'null',
      device_id: '',
    });
    const reply = await ask(`${collection()}?${query}`);
    if (reply) return reply.ok ? (reply.json() as Promise<MapBookmark[]>) : undefined;
    replaceControl(deviceStorage);
    window.addEventListener('online', () => replaceControl(serverStorage), { once: true });
    return undefined;
  },
};

function replaceControl(storage: BookmarkStorage): void {
  const isShown = page.controlBookmark?.getContainer()?.isConnected;
  page.controlBookmark?.remove();
  page.controlBookmark = new Bookmarks({ position: 'topright', storage });
  if (isShown) page.controlBookmark.addTo(page.map);
}

export function createBookmarkControl(): void {
  page.controlBookmark = new Bookmarks({ position: 'topright', storage: serverStorage });
}

export function createLocalBookmarkControl(): void {
  page.controlBookmark = new Bookmarks({ position: 'topright' });
}
