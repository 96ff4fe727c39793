import { facilityType } from '../../../domain/facilities/sites/facility-type.ts';
import { facility } from '../../../domain/facilities/sites/facility.ts';
import { collection } from '../../engine/records/collection.ts';
import { seed } from '../../engine/seeds/seed.ts';

const TYPES: Readonly<Record<string, string>> = {
  'Main hall': 'Hall',
  Gymnasium: 'Hall',
  Canteen: 'Hall',
  'Running track': 'Grounds',
  'Main gate': 'Grounds',
};

export default [
  collection(facilityType, { access: { pick: 'members', write: 'nobody' }, pick: { fields: ['facility_type_name'] } }),

  seed('facility types', 27, async ({ work, add }) => {
    const ids = new Map<string, number>();
    for (const { _id, enterprise, facility_name } of await work.records.find(facility)) {
      const facility_type_name = TYPES[facility_name] ?? 'Room';
      const key = `${enterprise.enterprise_id} ${facility_type_name}`;
      if (!ids.has(key))
        ids.set(key, (await add(facilityType, { enterprise, facility_type_name, is_enabled: true }))._id);
      await work.records.update(facility, _id, {
        facility_type: { facility_type_id: ids.get(key)!, facility_type_name },
      });
    }
  }),
];
