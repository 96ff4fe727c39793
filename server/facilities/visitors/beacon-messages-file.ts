import { beacon } from '../../../domain/facilities/sites/beacon.ts';
import { BEACON_MESSAGES_FILE, type BeaconMessage } from '../../../domain/facilities/visitors/beacon-messages.ts';
import { proximityMessage } from '../../../domain/messaging/proximity-message.ts';
import { publication } from '../../engine/publisher/publication.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Work } from '../../engine/work.ts';

export const inUse: Condition = { not: { path: 'status.lookup_name', is: 'INACTIVE' } };

async function entriesOf({ records, now }: Work, enterpriseId: number): Promise<BeaconMessage[]> {
  const there: Condition = { path: 'enterprise.enterprise_id', is: enterpriseId };
  const messages = await records.find(proximityMessage, {
    all: [there, { path: 'end_datetime', from: now.toISOString() }],
  });
  return (await records.find(beacon, { all: [there, inUse] })).map((one) => {
    const { facility_id: _id, facility_name } = one.facility;
    const named = { beacon_id: one._id, beacon_name: one.beacon_name };
    return {
      ...named,
      beacon: named,
      beacon_address: one.beacon_address,
      display_duration_in_sec: one.display_duration_in_sec,
      cool_off_period_in_min: one.cool_off_period_in_min,
      facility: { _id, facility_name },
      facilityId: { _id, facilityName: facility_name },
      enterprise: one.enterprise,
      messages: messages
        .filter((message) => message.beacon?.beacon_id === one._id)
        .map(({ message_title, message_description, start_datetime, end_datetime }) => ({
          message_title,
          message_description,
          start_datetime,
          end_datetime,
        })),
    };
  });
}

export default publication('beacon messages', {
  from: ['beacons', 'beaconmessages'],
  files: async (work, enterpriseId) => ({ [`beacons/${BEACON_MESSAGES_FILE}`]: await entriesOf(work, enterpriseId) }),
});
