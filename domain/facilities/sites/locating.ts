import type { PersonRef } from '../../records/references.ts';
import type { Facility } from './facility.ts';

/** Where a facility or a person is. Without a `buildingCode` it is on no floor plan. */
export interface BuildingLocation {
  buildingCode: string;
  currentFloor?: string;
  currentFloorId?: number;
  facilityId?: number;
  /** Latitude, then longitude. */
  facilityCoordinates?: number[];
  /** The facility, or what it lies in, is closed: no plan shows it. */
  is_closed?: boolean;
  /** Who is there, when a person was asked for. */
  person?: PersonRef;
}

/** Named, since facilities store the latitude first and events the longitude. */
export interface Coordinates {
  readonly latitude?: number;
  readonly longitude?: number;
}
export type Place = Coordinates &
  Pick<NonNullable<Facility['address']>, 'address_line1' | 'address_line2' | 'city' | 'state' | 'ZIP'>;

export function placeOf({ address = {} }: Pick<Facility, 'address'>): Place {
  const [latitude, longitude] = address.geo_coordinates ?? [];
  return { ...address, latitude, longitude };
}

/** What a maps application is asked for: the coordinates unless one is 0 or missing, else the address. */
export function placeQuery({ latitude, longitude, address_line1, address_line2, city, state, ZIP }: Place): string {
  if (latitude && longitude) return `${latitude},${longitude}`;
  const region = [state?.state_name, ZIP].filter(Boolean).join(' ');
  return [address_line1, address_line2, city, region].filter(Boolean).join(',');
}

export interface MapTarget {
  /** The storage keys that hold the building file and the floor's name. */
  readonly buildingKey: string;
  readonly floorKey: string;
  readonly page: string;
  /** The map works from the stored file alone. */
  readonly isLocal: boolean;
  readonly facilityId: number;
  readonly floorId: number;
  readonly buildingName: string;
  readonly enterpriseId: number;
}

/** The map page splits its query without decoding it, so a building's name loses the signs that would cut it. */
export const singleLocateQuery = (target: MapTarget): string =>
  [
    '?ut=locate',
    `sr=${target.buildingKey}`,
    `pn=${target.page}`,
    'fp=true',
    `cfn=${target.floorKey}`,
    `cfid=${target.facilityId}`,
    `cfleetid=${target.facilityId}`,
    `cufloorid=${target.floorId}`,
    ...(target.isLocal ? ['api=local'] : []),
    `cbn=${target.buildingName.replace(/[&=#?]/g, ' ')}`,
    `eid=${target.enterpriseId}`,
  ].join('&');
