import { expect, it } from 'vitest';
import type { AttributeDefinition } from '../../../domain/admin/config/attribute-definition.ts';
import type { LookupCode } from '../../../domain/admin/config/lookup-code.ts';
import type { Beacon } from '../../../domain/facilities/sites/beacon.ts';
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import type { FloorsData } from '../../../domain/facilities/sites/floors-data.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
const member = await server.signIn('ridge.member');
const coded = async (code: string) =>
  (await admin.list<Facility>(`facilities?type=list&facility_code=${code}`)).rows[0]!;

it('places a beacon at a facility of the chosen type, and offers it only while it is active', async () => {
  const [room, hall] = [await coded('F03'), await coded('G01')];
  const at = ({ _id }: Facility, geo_coordinates: unknown[]) => ({
    beacon_name: 'Classroom door',
    beacon_address: 'C3:00:00:1A:5E:99',
    display_duration_in_sec: 5,
    cool_off_period_in_min: 0,
    facility_type: room.facility_type,
    facility: { facility_id: _id, geo_coordinates },
  });
  for (const refused of [at(hall, ['1', '2']), at(room, ['91', '2']), at(room, ['north', '2'])])
    expect((await admin.ask('POST', 'beacons', refused)).status).toBe(400);

  const { _id } = await admin.post<Beacon>('beacons', at(room, ['%2B12.9', '77.5']));
  const changed = await admin.ask('PUT', `beacons/${_id}`, at(room, ['%2B12.9', '77.6']));
  expect(changed.body).toMatchObject({
    status: { lookup_name: 'ACTIVE' },
    facility: { facility_name: 'Classroom 1', geo_coordinates: ['%2B12.9', '77.6'] },
  });

  const offered = async () =>
    ((await member.ask('GET', 'beacons?type=drop')).body as { ID: number }[]).map(({ ID }) => ID);
  expect(await offered()).toContain(_id);
  const { rows } = await admin.list<LookupCode>('lookupcodes?lookupType.lookup_type_name=ENTERPRISE_STATUSES');
  const off = rows.find(({ lookup_name }) => lookup_name === 'INACTIVE')!;
  await admin.ask('PATCH', `beacons/${_id}`, { status: { lookup_id: off._id, lookup_name: 'INACTIVE' } });
  expect(await offered()).not.toContain(_id);
});

it('keeps a kiosk as a facility that takes after its place and carries its id as an attribute', async () => {
  const floor = await coded('FIRST');
  const sent = {
    facility_name: 'Upper kiosk',
    kiosk_id: 'K-002',
    facility_type: floor.facility_type,
    parent_facility: { facility_id: floor._id },
    address: { geo_coordinates: [12.9762, 77.5931] },
    facilityTypeAttributes: [{ attribute_name: 'Equipment', attribute_values: ['Printer'] }],
  };
  const { _id } = await admin.post<Facility>('kiosks', sent);
  const change = {
    facility_name: 'Landing kiosk',
    kiosk_id: 'K-003',
    address: { geo_coordinates: [12.9761, 77.5931] },
  };
  expect((await member.ask('PUT', `kiosks/${_id}`, change)).status).toBe(403);
  expect((await admin.ask('PUT', `kiosks/${_id}`, change)).body).toMatchObject({
    facility_display_name: 'Landing kiosk',
    branch: floor.branch,
    facility_type: { facility_type_name: 'L52-Kiosk' },
    address: { city: floor.address!.city, geo_coordinates: [12.9761, 77.5931] },
    facilityTypeAttributes: [
      { attribute_name: 'Equipment', attribute_values: ['Printer'] },
      { attribute_name: 'KIOSK_ID', attribute_values: ['K-003'] },
    ],
  });
  const listed = await admin.list<Facility>('kiosks?type=list&sort=kiosk_id$1');
  expect(listed.rows.map(({ kiosk_id }) => kiosk_id)).toEqual(['K-001', 'K-003']);
  const building = (await admin.ask('GET', '/assets/enterprises/1/facilities/MAIN/en.json')).body as FloorsData;
  expect(building.floorsData[1]!.features.map(({ facilityId }) => facilityId)).toContain(_id);

  expect((await admin.ask('DELETE', `kiosks/${(await coded('F04'))._id}`)).status).toBe(404);
  expect((await admin.ask('DELETE', `kiosks/${_id}`)).status).toBe(200);

  const [definition] = (await admin.list<AttributeDefinition>('attributedefinitions?search=KIOSK_ID')).rows;
  await admin.put(`attributedefinitions/${definition!._id}`, { is_field_level_attribute: false });
  expect(await admin.post('kiosks', sent)).toMatchObject({ facility_type: { facility_type_name: 'L52-Kiosk' } });
});
