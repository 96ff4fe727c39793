import { facility } from '../../../domain/facilities/sites/facility.ts';
import { collection } from '../../engine/records/collection.ts';

export default collection(facility, {
  access: { read: 'guests', write: 'nobody' },
  pick: {
    fields: ['facility_name', 'settings', 'facilityTypeAttributes', 'address'],
    by: ['facility_type.facility_type_id'],
  },
});
