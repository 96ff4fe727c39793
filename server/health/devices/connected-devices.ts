import { connectedDevice } from '../../../domain/health/connected-device.ts';
import { collection } from '../../engine/records/collection.ts';

export default collection(connectedDevice, {
  access: {
    read: 'own',
    create: 'external',
    change: 'own',
    remove: 'own',
    fields: ['user_profile', 'connected_device_details'],
  },
  // Browsers give a device another id each time.
  upsertBy: ['user_profile.user_profile_id', 'connected_device_details.name'],
  beforeWrite({
    draft,
    work: {
      caller: { profileId, person },
    },
    before,
  }) {
    draft.user_profile = before?.user_profile ?? {
      user_profile_id: profileId,
      f_name: person.f_name,
      l_name: person.l_name,
    };
  },
});
