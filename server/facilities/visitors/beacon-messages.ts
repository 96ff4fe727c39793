import { defaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { beacon, type Beacon } from '../../../domain/facilities/sites/beacon.ts';
import type { BeaconMessage, Greeting } from '../../../domain/facilities/visitors/beacon-messages.ts';
import { proximityMessage, type ProximityMessage } from '../../../domain/messaging/proximity-message.ts';
import { notAllowed } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { mayActIn } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';

export const inUse: Condition = { not: { path: 'status.lookup_name', is: 'INACTIVE' } };

/** A promotion belongs to one beacon; any other message also to every beacon of its facility. */
const isShownAt = ({ beacon: tie, beacon_promotion }: ProximityMessage, one: Beacon) =>
  tie?.beacon_id === one._id || (!beacon_promotion && tie?.facility?.facility_id === one.facility.facility_id);

async function entriesOf({ records, now }: Work, enterpriseId: number): Promise<BeaconMessage[]> {
  const there: Condition = { path: 'enterprise.enterprise_id', is: enterpriseId };
  const settings = await records.first(defaultUiSettings, there);
  if (settings?.screens?.bluetooth_screen?.is_screen_enabled !== true) return [];
  const messages = await records.find(proximityMessage, {
    all: [there, { path: 'start_datetime', to: now.toISOString() }, { path: 'end_datetime', from: now.toISOString() }],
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
        .filter((message) => isShownAt(message, one))
        .map((message): Greeting => ({
          message_title: message.message_title,
          message_description: message.message_description,
          message_type: message.message_type,
          message_file_path: message.message_file_path,
          message_file_name: message.message_file_name,
          link_to_screen: message.link_to_screen,
          start_datetime: message.start_datetime,
          end_datetime: message.end_datetime,
        })),
    };
  });
}

// Not a published file: that would show anybody the beacons' addresses, and messages before their time.
export default route('GET', 'api/v1/bluetoothscreen/:enterpriseId', {
  async handle(work, { params }) {
    const enterpriseId = Number(params['enterpriseId']);
    if (!Number.isSafeInteger(enterpriseId) || !mayActIn(work.caller, enterpriseId)) throw notAllowed();
    return entriesOf(work, enterpriseId);
  },
});
