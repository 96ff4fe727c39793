/*
 * Checks that `MapInputs.write` stores the popup columns and labels for a trip's map. The
 * surrounding services are replaced by stubs, while storage is the real `localStorage`: it carries
 * the settings and the handed-over address in, and the result out.
 */
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { mapKeys as keys } from '../../domain/maps/map-keys.ts';
import { ConfigurationService } from '../core/configuration/configuration-service.ts';
import { MapSettingsCopy } from '../core/configuration/map-settings-copy.ts';
import { PublishedFiles } from '../core/configuration/published-files.ts';
import { API_END_POINT } from '../core/environment.ts';
import { FacilitiesUiService } from '../facilities/index.ts';
import { MapInputs } from './map-inputs.ts';

afterEach(() => {
  TestBed.resetTestingModule();
  // Storage outlives the test bed, so keys left here would reach the next test.
  localStorage.clear();
});

it("gives a trip's map the fields that its popups show", async () => {
  const field = { base_table_column_name: 'facility_code', label_to_show_in_map: 'Code' };
  // Only the second entry, "facilities", has a field. The first stays empty, so the test fails if
  // the settings of the wrong table are picked.
  const published = ['publicevents', 'facilities'].map((base_table, i) => ({ base_table, settings: i ? [field] : [] }));
  const getDynamicJsonByPath = vi.fn(async () => published);
  TestBed.configureTestingModule({
    providers: [
      { provide: API_END_POINT, useValue: '/' },
      { provide: ConfigurationService, useValue: { getDefaultSettingsData: async () => undefined } },
      { provide: MapSettingsCopy, useValue: { getEnterpriseData: async () => undefined } },
      { provide: FacilitiesUiService, useValue: {} },
      { provide: TranslateService, useValue: { get: () => of({}) } },
      { provide: PublishedFiles, useValue: { getDynamicJsonByPath } },
    ],
  });
  // Without this flag, `write` skips the popup fields and the file is never asked for.
  const settings = { map_settings: { is_reservations_enabled_on_map: true } };
  localStorage.setItem(keys.DEFAULT_UI_SETTINGS_DATA, JSON.stringify(settings));
  // `api=local` is the other condition for popup fields, and `eid=3` becomes the 3 in the expected
  // folder. As there is no `overview` parameter, the stored address is taken as handed over and no
  // building is looked up, so an empty stub does for the facilities service.
  localStorage.setItem(keys.MAP_URL, '?ut=locate&pn=cartaddedassets&api=local&eid=3');
  // The second argument says that the page has not been left, so `write` goes on to the end.
  await TestBed.inject(MapInputs).write({ locatesOne: false, takesStored: true, isReturn: false }, () => false);
  expect(getDynamicJsonByPath).toHaveBeenCalledWith(
    'assets/enterprises/3/displaytomapsettings/',
    'display_to_map_settings.json',
  );
  // Both lists are stored as JSON text and belong together by position: the first label names the
  // first column.
  expect([keys.DISPLAY_PROPERTIES, keys.DISPLAY_COLUMNS].map((key) => localStorage.getItem(key))).toEqual([
    '["facility_code"]',
    '["Code"]',
  ]);
});
