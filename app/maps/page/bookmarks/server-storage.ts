import { formPairs, type MapBookmark } from '../../../../domain/maps/map-bookmark.ts';
import { session } from '../../../core/session/session.ts';
import { whileBusy } from '../app-window.ts';
import { page } from '../page-state.ts';
import { apiBase, request } from '../requests.ts';
import { Bookmarks } from './bookmark-control.ts';
import { BOOKMARK_STORE, shownFloor, Storage, type BookmarkStorage } from './bookmark-storage.ts';

/** Each record that is saved is also copied to the device. */
const copies = new Storage(BOOKMARK_STORE);
/** What was changed without a connection, until the server has it. */
const unsent = new Storage('tavrin-unsent-bookmark-');
/** What the server listed last. */
let listed: readonly MapBookmark[] = [];

const collection = () => `${apiBase()}api/v1/tavrinbookmarks`;
/** Nothing without a connection. */
const ask = (...asked: Parameters<typeof request>) => whileBusy(request(...asked).catch(() => undefined));

const isOwn = ({ user_profile }: MapBookmark) => Number(user_profile.user_profile_id) === session.me;
/** A record that was saved without a connection has one once it was sent. */
const serverId = ({ id, _id }: MapBookmark) => _id ?? listed.find((one) => one.id === id)?._id;

function send(record: MapBookmark): Promise<Response | undefined> {
  const id = serverId(record);
  const address = id ? `${collection()}/${id}` : collection();
  if (record.is_deleted) return ask(address, { method: 'DELETE' });
  return ask(address, { method: id ? 'PUT' : 'POST', body: new URLSearchParams(formPairs(record)) });
}

async function sendUnsent(): Promise<void> {
  for (const record of (await unsent.getAllItems()).filter(isOwn)) {
    const reply = await send(record);
    if (!reply) return;
    // It may have been removed elsewhere.
    if (reply.ok || reply.status === 404) await unsent.removeItem(record.id);
  }
}

/** The server's record, or the given one while it waits for a connection. */
async function change(record: MapBookmark): Promise<MapBookmark | undefined> {
  const reply = await send(record);
  if (reply) return reply.ok ? (reply.json() as Promise<MapBookmark>) : undefined;
  return unsent.setItem(record.id, record);
}

/** What is known of this floor without a connection. */
async function known(): Promise<MapBookmark[]> {
  window.addEventListener('online', reload);
  const here = listed.filter(({ floor_name }) => floor_name === shownFloor());
  const own = [...here, ...(await copies.getAllItems()), ...(await unsent.getAllItems())].filter(isOwn);
  return [...new Map(own.map((one) => [one.id, one])).values()].filter(({ is_deleted }) => !is_deleted);
}

function reload(): void {
  if (page.controlBookmark instanceof Bookmarks) void page.controlBookmark.reload();
}

const serverStorage: BookmarkStorage = {
  setItem: (id, record) => copies.setItem(id, record).then(change),
  updateItem: (id, record) => copies.updateItem(id, record).then(change),
  async removeItem(id, record) {
    await copies.removeItem(id);
    const _id = serverId(record!);
    // The server never had it.
    if (!_id) return unsent.removeItem(id);
    const removed = await change({ ...record!, _id, is_deleted: true });
    if (removed) listed = listed.filter((one) => one.id !== id);
    return removed;
  },
  async getAllItems() {
    await sendUnsent();
    const query = new URLSearchParams({
      'enterprise.enterprise_id': String(session.selectedEnterpriseId),
      floor_name: shownFloor() ?? '',
      'user_profile.user_profile_id': String(session.me || null),
      device_id: '',
    });
    const reply = await ask(`${collection()}?${query}`);
    if (!reply) return known();
    if (!reply.ok) return undefined;
    const records = (await reply.json()) as MapBookmark[];
    listed = records;
    return records;
  },
};

export function createBookmarkControl(): void {
  page.controlBookmark = new Bookmarks({ position: 'topright', storage: serverStorage });
}

export function createLocalBookmarkControl(): void {
  page.controlBookmark = new Bookmarks({ position: 'topright' });
}
