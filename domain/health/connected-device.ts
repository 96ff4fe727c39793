import { object, person, text } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { NamedPerson, TenantRecord } from '../records/references.ts';

/** A health device that a person has connected. */
export interface ConnectedDevice extends TenantRecord {
  user_profile: NamedPerson;
  connected_device_details: { name: string; type: string; id: string; status: string };
}

export const connectedDevice = core<ConnectedDevice>({
  path: 'connecteddevices',
  display: 'connected_device_details.name',
  owners: ['user_profile.user_profile_id'],
  fields: {
    user_profile: person({ required: true }),
    connected_device_details: object({ required: true }),
    'connected_device_details.name': text({ required: true, max: 240 }),
    'connected_device_details.type': text({ max: 40 }),
    'connected_device_details.id': text({ max: 120 }),
    'connected_device_details.status': text({ max: 40 }),
  },
  indexed: ['user_profile.user_profile_id'],
});
