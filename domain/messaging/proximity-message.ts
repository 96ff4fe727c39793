import { datetime, file, flag, list, lookup, reference, text } from '../records/fields.ts';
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
    facility_type?: { facility_type_id: number; facility_type_name: string };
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

export const proximityMessage = core<ProximityMessage>({
  path: 'beaconmessages',
  display: 'message_title',
  search: ['message_title', 'message_description', 'beacon.beacon_name'],
  page: 'BEACON_MESSAGES',
  fields: {
    'beacon.beacon_id': reference('beacons', { flat: true, copy: ['beacon_name'] }),
    'beacon.facility_type': reference('facilitytypes', { id: 'facility_type_id', copy: ['facility_type_name'] }),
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
  indexed: ['start_datetime', 'end_datetime', 'message_type.lookup_name', 'beacon.beacon_id'],
});

export const storedCoordinate = (typed: unknown): string =>
  String(typed ?? '')
    .trim()
    .replace('+', '%2B');
export const typedCoordinate = (stored = ''): string => stored.replace('%2B', '+');

/** Whether a latitude (90) or a longitude (180) is empty or within its range. */
export const isCoordinate = (typed: unknown, limit: 90 | 180): boolean => Math.abs(Number(typed ?? '')) <= limit;

export const endsBeforeStart = (start: unknown, end: unknown): boolean =>
  new Date(String(end)) < new Date(String(start));
