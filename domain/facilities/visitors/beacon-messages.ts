import type { ProximityMessage } from '../../messaging/proximity-message.ts';
import type { EnterpriseRef } from '../../records/references.ts';

export type Greeting = Pick<
  ProximityMessage,
  | 'message_title'
  | 'message_description'
  | 'message_type'
  | 'message_file_path'
  | 'message_file_name'
  | 'link_to_screen'
  | 'start_datetime'
  | 'end_datetime'
>;

/** An entry of a beacon messages file: how a beacon is recognised, where it stands and what is shown near it. */
export interface BeaconMessage {
  beacon_id: number;
  beacon_name: string;
  beacon_address: string;
  display_duration_in_sec?: number | string;
  cool_off_period_in_min?: number | string;
  beacon: { beacon_id: number; beacon_name: string };
  facility: { _id: number; facility_name: string };
  facilityId: { _id: number; facilityName: string };
  enterprise: EnterpriseRef;
  messages?: Greeting[];
}

export const BEACON_MESSAGES_FILE = 'beacon_messages.json';

/** For a beacon without a period of its own. */
const USUAL_COOL_OFF_MINUTES = 5;

export const coolOffMs = ({ cool_off_period_in_min: minutes }: { cool_off_period_in_min?: number | string }): number =>
  (Number.parseFloat(String(minutes)) >= 0 ? Number.parseFloat(String(minutes)) : USUAL_COOL_OFF_MINUTES) * 60_000;

const bare = (address = '') => address.replace(/[\s:-]/g, '').toLowerCase();

/** iOS and browsers hide a device's address, so the name that it announces counts too. */
export const messageFor = (entries: readonly BeaconMessage[], device: { id: string; name?: string }) =>
  entries.find(({ beacon_address }) =>
    [device.id, device.name].some((one) => one && bare(one) === bare(beacon_address)),
  ) ?? entries.find(({ beacon_name }) => beacon_name === device.name);

export const greetingsAt = ({ messages = [] }: BeaconMessage, now: Date): Greeting[] =>
  messages.filter((one) => new Date(one.start_datetime) <= now && now < new Date(one.end_datetime));
