import { type FacilityTypeRef, facilityTypeReference } from '../facilities/sites/facility-type.ts';
import { datetime, file, flag, list, lookup, reference, text } from '../records/fields.ts';
import { endsAfter } from '../records/period-rules.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../records/references.ts';

/** The screen of the app that a message leads to. */
export interface LinkToScreen {
  screen_type?: LookupRef;
  object_id?: string;
  navigation_id?: string;
  navigation_path?: string;
  params?: unknown[];
}

/** What phones show near a beacon or a facility, for a time. */
export interface ProximityMessage extends TenantRecord {
  beacon?: {
    beacon_id?: number;
    beacon_name?: string;
    facility_type?: FacilityTypeRef;
    facility?: { facility_id: number; facility_name: string };
  };
  /** Tied to the beacon, not to the facility. */
  beacon_promotion?: boolean;
  /** Latitude, then longitude, as `storedCoordinate` writes them. */
  geo_coordinates?: string[];
  message_title: string;
  message_description?: string;
  message_type: LookupRef;
  start_datetime: string;
  end_datetime: string;
  link_to_screen?: LinkToScreen;
  message_file_path?: string;
  message_file_name?: string;
  message_thumbnail_path?: string;
}

export const storedCoordinate = (typed: unknown): string =>
  String(typed ?? '')
    .trim()
    .replace('+', '%2B');
export const typedCoordinate = (stored = ''): string => stored.replace('%2B', '+');

/** The highest latitude and longitude. */
const LIMITS = [90, 180] as const;

export const proximityMessage = core<ProximityMessage>({
  path: 'beaconmessages',
  display: 'message_title',
  search: ['message_title', 'message_description', 'beacon.beacon_name'],
  page: 'BEACON_MESSAGES',
  fields: {
    'beacon.beacon_id': reference('beacons', { flat: true, copy: ['beacon_name'] }),
    'beacon.facility_type': facilityTypeReference(),
    'beacon.facility': reference('facilities', {
      id: 'facility_id',
      copy: ['facility_name'],
      within: { 'facility_type.facility_type_id': 'beacon.facility_type.facility_type_id' },
    }),
    beacon_promotion: flag(false),
    geo_coordinates: list(),
    message_title: text({ required: true, max: 30 }),
    message_description: text({ max: 1000 }),
    message_type: lookup('MESSAGE_TYPES', { required: true }),
    start_datetime: datetime({ required: true }),
    end_datetime: datetime({ required: true }),
    'link_to_screen.screen_type': lookup('SCREEN_TYPES'),
    'link_to_screen.object_id': text({ max: 40 }),
    'link_to_screen.navigation_id': text({ max: 40 }),
    'link_to_screen.navigation_path': text({ max: 200 }),
    message_file_path: file('messageFile', 'message_file_name', { public: true }),
    message_thumbnail_path: text({ owned: true }),
  },
  rules: [
    endsAfter('start_datetime', 'end_datetime', { or: 'sameTime' }),
    ({ geo_coordinates = [] }) => {
      const place = LIMITS.findIndex(
        (limit, i) => !(Math.abs(Number(typedCoordinate(String(geo_coordinates[i] ?? '')))) <= limit),
      );
      return place < 0
        ? undefined
        : { text: `PROXIMITY_MESSAGES.UP_TO_${LIMITS[place]}`, field: `geo_coordinates.${place}` };
    },
  ],
  indexed: ['start_datetime', 'end_datetime', 'message_type.lookup_name', 'beacon.beacon_id'],
});
