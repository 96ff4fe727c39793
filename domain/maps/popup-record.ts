import type { EventPerson } from '../events/event.ts';
import { typeWordOf } from '../facilities/sites/facility-type.ts';
import { isLatLng } from '../facilities/sites/floor-files.ts';
import { pointAt, type Point } from '../facilities/sites/floors-data.ts';
import { valueAt } from '../records/paths.ts';
import type { MapFeature } from './map-features.ts';
import type { MapUrlParams } from './map-url-params.ts';

export type RecordKind = 'facilities' | 'facilityreservations' | 'publicevents';

export type Person = Pick<EventPerson, 'user_profile_id'>;

export interface PopupVisual {
  thumbnailPath?: string;
  visualFilePath: string;
  visualFileName: string;
}

/** The record behind a popup: a facility, a reservation, a public event, or the marker's own feature. */
export interface PopupRecord {
  _id?: number;
  is_transactable?: boolean | '';
  geometry?: Point;
  reservation_status?: { lookup_name?: string };
  event?: { event_id?: number | '' } | null;
  settings?: { is_events_enabled?: boolean };
  reserved_by?: Person;
  eventsData?: { organizer?: Person; privacy_type?: { lookup_name: string } };
  eventRegistrationsData?: { user_profile?: Person }[];
  multiReservations?: number;
  visuals?: PopupVisual[];
  enterpriseIcon?: string;
  firstName?: string;
  lastName?: string;
}

type Marked = Pick<
  MapFeature,
  'facilityId' | 'fleetId' | 'fleetReservationId' | 'multiReservationCount' | 'is_transactable'
>;

export const hasSeveralReservations = (feature: Marked): boolean => (feature.multiReservationCount ?? 0) > 1;

export function kindOf(feature: Marked, { pn }: MapUrlParams): RecordKind {
  if (feature.fleetReservationId && !hasSeveralReservations(feature)) return 'facilityreservations';
  return pn === 'publicevents' && feature.is_transactable === true ? 'publicevents' : 'facilities';
}

export function recordRequestOf(kind: RecordKind, feature: Marked, { cstdate, ceddate }: MapUrlParams): string {
  const ids = {
    facilities: feature.facilityId,
    facilityreservations: feature.fleetReservationId,
    publicevents: feature.fleetId,
  };
  return kind === 'publicevents' && cstdate && ceddate
    ? `api/v1/${kind}/${cstdate}/${ceddate}/${ids[kind]}`
    : `api/v1/${kind}/${ids[kind]}?maplocate=true`;
}

const ADDRESS = {
  address_line1: 'address.address_line1',
  address_line2: 'address.address_line2',
  city: 'address.city',
  ZIP: 'address.ZIP',
  state: 'address.state.state_name',
  country: 'address.country.lookup_name',
};
const OF_BOTH = ['facility_name', 'facility_image_file_name', 'address', 'facility_type'];

/** Rows are found at any depth, so what they should show is copied to the top, and what would mislead is dropped. */
const FLATTENING = {
  facilities: {
    copied: { ...ADDRESS, is_transactable: 'settings.is_transactable' },
    point: 'address.geo_coordinates',
    dropped: [...OF_BOTH, 'contact_details', 'floor_plan_facility_Obj'],
  },
  facilityreservations: {
    copied: {
      ...ADDRESS,
      is_transactable: 'facilityInfo.settings.is_transactable',
      fname: 'reserved_by.f_name',
      lname: 'reserved_by.l_name',
      phone: 'contactsDetails.phone',
      phone_country_code: 'contactsDetails.phone_country_code.lookup_name',
    },
    point: 'facilityInfo.address.geo_coordinates',
    dropped: [
      ...OF_BOTH,
      'contactsDetails',
      'updated_by',
      'facility.facility_name',
      'facilityInfo',
      'eventsData.contact_details',
      'eventsData.address',
    ],
  },
};

function drop(record: object, path: string): void {
  const [first, second] = path.split('.') as [string, string?];
  const holder = second ? valueAt(record, first) : record;
  if (holder && typeof holder === 'object') Reflect.deleteProperty(holder, second ?? first);
}

export function adaptedRecord(kind: RecordKind, reply: object): PopupRecord {
  if (kind === 'publicevents') return reply;
  const { copied, point, dropped } = FLATTENING[kind];
  const coordinates = valueAt(reply, point);
  const record = {
    ...(JSON.parse(JSON.stringify(reply)) as PopupRecord),
    ...Object.fromEntries(Object.entries(copied).map(([key, path]) => [key, valueAt(reply, path) ?? ''])),
    facility_type_name:
      valueAt(reply, 'facility_type.facility_type_display_name') ||
      typeWordOf(String(valueAt(reply, 'facility_type.facility_type_name') ?? '')),
    geometry: isLatLng(coordinates) ? pointAt(coordinates) : undefined,
    ...(kind === 'facilities' && { reservation_status: { lookup_name: '' } }),
  };
  for (const path of dropped) drop(record, path);
  if (!record.event?.event_id) drop(record, 'event.event_name');
  return record;
}
