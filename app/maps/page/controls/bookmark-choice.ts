import { session } from '../../../core/session/session.ts';
import { popups } from '../hooks.ts';
import { page } from '../page-state.ts';
import { apiBase, request } from '../requests.ts';
import { isOn, keys, store, stored } from '../storage.ts';
import { showAwaitedBookmarks } from './map-controls.ts';

/** The server's code for "no bookmarks yet". */
const NONE_YET = '9997';

async function bookmarkStorage(userId: string | undefined): Promise<'server' | 'local' | 'none'> {
  if (session.isGuest) return 'local';
  // Every device gets an id at sign-in, so the id alone doesn't tell a shared one.
  if (!userId || (stored(keys.DEVICE_ID) && isOn(keys.KIOSK_DEVICE))) return 'local';
  const query = new URLSearchParams({
    'enterprise.enterprise_id': String(
      page.building?.floorsData[0]?.enterprise.enterprise_id ?? session.selectedEnterpriseId,
    ),
    floor_name: stored(keys.F_CURRENT_FLOOR_NAME) ?? '',
    'user_profile.user_profile_id': userId,
    device_id: '',
  });
  try {
    const reply = await request(`${apiBase()}api/v1/tavrinbookmarks?${query}`);
    if (reply.status !== 400) return reply.ok ? 'server' : 'local';
    return ((await reply.json()) as { statusCode?: string }).statusCode === NONE_YET ? 'server' : 'none';
  } catch {
    // It keeps them on the device until the connection is back.
    return 'server';
  }
}

/** Bookmarks are kept on the server where it takes them, else on the device. */
export async function chooseBookmarkControl(): Promise<void> {
  const userId = session.me ? String(session.me) : undefined;
  store(keys.BOOKMARK_USER_ID, userId ?? null);
  if (!popups.createBookmarkControl) return;
  const storage = await bookmarkStorage(userId);
  if (storage === 'server') popups.createBookmarkControl();
  if (storage === 'local') popups.createLocalBookmarkControl?.();
  showAwaitedBookmarks();
}
