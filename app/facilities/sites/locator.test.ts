import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { afterEach, expect, it, vi } from 'vitest';
import { storageKeysEnum as keys } from '../../../domain/constants/storage-keys.ts';
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { FacilitiesService } from './facilities-service.ts';
import { Locator } from './locator.ts';

/**
 * The coordinates are latitude first, as in the records; an empty list means a facility without a
 * position.
 */
const room = (geo_coordinates: number[]) =>
  ({
    _id: 7,
    enterprise: { enterprise_id: 1 },
    address: { address_line1: '12 Ridge Road', city: 'Pune', ZIP: '411001', geo_coordinates },
  }) as Facility;

/**
 * An empty `buildingCode` stands for something on no floor plan; `more` overrides parts of the
 * location, such as `is_closed`.
 */
function setUp(buildingCode: string, more: object = {}) {
  // `open` is replaced so that no window really opens during the run.
  const [navigate, open, warn] = [vi.fn(), vi.spyOn(window, 'open').mockReturnValue(null), vi.fn()];
  const facilities = {
    getBuildingId: async () => ({ buildingCode, currentFloor: 'First', currentFloorId: 5, facilityId: 7, ...more }),
    getStaticContentJson: async () => ({ facility_name: 'Tower #2' }),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: Router, useValue: { navigate } },
      { provide: FacilitiesService, useValue: facilities },
      { provide: UiUtilsService, useValue: { displayWarningMessage: warn } },
      { provide: TextForms, useValue: { getLocationMapUrl: (place: string) => [place, '_blank'] } },
    ],
  });
  return { locator: TestBed.inject(Locator), navigate, open, warn };
}

afterEach(() => {
  TestBed.resetTestingModule();
  vi.restoreAllMocks();
  localStorage.clear();
});

it.each([
  [1, '&pn=facilities', ''],
  [0, '&pn=home', '&api=local'],
])(
  'hands a facility on a plan over to the map (reservations: %i)',
  async (is_reservations_enabled_on_map, page, api) => {
    // Written before `locate` runs, because the setting decides both the page and whether
    // `&api=local` is added.
    localStorage.setItem(
      keys.DEFAULT_UI_SETTINGS_DATA,
      JSON.stringify({ map_settings: { is_reservations_enabled_on_map } }),
    );
    const { locator, navigate } = setUp('MAIN');
    await locator.locate(room([18.5, 73.8]));
    // The "#" of "Tower #2" becomes a space in the query, which leaves two spaces in "Tower  2".
    expect(localStorage.getItem(keys.FLEETS_MAP_URL)).toBe(
      `?ut=locate&sr=lcsinglefleet${page}&fp=true&cfn=fcurrentfloorname&cfid=7&cfleetid=7&cufloorid=5${api}&cbn=Tower  2&eid=1`,
    );
    expect(localStorage.getItem('fcurrentfloorname')).toBe('First');
    // The stored point is longitude first, the reverse of the record's order.
    expect(localStorage.getItem(keys.SELECTED_FLEET)).toContain('[73.8,18.5]');
    expect(navigate).toHaveBeenCalledWith(['/maps/maps/list', 'facilities']);
  },
);

// A latitude of 0 counts as no position, so the second case searches by the address instead.
it.each([
  [[18.5, 73.8], '18.5,73.8'],
  [[0, 73.8], '12 Ridge Road,Pune,411001'],
])('opens the maps application for what is on no floor plan (%j)', async (point, place) => {
  const { locator, navigate, open } = setUp('');
  await locator.locate(room(point));
  expect(open).toHaveBeenCalledWith(place, '_blank', 'noopener');
  expect(await locator.singlelocateuser(3, 'users')).toBe(false);
  expect(navigate).not.toHaveBeenCalled();
});

// The closed facility has good coordinates, which proves that being closed is tested before the
// maps application is considered.
it.each([
  ['FACILITIES.CLOSED_NOT_SHOWN', { is_closed: true }, room([18.5, 73.8])],
  ['FACILITIES.NOWHERE', {}, { ...room([]), address: {} }],
])('says why no map opens: %s', async (reason, location, place) => {
  const { locator, navigate, open, warn } = setUp('', location);
  await locator.locate(place);
  expect(warn).toHaveBeenCalledWith(reason);
  expect([navigate, open].flatMap(({ mock }) => mock.calls)).toEqual([]);
});
