import type { FacilityType } from '../facilities/sites/facility-type.ts';
import type { Facility } from '../facilities/sites/facility.ts';
import { isLatLng, type LatLng } from '../facilities/sites/floor-files.ts';
import { pointAt, type FacilityFeature, type Point } from '../facilities/sites/floors-data.ts';
import { fullName } from '../records/person.ts';
import type { PersonRef } from '../records/references.ts';

export interface MapProperties extends Partial<Omit<FacilityFeature['properties'], 'special'>> {
  special?: 'true' | 'false' | boolean;
  'geometry/type'?: 'Point';
  /** The type's name by language code. */
  displayName?: Record<string, string>;
  image?: string;
  pin?: boolean;
  addedToCart?: boolean;
  fleetType?: string;
  predefinedPath?: boolean;
  routeName?: string;
}

/** What a marker stands for: a facility of the stored building, one of the server's reply, or a plain point. */
export interface MapFeature extends Partial<Omit<FacilityFeature, 'properties'>> {
  type: 'Feature';
  geometry: Point;
  properties: MapProperties;
  imageUrlAfterTransformation?: string;
  eventId?: '';
  facilityReservationId?: '';
  facilityReservationUserId?: '';
  facilityReservationStatus?: '';
  eventStatus?: '';
  reservedResourceId?: number | '';
  multiReservationCount?: number;
  fleetReservationId?: number;
  fleetReservationUserId?: number;
  /** A picture below the API base; a person's has either pair of keys. */
  imagePath?: string;
  imageName?: string;
  enterpriseResourcesImageFilePath?: string;
  enterpriseResourcesImageFileName?: string;
  /** Of a person: their profile, and whether they stand for a message or a call. */
  user_profile_id?: number;
  messageTo?: unknown;
  callTo?: unknown;
  /** The facility of a public event. */
  fleetObj?: { _id: number; imagePath?: string; imageName?: string };
  /** The angle by which its point was turned for a kiosk. */
  turnedBy?: number;
}

export interface MapReservation {
  _id: number;
  facility?: { facility_id: number };
  check_in_datetime?: string;
  reserved_by?: { user_profile_id: number };
}

export const MAP_FACILITY_FIELDS = [
  '_id',
  'facility_code',
  'facility_name',
  'facility_type',
  'floor_plan_facilityObj',
  'address',
  'settings',
  'status',
  'enterprise',
  'parent_facility_hierarchy',
] as const;

export interface FacilitiesMapReply {
  facilitiesData: Pick<Facility, (typeof MAP_FACILITY_FIELDS)[number]>[];
  /** Oldest first: the last one of a facility decides its colour. */
  reservationsData: MapReservation[];
  facilityTypesData: Pick<
    FacilityType,
    'facility_type_name' | 'facility_type_icon' | 'facility_type_background_color'
  >[];
}

export const STATUS_COLOURS = { FREE: '#00FF00', RESERVED: '#FFA500', CHECKED_IN: '#FF0000' } as const;
export const TRIP_GROUP = 'L60-SelectedAssets';
export const STAIRS_GROUP = 'L70-Staircase';

export const latLngOf = ({ geometry }: { geometry: Point }): LatLng => [
  geometry.coordinates[1],
  geometry.coordinates[0],
];

export const asTripStop = (feature: MapFeature): MapFeature => ({
  ...feature,
  properties: { ...feature.properties, special: 'true', addedToCart: true, fleetType: TRIP_GROUP },
});

const coloured = (colour: string | undefined) => ({ FacilityTypeBackgroundColor: colour, iconcolor: colour });

/** A feature for each facility that has coordinates. With `trip`, the ids of a trip's stops, only for those. */
export function CreateHeatMapJson(reply: FacilitiesMapReply, trip?: readonly number[]): { features: MapFeature[] } {
  const types = new Map(reply.facilityTypesData.map((type) => [type.facility_type_name, type]));
  const names = new Map<unknown, string>(reply.facilitiesData.map((one) => [one._id, one.facility_name]));
  const reservations = new Map(reply.reservationsData.map((one) => [one.facility?.facility_id, one]));

  const features = reply.facilitiesData.flatMap((one): MapFeature[] => {
    const point = one.address?.geo_coordinates;
    if (!isLatLng(point)) return [];
    const { is_transactable, is_special } = one.settings ?? {};
    const [type, held] = [types.get(one.facility_type.facility_type_name), reservations.get(one._id)];
    const isReservable = is_transactable !== false;
    const ownColour = isReservable ? STATUS_COLOURS.FREE : type?.facility_type_background_color;
    const heldColour = held && (held.check_in_datetime ? STATUS_COLOURS.CHECKED_IN : STATUS_COLOURS.RESERVED);
    const holder = held?.reserved_by?.user_profile_id;
    const feature: MapFeature = {
      parent_facility_hierarchy: one.parent_facility_hierarchy,
      type: 'Feature',
      facilityId: one._id,
      eventId: '',
      facilityReservationId: '',
      facilityReservationUserId: '',
      reservedResourceId: holder ?? '',
      facilityReservationStatus: '',
      eventStatus: '',
      is_transactable,
      is_special,
      fleetStatus: one.status.lookup_name,
      parentchild: isReservable,
      ...(isReservable && { multiReservationCount: 0 }),
      geometry: pointAt(point),
      properties: {
        level: names.get(one.floor_plan_facilityObj),
        facilityId: one.facility_code,
        facilityName: one.facility_name,
        enterpriseId: one.enterprise.enterprise_id,
        'geometry/type': 'Point',
        special: is_special ? 'true' : 'false',
        facilityType: one.facility_type.facility_type_name,
        ...coloured(heldColour ?? ownColour),
        iconName: type?.facility_type_icon,
      },
      ...(held && { fleetReservationId: held._id, fleetReservationUserId: holder }),
    };
    return [feature];
  });
  return { features: trip ? features.filter((one) => trip.includes(one.facilityId!)).map(asTripStop) : features };
}

/** In the order of their first appearance; `undefined` stands for the features without a colour. */
export const getUniqueColorPropertiesFromJson = (data: {
  features?: readonly MapFeature[];
}): (string | undefined)[] => [...new Set(data.features?.map(({ properties }) => properties?.iconcolor))];

/**
 * The server's reply has the live state; the stored building adds pictures, translations and the facility's own icon,
 * and whatever the reply leaves empty, such as the colour of a type without one.
 */
export function completedBy(live: MapFeature, stored: MapFeature | undefined): MapFeature {
  if (!stored) return live;
  const known = Object.fromEntries(Object.entries(live.properties).filter(([, value]) => (value ?? '') !== ''));
  const iconName = stored.properties.iconName ?? live.properties.iconName;
  return { ...stored, ...live, properties: { ...stored.properties, ...known, iconName } };
}

/** What the app asks the map to ring: a facility, and the person who is in it when it is they who are located. */
export interface Selection {
  readonly facilityId: number;
  readonly person?: PersonRef;
}

/** A room's marker, standing for the person who is in it. Its details lead back to the screen that located them. */
export const asPerson = (room: MapFeature, person: PersonRef, language: string, screen?: string): MapFeature => ({
  ...room,
  name: { [language]: fullName(person) },
  imagePath: person.user_image_path,
  imageName: person.user_image_name,
  user_profile_id: person.user_profile_id,
  messageTo: screen === 'messagehistory',
  callTo: screen === 'callhistory',
  properties: {
    ...room.properties,
    facilityTypeDisplayName: room.name?.[language] || room.properties.facilityName,
    iconName: 'fa-user',
    facilityImageFileName: undefined,
  },
});

export const isOnFloor = ({ properties }: MapFeature, floor: string | null): boolean =>
  floor !== null && (properties?.level ?? '0') === floor;

export const isTourStop = ({ addedToCart, predefinedPath }: MapProperties): boolean =>
  addedToCart === true || predefinedPath === true;

/** The key of the special group that a feature belongs to, if it is special. */
export function specialGroupOf(properties: MapProperties, language: string, inTrip: boolean): string | undefined {
  if (properties.special !== 'true' && properties.special !== true) return undefined;
  if (inTrip && properties.addedToCart) return TRIP_GROUP;
  if (inTrip && properties.predefinedPath !== undefined) return properties.routeName;
  return typeNameOf(properties, language);
}

export const typeNameOf = ({ displayName, facilityType }: MapProperties, language: string): string | undefined =>
  (language !== 'en' && displayName?.[language]) || facilityType;
