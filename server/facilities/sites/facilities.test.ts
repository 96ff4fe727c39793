import { expect, it } from 'vitest';
import type { DataVersion } from '../../../domain/admin/publishing/data-version.ts';
import type { DefaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import type { FacilityType } from '../../../domain/facilities/sites/facility-type.ts';
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import {
  SITE_REFUSALS,
  type FloorMetaData,
  type NavPathNetwork,
} from '../../../domain/facilities/sites/floor-files.ts';
import type { FloorsData } from '../../../domain/facilities/sites/floors-data.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { pageIdOf } from '../../engine/pages/page-id.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import type { Part } from '../../engine/testing/visitor.ts';
import { floorFilesOf } from './campus/campus-layout.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
const coded = async (code: string) =>
  (await admin.list<Facility>(`facilities?type=list&facility_code=${code}`)).rows[0]!;
const { branch, facility_type } = await coded('F03');
const published = (path: string) => admin.ask('GET', `/assets/enterprises/1/facilities/${path}.json`);
const building = async (code: string, language = 'en') =>
  (await published(`${code}/${language}`)).body as Partial<FloorsData>;
const named = (name: string, parent?: Facility, more: object = {}) => ({
  facility_name: name,
  facility_display_name: name,
  facility_code: name,
  branch,
  facility_type,
  parent_facility: parent && { facility_id: parent._id },
  ...more,
});

const PNG = new Uint8Array(
  Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
);
const plan = floorFilesOf([10, 20], 0);
const PLAN: Part[] = [
  ['floorImagefile', 'plan.png', PNG],
  ['metadataJson', 'meta.json', `\uFEFF${JSON.stringify(plan.meta)}`],
  ['boundariesJson', 'boundaries.json', JSON.stringify(plan.boundaries)],
  ['navpathimgFile', 'paths.json', JSON.stringify(plan.network)],
];

const bare = await admin.post<FacilityType>('facilitytypes', {
  facility_type_name: 'Bare',
  facility_type_display_name: 'Without an icon',
});
async function addSite(code: string) {
  const house = await admin.post<Facility>('facilities', named(code));
  const withPlan = named(`${code}-1`, house, { is_floor_plan_available: true });
  const floor = await admin.post<Facility>('facilities/', admin.form(['FacilitiesData', withPlan], ...PLAN));
  const room = await admin.post<Facility>(
    'facilities',
    named(`${code}-101`, floor, {
      address: { geo_coordinates: [10, 20] },
      facility_type: { facility_type_id: bare._id },
    }),
  );
  return { house, floor, room };
}
const [annex, shed] = [await addSite('ANNEX'), await addSite('SHED')];
const pointsOf = async (code: string, language?: string) =>
  (await building(code, language)).floorsData?.flatMap(({ features }) => features);

it('publishes a building after each save, in each language', async () => {
  expect(annex.room).toMatchObject({
    parent_facility_hierarchy: 'ANNEX=>ANNEX-1',
    floor_plan_facilityObj: annex.floor._id,
  });
  await admin.put(`facilities/${annex.room._id}`, {
    custom_content_blocks: [
      {
        block_name: 'Rules',
        display_sequence: 1,
        block_content: [{ block_content_title: 'Noise', html_content: '<p>Quiet</p>' }],
      },
    ],
    language_translations: [undefined, 1, 9].map((block_id) => ({
      language: { language_id: 3, language_name: 'SPANISH', language_code: 'sp' },
      block_id,
      display_name: block_id ? 'Normas' : 'Sala',
    })),
  });
  expect((await coded('ANNEX-101')).language_translations).toHaveLength(2);
  await expect
    .poll(() => pointsOf('ANNEX', 'sp'))
    .toMatchObject([
      {
        facilityId: annex.room._id,
        name: { sp: 'Sala' },
        geometry: { coordinates: [20, 10] },
        properties: {
          facilityId: 'ANNEX-101',
          level: 'ANNEX-1',
          iconName: 'fa-location-dot',
          custom_content_blocks: [{ block_id: 1, block_name: 'Normas', block_content: [{ block_content_id: 1 }] }],
        },
      },
    ]);
  expect(await admin.get(`facilities/${annex.room._id}?type=building`)).toMatchObject({
    buildingCode: 'ANNEX',
    currentFloor: 'ANNEX-1',
    facilityCoordinates: [10, 20],
  });
});

const line = (coordinates: unknown, properties = {}) => ({
  type: 'FeatureCollection',
  features: [{ properties, geometry: { type: 'LineString', coordinates } }],
});
const path = plan.network.features[0]!.geometry.coordinates;
const flat = { ...plan.meta[0], floorNorthEastCoordinates: plan.meta[0]!.floorNorthWestCoordinates };

it.each([
  ['metadataJson', '{"half', 1600],
  ['metadataJson', [{}], SITE_REFUSALS.NO_CORNERS],
  ['metadataJson', [flat], SITE_REFUSALS.FLAT_PLAN],
  ['boundariesJson', { pathboundaries: [[1, 2]] }, SITE_REFUSALS.NO_BOUNDARY],
  ['boundariesJson', floorFilesOf([20, 10], 0).boundaries, SITE_REFUSALS.BOUNDARY_OFF_PLAN],
  ['navpathimgFile', floorFilesOf([20, 10], 0).network, SITE_REFUSALS.PATHS_OFF_PLAN],
  [
    'navpathimgFile',
    `{"more":${'['.repeat(20_000)}${']'.repeat(20_000)},${JSON.stringify(plan.network).slice(1)}`,
    1611,
  ],
  ['navpathimgFile', line(path, { maxspeed: { valueOf: 1, toString: 1 } }), SITE_REFUSALS.PATH_WITHOUT_SPEED],
  ['navpathimgFile', line([path[0], path[0]], { maxspeed: 5 }), SITE_REFUSALS.BAD_PATH],
  ['navpathimgFile', line(path, { highway: 'footway' }), SITE_REFUSALS.NOT_WALKABLE],
  ['navpathimgFile', null, SITE_REFUSALS.NO_PATHS],
  [
    'navpathimgFile',
    line([
      [1, 200],
      [1, 2],
    ]),
    SITE_REFUSALS.BAD_PATH,
  ],
  [
    'navpathimgFile',
    line([
      [1, 1],
      [1, 2],
    ]),
    SITE_REFUSALS.PATH_WITHOUT_SPEED,
  ],
])('refuses a broken %s with its reason and keeps the stored one (case %#)', async (part, content, code) => {
  const text = typeof content === 'string' ? content : JSON.stringify(content);
  const form = admin.form(['FacilitiesData', { notes: 'Changed' }], [part, 'broken.json', text]);
  expect(await admin.ask('PUT', `facilities/${annex.floor._id}`, form)).toMatchObject({
    status: 409,
    body: { code: String(code) },
  });
  const { meta_data_file_name, boundaries_file_name, nav_path_file_name } = annex.floor;
  expect(await coded('ANNEX-1')).toMatchObject({ meta_data_file_name, boundaries_file_name, nav_path_file_name });
  expect((await admin.ask('GET', `/${annex.floor.nav_path_file_path}/${nav_path_file_name}`)).body).toEqual(
    plan.network,
  );
});

it.each([
  [named('../up'), SITE_REFUSALS.BAD_CODE],
  [named('BARE', undefined, { is_floor_plan_available: true }), SITE_REFUSALS.FLOOR_FILES_MISSING],
])('refuses an unsafe code, and a plan without its files', async (body, code) => {
  expect((await admin.ask('POST', 'facilities', body)).body).toMatchObject({ code: String(code) });
});

it('moves a floor with its rooms, never into itself, and withdraws the emptied building', async () => {
  await expect.poll(() => pointsOf('SHED')).toHaveLength(1);
  const move = (one: Facility, to: Facility) =>
    admin.ask('PUT', `facilities/${one._id}`, { parent_facility: { facility_id: to._id } });
  expect((await move(shed.house, shed.room)).body).toMatchObject({ code: String(SITE_REFUSALS.OWN_PARENT) });
  await move(shed.floor, annex.house);
  expect((await coded('SHED-101')).parent_facility_hierarchy).toBe('ANNEX=>SHED-1');
  await expect.poll(async () => (await published('SHED/en')).status).toBe(404);
  expect(await pointsOf('ANNEX')).toHaveLength(2);
  expect((await admin.ask('DELETE', `facilities/${shed.floor._id}`)).status).toBe(412);
});

it('passes a type’s flags on to its facilities, and keeps its name', async () => {
  const changes = { facility_type_name: 'Other', is_special: true };
  const type = await admin.put<FacilityType>(`facilitytypes/${facility_type.facility_type_id}`, changes);
  expect(type.facility_type_name).toBe(facility_type.facility_type_name);
  expect((await coded('F03')).settings).toMatchObject({ is_special: true, max_reservation_window_in_hrs: 48 });
});

it('has a sample campus whose places lie on one connected network, with matching staircases', async () => {
  const { floorsData = [] } = await building('MAIN');
  expect((await building('MAIN', 'sp')).displayName).toBe('Edificio principal');
  for (const { floor_plan_details: files, features } of floorsData) {
    const lines = (await admin.get<NavPathNetwork>(`/${files.nav_path_json}`)).features.map(({ geometry }) =>
      geometry.coordinates.map(String),
    );
    const [meta] = await admin.get<FloorMetaData>(`/${files.floor_meta_data_json}`);
    const reached = new Set([String(meta!.floorEntryCoordinates.toReversed())]);
    for (const point of reached)
      for (const next of lines.filter((one) => one.includes(point)).flat()) reached.add(next);
    expect(features.filter(({ geometry }) => !reached.has(String(geometry.coordinates)))).toEqual([]);
  }
  const [below, above] = floorsData.map(({ features }) =>
    features.filter(({ properties }) => properties.facilityType === 'L70-Staircase').map(({ geometry }) => geometry),
  );
  expect(below).toHaveLength(2);
  expect(above).toEqual(below);
});

it('shows the building of the settings on the map, or else the first open one with a floor plan, in any look', async () => {
  const [settings] = (await admin.list<DefaultUiSettings>('defaultuisettings?type=list')).rows;
  const choose = (buildingCode: string[]) => admin.put(`defaultuisettings/${settings!._id}`, { buildingCode });
  const look = () => admin.get<DefaultUiSettings>('/assets/enterprises/1/default_ui_settings/defaultUI.json');
  const shown = async () => (await building((await look()).buildingCode[0]!)).facility_code;
  await choose(['ANNEX']);
  expect(await shown()).toBe('ANNEX');
  await choose([]);
  expect(await shown()).toBe('MAIN');

  await choose(['MAIN']);
  const body = { syncId: pageIdOf('DEFAULT_UI_SETTINGS'), selectedEnterpriseId: 1 };
  const { _id: earlier } = await admin.post<DataVersion>('dataversions?action=publish', body);
  const { application_color } = await look();
  await admin.put(`defaultuisettings/${settings!._id}`, { application_color: '#123456', buildingCode: [] });
  await admin.ask('PATCH', `dataversions/${earlier}?action=rollback`, {});
  const statuses = await admin.get<(LookupRef & { _id: number })[]>(
    'lookupcodes?type=drop&lookupType.lookup_type_name=FACILITY_STATUSES',
  );
  const { _id: lookup_id, lookup_name } = statuses.find((one) => one.lookup_name === 'INACTIVE')!;
  await admin.ask('PATCH', `facilities/${(await coded('MAIN'))._id}`, { status: { lookup_id, lookup_name } });
  expect(await shown()).toBe('ANNEX');
  expect(await look()).toMatchObject({ application_color });

  await admin.ask('PUT', `facilities/${shed.floor._id}`, { parent_facility: { facility_id: shed.house._id } });
  await choose(['MAIN', 'SHED']);
  await expect.poll(shown).toBe('SHED');
});
