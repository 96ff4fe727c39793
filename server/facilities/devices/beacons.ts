import { beacon } from '../../../domain/facilities/sites/beacon.ts';
import { facility } from '../../../domain/facilities/sites/facility.ts';
import { lookupRef } from '../../admin/config/lookup-ref.ts';
import { collection } from '../../engine/records/collection.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { WITH_BEACON } from '../sites/campus/campus-stories.ts';

const SAMPLE_TYPES: Readonly<Record<string, string>> = {
  'Lobby kiosk': 'KIOSK',
  'Main gate': 'ENTRANCE',
  'Main hall': 'ENTRANCE',
  'Running track': 'ENTRANCE',
};

export default [
  collection(beacon, {
    access: { pick: 'members' },
    sort: 'beacon_name$1',
    pick: {
      where: { 'status.lookup_name': { not: 'INACTIVE' } },
      fields: ['beacon_name'],
    },
    async beforeWrite({ draft, work, before }) {
      draft.status ||= before?.status ?? (await lookupRef(work, 'ENTERPRISE_STATUSES', 'ACTIVE'));
    },
  }),

  seed('beacons', 28, async ({ work, addAll, lookup }) => {
    const places = await work.records.find(facility, { path: 'facility_name', is: WITH_BEACON }, { sort: '_id$1' });
    await addAll(
      beacon,
      places.map(({ _id, enterprise, facility_name, facility_type, address }, i) => ({
        enterprise,
        beacon_name: `${facility_name} entrance`,
        beacon_type: lookup('BEACON_TYPES', SAMPLE_TYPES[facility_name] ?? 'ROOM'),
        beacon_address: `C3:00:00:1A:5E:${(16 + i).toString(16).toUpperCase()}`,
        display_duration_in_sec: 10,
        cool_off_period_in_min: 30,
        facility_type,
        facility: { facility_id: _id, facility_name, geo_coordinates: address?.geo_coordinates?.map(String) },
        status: lookup('ENTERPRISE_STATUSES', 'ACTIVE'),
      })),
    );
  }),
];
