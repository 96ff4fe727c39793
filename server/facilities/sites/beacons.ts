import { beacon } from '../../../domain/facilities/sites/beacon.ts';
import { facility } from '../../../domain/facilities/sites/facility.ts';
import { collection } from '../../engine/records/collection.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { WITH_BEACON } from './campus/campus-stories.ts';

export default [
  collection(beacon, { access: { pick: 'members', write: 'nobody' }, pick: { fields: ['beacon_name'] } }),

  seed('beacons', 28, async ({ work, addAll }) => {
    const places = await work.records.find(facility, { path: 'facility_name', is: WITH_BEACON }, { sort: '_id$1' });
    await addAll(
      beacon,
      places.map(({ _id, enterprise, facility_name, facility_type }, i) => ({
        enterprise,
        beacon_name: `${facility_name} entrance`,
        beacon_address: `C3:00:00:1A:5E:${(16 + i).toString(16).toUpperCase()}`,
        facility_type,
        facility: { facility_id: _id, facility_name },
      })),
    );
  }),
];
