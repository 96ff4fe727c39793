import type { AddressEntry } from '../../admin/tenants/enterprise.ts';
import { flag, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';

/** How far ahead and for how long a facility can be booked. A window that is not set limits nothing. */
export interface ReservationWindows {
  advanced_reservation_window_in_days?: number | null;
  early_checkin_window_in_mins?: number | null;
  expiration_grace_period_in_mins?: number | null;
  max_reservation_window_in_hrs?: number | null;
}

/** A building, a room or a ground of an enterprise. */
export interface Facility extends TenantRecord {
  facility_name: string;
  branch?: { branch_id: number; branch_name: string; branch_short_name: string };
  facility_type?: { facility_type_id: number; facility_type_name: string };
  facilityTypeAttributes?: { attribute_name: string; attribute_values: (string | number)[] }[];
  settings?: ReservationWindows & { is_events_enabled?: boolean };
  /** The coordinates are longitude, then latitude. */
  address?: Partial<AddressEntry> & { geo_coordinates?: number[] };
  /** Its name by language. */
  name?: Record<string, string>;
  contact_details?: { email?: string; phone?: string };
  facility_image_file_path?: string;
  facility_image_file_name?: string;
  facility_icon_file_name?: string;
  visuals?: { visual_file_path?: string; visual_file_name?: string }[];
  /** The building whose plan shows it, and its floor there. */
  buildingCode?: string;
  floor_plan_facilityObj?: string | number;
  is_enabled: boolean;
}

export const facility = core<Facility>({
  path: 'facilities',
  display: 'facility_name',
  fields: { facility_name: text({ required: true, max: 120 }), is_enabled: flag(true) },
  indexed: ['facility_name'],
});
