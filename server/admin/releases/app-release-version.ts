/*
 * Keeps a single app version record for the whole platform, with its page, its first values and a
 * PUT address that needs no id. Creating through the collection and writing through the route both
 * look the record up with `theRecord`, which takes a lock first, so two requests at once cannot
 * each find nothing and insert.
 */
import { appReleaseVersion } from '../../../domain/admin/releases/app-release-version.ts';
import { duplicate } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import { page } from '../../engine/pages/page.ts';
import { collection } from '../../engine/records/collection.ts';
import { changeRecord, createRecord } from '../../engine/records/write-records.ts';
import { seed } from '../../engine/seeds/seed.ts';
import type { Work } from '../../engine/work.ts';

/** Locked, so that there is never a second one. */
async function theRecord({ tx, records }: Work) {
  // The lock must come before the read. It is held until the transaction ends, and the same
  // transaction may take it again without blocking itself.
  await tx.query('select pg_advisory_xact_lock(hashtext($1))', [appReleaseVersion.path]);
  return records.first(appReleaseVersion, { all: [] });
}

export default [
  collection(appReleaseVersion, {
    scope: 'platform',
    access: { create: 'platform', change: 'platform', remove: 'nobody' },
    async beforeWrite({ work, before }) {
      // `before` is missing when a record is created, so changes pass without the lookup. A second
      // record is refused as a duplicate.
      if (!before && (await theRecord(work))) throw duplicate();
    },
  }),
  route('PUT', 'api/v1/appversion', {
    async handle(work, { body }) {
      const versions = work.server.collection(appReleaseVersion.path)!;
      const stored = await theRecord(work);
      // The first PUT creates the record, later ones change it. Both go through the collection,
      // whose access settings name the platform for either.
      return stored ? changeRecord(versions, stored._id, body, [], work) : createRecord(versions, body, [], work);
    },
  }),
  page('APP_RELEASE_VERSION', {
    names: { en: 'App release version', hd: 'ऐप रिलीज़ संस्करण', sp: 'Versión de la aplicación', te: 'యాప్ విడుదల వెర్షన్' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/appreleaseversion',
    tables: ['appversion'],
    searchFields: false,
    access: { platform: ['VIEW', 'EDIT'] },
    places: [{ menu: 'SETTINGS', icon: 'mobile-screen', order: 95 }],
  }),
  seed('app release version', 30, async ({ add, enterprise }) => {
    await add(appReleaseVersion, {
      enterprise: enterprise(0),
      app_version: '2.3.0',
      ios_version: '2.3.0',
      android_version: '2.3.1',
      ios_url: 'https://apps.example.org/ios',
      android_url: 'https://apps.example.org/android',
      header_message: 'A new version is ready',
      ios_message: 'Update to make calls from your groups.',
      android_message: 'Update to make calls from your groups, and to keep them going with the screen off.',
      ios_maintenance_mode: false,
      android_maintenance_mode: false,
      is_clear_force_update: false,
      is_force_update: false,
    } as object);
  }),
];
