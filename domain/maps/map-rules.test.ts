/*
 * Pins down the map's rules: reading the page's parameters, finding a building's floors, making
 * and grouping features, and filling popup rows. Everything runs on small literal fixtures, cast
 * to the full types and holding little more than the tested code reads. File access is replaced by
 * a function that looks urls up in an object, so nothing here needs a network or a page.
 */
import { describe, expect, it } from 'vitest';
import type { LatLng } from '../facilities/sites/floor-files.ts';
import { pointAt, type FloorsData } from '../facilities/sites/floors-data.ts';
import { floorUrlsOf, hasFloors, readFloorSet } from './floor-set.ts';
import {
  completedBy,
  CreateHeatMapJson,
  getUniqueColorPropertiesFromJson,
  specialGroupOf,
  type FacilitiesMapReply,
  type MapProperties,
} from './map-features.ts';
import { buildingNameOf, floorRequestOf, parseUrlParams } from './map-url-params.ts';
import { isShown, nearestAround } from './marker-visibility.ts';
import { fileKindOf, instantInZone, isMapLink, updateOrder, updateOtherProperties } from './popup-rows.ts';

describe('parameters', () => {
  // Text after "#" is dropped, a bare key is `true`, and a value ends at a second "=". Repeated
  // keys collect into a list, while an empty first value gives way to a later one. `constructor`
  // checks that a name every object inherits isn't taken for an earlier value. Without a "?" there
  // are no parameters.
  it.each([
    ['x?UT=locate&pn=Home#pn=other', { ut: 'locate', pn: 'home' }],
    ['?fp&a=1=2', { fp: true, a: '1' }],
    ['?a=1&a=2&a=3&b[]=1&b[]=2', { a: ['1', '2', '3'], b: ['1', '2'] }],
    ['?a=1&a[3]=2', { a: ['1', undefined, undefined, '2'] }],
    ['?a=&a=2&constructor=x', { a: '2', constructor: 'x' }],
    ['a=1', {}],
  ])('%s', (url, params) => expect({ ...parseUrlParams(url) }).toEqual(params));

  it('names the building in lower case', () => {
    expect(buildingNameOf(parseUrlParams('?CBN=Main%20Hall'))).toBe('main hall');
  });

  // Dates count only as a pair; one alone is ignored. With a floor they replace the `map_locate`
  // part, but without one they follow it.
  it.each([
    [7, '', '7&map_locate=true'],
    [7, '&cstdate=a&ceddate=b', '7/a/b'],
    [undefined, '&cstdate=a', '9&map_locate=true'],
    [undefined, '&cstdate=a&ceddate=b', '9&map_locate=true/a/b'],
  ])('asks for floor %s with "%s"', (floor, dates, tail) => {
    // `cfleetid` is 9 in each row, so a tail that starts with 9 shows the fallback for a missing
    // floor.
    const url = floorRequestOf(parseUrlParams(`?cfleetid=9${dates}`), floor);
    expect(url).toBe(`api/v1/facilities?type=list&facility_id=${tail}`);
  });
});

describe('floors', () => {
  // With no features, a floor's name falls back to `facility_name`.
  const floor = (_id: number, facility_name: string) => ({
    _id,
    facility_name,
    features: [],
    floor_plan_details: {
      floor_meta_data_json: `f/${_id}/meta.json`,
      path_boundaries_json: `f/${_id}/area.json`,
      nav_path_json: `f/${_id}/paths.json`,
      floor_plan_image_file_name: `${_id}.png`,
    },
  });
  const building = {
    floorsData: [floor(1, '0'), floor(2, 'Upper'), floor(3, 'Roof')],
    facility_image_file_path: 'pictures',
    facility_image_file_name: 'all.png',
  } as unknown as FloorsData;
  // `cufloorid` differs from the first floor's id on purpose, so that a turned url shows which of
  // the two named its folder.
  const sources = { bucket: 'b/', apiBase: 'api/', eid: '5', cufloorid: '2' };
  // The first and last entries of a file must differ, because the building's entry comes from the
  // first and the corners and floor entries from the last.
  const entry = (n: number) => ({ floorNorthWestCoordinates: [n, 0], floorEntryCoordinates: [n, n] });

  it('takes the corners of the first floor that can be read, and reads no further', async () => {
    // Floor 1 has no files here. An empty object is enough for the area of floor 2, since it only
    // has to exist.
    const files: Record<string, unknown> = { 'b/f/2/meta.json': [entry(1), entry(2)], 'b/f/2/area.json': {} };
    const asked: string[] = [];
    const set = await readFloorSet(building, sources, async (url) => (asked.push(url), files[url] as never));
    // The area of floor 1 isn't asked for, because its meta data is missing, and floor 3 is never
    // reached.
    expect(asked).toEqual(['b/f/1/meta.json', 'b/f/2/meta.json', 'b/f/2/area.json']);
    // Floor "0" gets the shared entry [2, 2] although its own files couldn't be read. The empty
    // key is the whole building's picture.
    expect(set).toMatchObject({
      floors: ['0', 'Upper', 'Roof'],
      entry: [1, 1],
      entries: { 0: [2, 2], Roof: [2, 2] },
      planUrls: { 0: 'b/1.png', '': 'api/pictures/all.png' },
    });
    // When no floor can be read, the names are dropped too, and the set is empty although the
    // building lists three floors.
    expect((await readFloorSet(building, sources, async () => undefined)).floors).toEqual([]);
  });

  // An angle of 0 counts as not turned, so the stored path is used. At 90, only "meta" is kept of
  // "f/1/meta.json", under folder 2 from `cufloorid`, while the paths stay under the floor's own
  // id, 1.
  it.each([
    [0, 'b/f/1/meta.json', 'b/f/1/paths.json'],
    [90, 'b/assets/enterprises/5/facilities/2/meta_90.json', 'b/assets/enterprises/5/facilities/1/paths_90.json'],
  ])('finds the files for an angle of %i', (angle, meta, paths) => {
    expect(floorUrlsOf(building.floorsData[0]!, { ...sources, angle })).toMatchObject({ meta, paths });
  });

  // A blank name converts to the number 0 and so counts as the placeholder, while "Ground"
  // converts to `NaN`, which isn't zero.
  it('tells floors from the placeholder', () => {
    expect([[], ['0'], [' '], ['Ground'], ['0', '1']].map(hasFloors)).toEqual([false, false, false, true, true]);
  });
});

describe('features', () => {
  // The default floor 1 is also the id of the first place, so a level resolves to "Place 1". Floor
  // 99 matches no place and leaves the level undefined.
  const place = (_id: number, settings: object, floor = 1, geo_coordinates = [10, 20]) => ({
    _id,
    facility_code: `C${_id}`,
    facility_name: `Place ${_id}`,
    facility_type: { facility_type_name: 'L1-Room' },
    floor_plan_facilityObj: floor,
    address: { geo_coordinates },
    settings,
    status: {},
    enterprise: {},
  });
  // The holder's id is ten times the reservation's, so 80 can only come from reservation 8.
  const held = (_id: number, facility_id: number, check_in_datetime?: string) => ({
    _id,
    facility: { facility_id },
    check_in_datetime,
    reserved_by: { user_profile_id: _id * 10 },
  });
  // Place 5 has no coordinates and must vanish. Reservation 6 names no facility and must colour
  // nothing.
  const reply = {
    facilitiesData: [
      place(1, { is_transactable: false, is_special: true }),
      place(2, {}, 99),
      place(3, {}),
      place(4, { is_transactable: false }),
      place(5, {}, 1, []),
    ],
    reservationsData: [held(7, 3, 'then'), held(8, 3), held(9, 4, 'then'), { _id: 6 }],
    facilityTypesData: [{ facility_type_name: 'L1-Room', facility_type_background_color: '#123456' }],
  } as unknown as FacilitiesMapReply;

  it('are coloured by type or by their last reservation', () => {
    const { features } = CreateHeatMapJson(reply);
    // In order: place 1 can't be reserved and takes its type's colour, and place 2 is free. Place
    // 3 is only reserved, as its later reservation, 8, replaces the checked-in 7. Place 4 is
    // checked in, which outranks its type's colour.
    expect(getUniqueColorPropertiesFromJson({ features })).toEqual(['#123456', '#00FF00', '#FFA500', '#FF0000']);
    // The lengths must match too, so four entries also prove that place 5 was left out.
    expect(features).toMatchObject([
      { parentchild: false, geometry: { coordinates: [20, 10] }, properties: { special: 'true', facilityId: 'C1' } },
      { parentchild: true, multiReservationCount: 0, properties: { level: undefined } },
      { fleetReservationId: 8, reservedResourceId: 80, properties: { level: 'Place 1' } },
      { facilityId: 4 },
    ]);
  });

  it('keep the stored colour and floor where the reply has none', () => {
    // Place 1 can't be reserved, so without its type it has no colour of its own.
    const [live] = CreateHeatMapJson({ ...reply, facilityTypesData: [] }).features;
    const properties = { level: 'Roof', FacilityTypeBackgroundColor: '#654321', iconcolor: '#654321' };
    // The level has to be blanked by hand, because the reply resolves it to "Place 1", which would
    // win over the stored "Roof".
    const known = { ...live!, properties: { ...live!.properties, level: undefined } };
    expect(completedBy(known, { ...live!, properties }).properties).toMatchObject({ ...properties, facilityId: 'C1' });
  });

  it('are narrowed to a trip', () => {
    // An empty trip is still a trip and leaves nothing, unlike a call without one.
    expect(CreateHeatMapJson(reply, []).features).toEqual([]);
    expect(CreateHeatMapJson(reply, [3]).features).toMatchObject([
      { facilityId: 3, properties: { special: 'true', addedToCart: true, fleetType: 'L60-SelectedAssets' } },
    ]);
  });

  const stairs = {
    special: 'true',
    facilityType: 'L70-Staircase',
    displayName: { en: 'Stairs', sp: 'Escalera' },
  } as const;

  // Special may be a text or a boolean. A language without a translation, here "hd", falls back to
  // the type, and the trip's groups apply only while in a trip.
  it.each<[MapProperties, string, boolean, string | undefined]>([
    [{ ...stairs, special: 'false' }, 'en', false, undefined],
    [{ ...stairs, special: true }, 'en', false, 'L70-Staircase'],
    [stairs, 'sp', false, 'Escalera'],
    [stairs, 'hd', true, 'L70-Staircase'],
    [{ ...stairs, addedToCart: true }, 'en', true, 'L60-SelectedAssets'],
    [{ ...stairs, addedToCart: true }, 'en', false, 'L70-Staircase'],
    [{ ...stairs, predefinedPath: true, routeName: 'Art' }, 'en', true, 'Art'],
  ])('group %#', (properties, language, inTrip, group) => {
    expect(specialGroupOf(properties, language, inTrip)).toBe(group);
  });

  // Being located reveals a special feature but doesn't get past a chosen type; being found by
  // name does both.
  it.each<[string, MapProperties, object, boolean]>([
    ['an ordinary one', {}, {}, true],
    ['a special one', stairs, {}, false],
    ['a stop', { ...stairs, addedToCart: true }, {}, true],
    ['the located one', stairs, { locatedId: 1 }, true],
    ['the one found by name', stairs, { searchedId: 1 }, true],
    ['one found by type', stairs, { searchedId: 1, searchesNames: false }, false],
    ['of the chosen type', stairs, { chosenType: 'Escalera', language: 'sp' }, true],
    ['of another type', {}, { chosenType: 'L70-Staircase', locatedId: 1 }, false],
    ['of another type, but found', {}, { chosenType: 'L70-Staircase', searchedId: 1 }, true],
  ])('visibility: %s', (_, properties, rules, shown) => {
    // `NaN` equals no id, so by default nothing is located or searched for. Each row's rules then
    // replace some of these.
    const usual = { chosenType: false, language: 'en', locatedId: NaN, searchedId: NaN, searchesNames: true } as const;
    const feature = { type: 'Feature', facilityId: 1, geometry: pointAt([0, 0]), properties } as const;
    expect(isShown(feature, { ...usual, ...rules })).toBe(shown);
  });

  it('keeps the nearest inside each square', () => {
    // A degree of latitude is about 111,320 metres, so the numbers in this test can be read as
    // metres north of the equator.
    const north = (metres: number): LatLng => [metres / 111_320, 0];
    const nearest = (count: number) => [
      ...nearestAround([40, 10, 20, 60, 1000], north, [north(0), undefined, north(990)], 100, count),
    ];
    // The side of 100 reaches 50 metres each way, so 60 is outside the first square. The count
    // applies to each square: with 2, the first gives 10 and 20, and the second still adds 1000.
    // The undefined centre is skipped, and a count of `NaN` keeps nothing.
    expect([nearest(2), nearest(9), nearest(NaN)]).toEqual([[10, 20, 1000], [10, 20, 40, 1000], []]);
  });
});

describe('popup rows', () => {
  it('are joined by label, at any depth, and ordered', () => {
    const rows = {};
    // The outer `name` must win over the nested one, and the text "null" must be left out like a
    // missing value.
    const record = {
      name: 'A',
      places: [{ line: '1 Road', city: 'Pune', zip: 'null', name: 'B' }],
      phone: '55 - 1',
      code: '91',
    };
    // Labels pair with columns by position, and columns that share a label end up in one row.
    const labels = ['Name', 'Address', 'Address', 'Address', 'Mobile #', 'Mobile #'];
    updateOtherProperties(record, ['name', 'line', 'city', 'zip', 'phone', 'code'], rows, labels);
    // Listed labels come first, a repeated one counts once, and unlisted rows follow. Entries are
    // compared because an object match would ignore the order.
    expect(Object.entries(updateOrder(rows, ['Mobile #', 'Address', 'Mobile #']))).toEqual([
      ['Mobile #', '55-91'],
      ['Address', '1 Road, Pune'],
      ['Name', 'A'],
    ]);
  });

  // The offset is read from the zone's text: Santiago's summer time in January would give 07:00,
  // not 06:00. The time is added although the format names only the date.
  it.each([
    ['(UTC+05:30) Chennai', '02/01/2030 15:30:00'],
    ['(UTC-04:00) Santiago', '02/01/2030 06:00:00'],
    ['(UTC) Universal', '02/01/2030 10:00:00'],
  ])('show times at %s', (zone, text) => expect(instantInZone('2030-01-02T10:00:00Z', zone, 'DD/MM/YYYY')).toBe(text));

  it('tell files and map links apart', () => {
    // Endings are matched by case, so "a.PNG" isn't an image.
    expect(['a.png', 'a.PNG', 'a.mp3', 'a.ogg'].map(fileKindOf)).toEqual(['image', 'other', 'sound', 'film']);
    // A country's ending is accepted, but not the name as a mere part of another domain, nor a
    // scheme other than the web's.
    const links = ['https://www.google.de/maps/@1', 'https://google.evil.org/maps', 'javascript://google.com/maps'];
    expect(links.map(isMapLink)).toEqual([true, false, false]);
  });
});
