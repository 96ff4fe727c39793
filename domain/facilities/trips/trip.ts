import type { FacilityFeature, FloorsData } from '../sites/floors-data.ts';

/** A facility as the trip's pages list it and as the trip stores it, whole, for the map to read. */
export interface TripCartEntry extends FacilityFeature {
  /** In the person's language. */
  facilityName: string;
  addedToCart?: boolean;
  /** Set where it can't be located. */
  locate?: boolean;
}

export const idOf = ({ facilityId, _id }: TripCartEntry): number => (typeof facilityId === 'number' ? facilityId : _id);
export const isSame = (a: TripCartEntry, b: TripCartEntry): boolean => String(idOf(a)) === String(idOf(b));

const marked = (one: TripCartEntry): TripCartEntry => ({ ...one, _id: idOf(one), addedToCart: true });

/** Nothing when the trip is full. No limit applies to its first entry. */
export function withEntry(trip: readonly TripCartEntry[], one: TripCartEntry, limit: number) {
  if (trip.some((entry) => isSame(entry, one))) return [...trip];
  return trip.length && trip.length >= limit ? undefined : [...trip, marked(one)];
}

export const withAll = (trip: readonly TripCartEntry[], listed: readonly TripCartEntry[], limit: number) =>
  [...trip, ...listed]
    .filter((one, place, all) => all.findIndex((first) => isSame(first, one)) === place)
    .slice(0, limit)
    .map(marked);

/** The trip's floors by name, the one that it starts on first. */
export const floorsOf = (trip: readonly TripCartEntry[]): string[] => [
  ...new Set(trip.map(({ properties }) => properties.level)),
];

/** The map page splits its query without decoding it, so a building's name loses the signs that would cut it. */
export function groupLocateQuery(building: FloorsData, first: TripCartEntry, floorIndex: number, enterpriseId: string) {
  const floor = building.floorsData?.[floorIndex];
  if (!floor) throw new RangeError(`The building has no floor ${floorIndex}`);
  return [
    '?ut=locate&sr=lcsinglefleet&pn=cartaddedassets&fp=true&cfn=fcurrentfloorname',
    `cfid=${first.facilityId}`,
    `cufloorid=${floor.floor_plan_facilityObj}`,
    `cfleetid=${first.facilityId}`,
    `cbn=${building.facility_name.replace(/[&=#?]/g, ' ')}`,
    `api=local&eid=${enterpriseId}`,
  ].join('&');
}

/** As many rows or tiles as fill the screen; nothing for a grid on a very wide one. */
export function pageSizeFor(isGrid: boolean, width: number, height: number): number | undefined {
  if (!isGrid) return Math.floor(height / 44);
  return width > 1440 ? undefined : Math.floor(width / (width < 1201 ? 103 : 111)) * Math.floor(height / 96);
}
