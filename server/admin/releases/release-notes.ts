/*
 * Sets up the release notes: their collection, sorted with the newest first, the page on which
 * admins write and external users read them, and sample notes for five enterprises. Notes can be
 * changed but not removed.
 */
import { releaseNote } from '../../../domain/admin/releases/release-note.ts';
import { page } from '../../engine/pages/page.ts';
import { collection } from '../../engine/records/collection.ts';
import { seed } from '../../engine/seeds/seed.ts';

/**
 * Whatever follows the lead in a row becomes the list of changes, so a row can hold any number of
 * them.
 */
const NOTES: readonly [release: string, daysAgo: number, lead: string, ...changes: string[]][] = [
  ['2.1', 96, 'Events come to the calendar.', 'See a month at a glance', 'Register with one tap'],
  ['2.2', 51, 'Write without a connection.', 'Posts and comments wait until you are online again', 'A dark mode'],
  ['2.3', 9, 'Call from any group.', 'Voice and video calls with all members', 'Missed calls show in your chats'],
];

export default [
  collection(releaseNote, { scope: 'settings', sort: 'createdAt$-1', access: { remove: 'nobody' } }),
  page('RELEASE_NOTES', {
    names: { en: 'Release notes', hd: 'रिलीज़ नोट्स', sp: 'Notas de la versión', te: 'విడుదల గమనికలు' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/releasenotes/list',
    tables: ['releasenotes'],
    searchFields: false,
    access: { admin: ['CREATE', 'EDIT'], external: ['VIEW'] },
    places: [{ menu: 'PROFILE_MENU', icon: 'scroll', order: 60 }],
  }),
  seed('release notes', 30, async ({ addAll, enterprise, daysFromNow }) => {
    // Three notes for each of five enterprises make 15 records. `createdAt` is set by hand because
    // the collection sorts by it: 2.3, nine days old, comes before 2.1 with its 96 days.
    await addAll(
      releaseNote,
      [0, 1, 2, 3, 4].flatMap((id) =>
        NOTES.map(([release_number, daysAgo, lead, ...changes]) => ({
          enterprise: enterprise(id),
          release_number,
          release_note: `<p><strong>${lead}</strong></p><ul>${changes.map((one) => `<li>${one}</li>`).join('')}</ul>`,
          createdAt: daysFromNow(-daysAgo, 9),
        })),
      ),
    );
  }),
];
