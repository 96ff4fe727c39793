import { statusRules } from '../../records/action-rules.ts';
import { list, lookup, number, object, reference, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { NOT_VALID } from '../../records/rules.ts';
import { facilityTypeReference, type FacilityTypeRef } from './facility-type.ts';
import { isLatLng } from './floor-files.ts';

/** A Bluetooth beacon that an enterprise has placed at a facility. */
export interface Beacon extends TenantRecord {
  beacon_name: string;
  beacon_type?: LookupRef;
  beacon_address: string;
  display_duration_in_sec: number;
  cool_off_period_in_min: number;
  facility_type: FacilityTypeRef;
  /** The coordinates are latitude, then longitude, as typed: see `storedCoordinate`. */
  facility: { facility_id: number; facility_name: string; geo_coordinates?: string[] };
  status: LookupRef;
  reason_activate?: LookupRef;
  reason_inactivate?: LookupRef;
}

export const storedCoordinate = (typed: string): string => typed.replace('+', '%2B');
export const typedCoordinate = (stored: string): string => stored.replace('%2B', '+');
const numberOf = (stored: unknown) => (typeof stored === 'string' && stored ? Number(typedCoordinate(stored)) : NaN);

export const beacon = core<Beacon>({
  path: 'beacons',
  page: 'BEACONS',
  display: 'beacon_name',
  search: ['beacon_name', 'beacon_address', 'facility.facility_name'],
  actions: statusRules,
  fields: {
    beacon_name: text({ required: true, max: 120 }),
    beacon_type: lookup('BEACON_TYPES'),
    beacon_address: text({ required: true, max: 60 }),
    display_duration_in_sec: number({ required: true, min: 1, max: 3600 }),
    cool_off_period_in_min: number({ required: true, min: 0, max: 1440 }),
    facility_type: facilityTypeReference({ required: true }),
    facility: object(),
    'facility.facility_id': reference('facilities', {
      flat: true,
      required: true,
      copy: ['facility_name'],
      within: { 'facility_type.facility_type_id': 'facility_type.facility_type_id' },
    }),
    'facility.geo_coordinates': list(),
    status: lookup('ENTERPRISE_STATUSES'),
    reason_activate: lookup('REASONS_PLACE_ACTIVATE'),
    reason_inactivate: lookup('REASONS_PLACE_INACTIVATE'),
  },
  rules: [
    ({ facility: { geo_coordinates: point } = {} }) =>
      !point || isLatLng(point.map(numberOf)) ? undefined : { text: NOT_VALID, field: 'facility.geo_coordinates' },
  ],
  indexed: ['beacon_name', 'facility.facility_id', 'status.lookup_name'],
});
