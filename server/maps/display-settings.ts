/*
 * Holds, for each enterprise, the settings that decide which fields the map shows for a table.
 * Records come from missingDisplaySettings, through the two seeds or when a member is added,
 * because the collection lets nobody create or remove them. An edit passes through beforeWrite,
 * which resolves the page and table and regroups the fields; the publication then writes the
 * selected ones to the enterprise's file.
 */
import { enterprise } from '../../domain/admin/tenants/enterprise.ts';
import {
  baseTableOf,
  DISPLAY_SETTINGS_FILE,
  displayToMapSetting,
  settingsOf,
} from '../../domain/maps/display-to-map-setting.ts';
import { storedPage } from '../admin/config/stored-page.ts';
import { page } from '../engine/pages/page.ts';
import { publication } from '../engine/publisher/publication.ts';
import { collection } from '../engine/records/collection.ts';
import { seed } from '../engine/seeds/seed.ts';
import { missingDisplaySettings } from './first-display-settings.ts';

/**
 * Used for two seeds with different orders. The later one adds records only for enterprises that
 * have none yet, because missingDisplaySettings returns an empty list for the others.
 */
const forAllEnterprises = (name: string, order: number) =>
  seed(name, order, async ({ work, addAll }) => {
    // The empty list sets no condition, so this reads the enterprises without a filter.
    const all = await work.records.find(enterprise, { all: [] });
    const missing = await Promise.all(
      all.map(({ _id, enterprise_name, short_name }) =>
        missingDisplaySettings(work, { enterprise_id: _id, enterprise_name, short_name }),
      ),
    );
    await addAll(displayToMapSetting, missing.flat());
  });

export default [
  collection(displayToMapSetting, {
    scope: 'settings',
    access: { create: 'nobody', remove: 'nobody' },
    sort: 'application.lookup_name$1',
    async beforeWrite({ draft, work, before }) {
      // The draft lies over the stored record, so a change that sends only settings still has a
      // page and a table to resolve.
      const { page: sent, base_table } = { ...before, ...draft };
      // The enterprise is taken from the stored record, not from what was sent.
      Object.assign(draft, await storedPage(work, before!.enterprise.enterprise_id, sent, base_table));
      // A change without settings leaves the stored list alone. Otherwise settingsOf gets the
      // unselected fields first and the selected ones second, each group in the order in which it
      // was sent.
      const fields = draft.settings;
      if (fields)
        draft.settings = settingsOf(
          fields.filter((one) => !one.is_selected),
          fields.filter((one) => one.is_selected),
        );
    },
    // Gives an enterprise its settings along with a new member; if it has some already, the loop
    // has nothing to insert.
    async memberAdded({ profile, work }) {
      for (const first of await missingDisplaySettings(work, profile.enterprise))
        await work.records.insert(displayToMapSetting, first);
    },
  }),
  page('DISPLAY_TO_MAP_SETTINGS', {
    names: { en: 'Map settings', hd: 'नक्शे की सेटिंग्स', sp: 'Ajustes del mapa', te: 'మ్యాప్ సెట్టింగ్‌లు' },
    application: 'FACILITIES',
    route: '/configoptions/displaytomapsettings',
    tables: ['displaytomapsettings'],
    folder: 'displaytomapsettings',
    searchFields: false,
    access: { admin: ['VIEW', 'EDIT'] },
    places: [{ menu: 'SETTINGS', icon: 'map-location-dot', order: 72 }],
  }),
  // The popup shows every field that it finds in the file.
  publication('display to map settings', {
    from: [displayToMapSetting.path],
    // A record whose fields are all unselected is still written, with an empty settings list.
    async files({ records }, enterpriseId) {
      const own = { path: 'enterprise.enterprise_id', is: enterpriseId };
      const all = await records.find(displayToMapSetting, own, { sort: '_id$1' });
      return {
        [DISPLAY_SETTINGS_FILE]: all.map((one) => ({
          _id: one._id,
          enterprise: one.enterprise,
          application: one.application,
          page: one.page,
          base_table: baseTableOf(one.base_table),
          settings: one.settings.filter(({ is_selected }) => is_selected),
        })),
      };
    },
  }),
  forAllEnterprises('display to map settings', 18),
  forAllEnterprises('demo display to map settings', 30),
];
