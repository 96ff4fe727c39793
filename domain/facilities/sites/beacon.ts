import { text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';

/** A Bluetooth beacon that an enterprise has placed at a facility. */
export interface Beacon extends TenantRecord {
  beacon_name: string;
  beacon_address: string;
  display_duration_in_sec?: number;
  cool_off_period_in_min?: number;
  facility_type?: { facility_type_id: number; facility_type_name: string };
  facility?: { facility_id: number; facility_name: string };
}

export const beacon = core<Beacon>({
  path: 'beacons',
  display: 'beacon_name',
  fields: { beacon_name: text({ required: true, max: 120 }), beacon_address: text({ required: true, max: 40 }) },
});
