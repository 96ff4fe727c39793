/*
 * Registers the record that holds an enterprise's default UI settings, the admin page to edit it
 * and one lookup list. A hook before each write copies values to the second place where readers
 * look for them. Two more hooks deal with guests: one follows writes to the settings themselves,
 * the other follows writes to the enterprise. Both end in the same step, which cuts the open
 * connections of that enterprise's guests once the work is committed.
 */
import {
  type DefaultUiSettings,
  defaultUiSettings,
  firstUiSettings,
  isOwnRoute,
  type StartPage,
} from '../../../domain/admin/tenants/default-ui-settings.ts';
import { type Enterprise, enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { takesGuests } from '../../../domain/admin/tenants/guest-entry.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { lookups } from '../../engine/lookups/lookups.ts';
import { page } from '../../engine/pages/page.ts';
import { collection } from '../../engine/records/collection.ts';
import type { BeforeWrite, OtherWritten } from '../../engine/records/hooks.ts';
import { GUEST_ROLE } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { uiSettingsOf } from './guest-entry.ts';

/** Some readers find a value in another place than the editor keeps it. */
function follow({ draft, work, before }: BeforeWrite<DefaultUiSettings>): void {
  // Copied when theme settings come with the write and their header colour differs from the stored
  // one, so an unrelated theme change leaves the copy alone. An emptied colour falls back to the
  // first settings' colour.
  const header = draft.theme_settings?.['header_bg_color'];
  if (draft.theme_settings && header !== before?.theme_settings['header_bg_color'])
    draft.header_bg_color = header || firstUiSettings.header_bg_color;
  const { background_image_path: folder, background_image_name: file } = draft;
  // Folder 'a/b' and file 'c.png' give 'a/b/c.png'. An empty name empties the joined path as well,
  // while a draft without a name leaves it untouched.
  if (file !== undefined) draft.enterpriseBackgroundImage = file && `${folder}/${file}`;
  for (const visual of draft.visuals ?? []) visual.createdAt ??= work.now.toISOString();
}

/**
 * Routes get a leading slash before the filter sees them: 'home' becomes '/home', a missing route
 * becomes '/', and '/home' stays as it is.
 */
const startPages = ({ server }: Work): StartPage[] =>
  server.areas
    .all('page')
    .flatMap(({ page: page_name, route = '' }) => ({ page_name, route: route.replace(/^(?!\/)/, '/') }))
    .filter(({ route }) => isOwnRoute(route));

/** Their sessions end by themselves; what is sent to open connections would still reach them. */
async function disconnectGuests(work: Work, enterpriseId: number): Promise<void> {
  const guests = await work.records.find(userProfile, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseId },
      { path: 'user_role.lookup_name', is: GUEST_ROLE },
    ],
  });
  work.afterCommit(() => work.server.sockets.disconnect(guests.map(({ _id }) => _id)));
}

/** An enterprise that becomes private is closed to guests, as one that is private from its first day. */
async function closeToGuests({ record, before, core, work }: OtherWritten): Promise<void> {
  const isPrivate = (one?: object) => !!(one as Enterprise | undefined)?.is_predefined;
  // Passes just the change from open to private. Writes to other collections, new enterprises and
  // ones that were private already stop here.
  if (core.path !== enterprise.path || !before || isPrivate(before) || !isPrivate(record)) return;
  const settings = await uiSettingsOf(work, record._id);
  if (!settings || !takesGuests(settings)) return;
  const guest_user_settings = { is_guest_user_enabled: false, is_guest_user_link_enable: false };
  await work.records.update(defaultUiSettings, settings._id, { guest_user_settings });
  await disconnectGuests(work, record._id);
}

export default [
  collection(defaultUiSettings, {
    scope: 'settings',
    deep: [
      'theme_settings',
      'menu_display_settings',
      'homeScreen',
      'home_screen',
      'kiosk_screen',
      'screens',
      'guest_user_settings',
      'general_settings',
      'map_settings',
      'footer_menu_info',
    ],
    // A copy, because these defaults have nested groups: changing them in one new record would
    // otherwise change them for the next.
    defaults: () => structuredClone(firstUiSettings),
    beforeWrite: follow,
    async afterWrite({ record: settings, work, before }) {
      // Compares both states, so saving settings that were closed to guests before disconnects
      // nobody.
      if (!takesGuests(settings) && takesGuests(before))
        await disconnectGuests(work, settings.enterprise.enterprise_id);
    },
    otherWritten: closeToGuests,
    reads: { startpages: { right: 'VIEW', run: async ({ work }) => startPages(work) } },
    // The published file holds the same, and the visitor screen reads the record itself.
    access: { read: 'guests' },
  }),
  page('DEFAULT_UI_SETTINGS', {
    names: { en: 'Default UI settings', hd: 'डिफ़ॉल्ट यूआई सेटिंग्स', sp: 'Ajustes de la interfaz', te: 'డిఫాల్ట్ UI సెట్టింగ్‌లు' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/admin/defaultuisettings',
    tables: ['defaultuisettings'],
    searchFields: false,
    settings: { sync_settings: { is_enabled: true, is_publishable: true } },
    access: { admin: ['VIEW', 'EDIT'] },
    places: [{ menu: 'SETTINGS', icon: 'palette', order: 5 }],
  }),
  ...lookups('CORE_FEATURES_MANAGER', {}, { SCREEN_SAVER_DEVICE_TYPES: ['Kiosk'] }),
];
