import type { LatLng } from '../facilities/sites/floor-files.ts';
import { isTourStop, typeNameOf, type MapFeature } from './map-features.ts';

export interface VisibilityRules {
  /** The special type whose markers alone are shown. */
  readonly chosenType: string | false;
  readonly language: string;
  readonly locatedId: number;
  readonly searchedId: number;
  readonly searchesNames: boolean;
}

export function isShown({ facilityId, properties }: MapFeature, rules: VisibilityRules): boolean {
  const isSearched = facilityId === rules.searchedId;
  if (rules.chosenType !== false) return isSearched || typeNameOf(properties, rules.language) === rules.chosenType;
  if (properties.special !== 'true' || isTourStop(properties)) return true;
  return facilityId === rules.locatedId || (rules.searchesNames && isSearched);
}

const METRES_PER_DEGREE = 111_320;

/** Of the items in a square of `side` metres around each centre, the `count` nearest to that centre. */
export function nearestAround<Item>(
  items: readonly Item[],
  pointOf: (item: Item) => LatLng,
  centres: readonly (LatLng | undefined)[],
  side: number,
  count: number,
): Set<Item> {
  const around = ([latitude, longitude]: LatLng) =>
    items
      .map((item) => {
        const point = pointOf(item);
        const north = Math.abs(point[0] - latitude) * METRES_PER_DEGREE;
        const east = Math.abs(point[1] - longitude) * METRES_PER_DEGREE * Math.cos((latitude * Math.PI) / 180);
        return { item, isInside: Math.max(north, east) <= side / 2, distance: Math.hypot(north, east) };
      })
      .filter(({ isInside }) => isInside)
      .sort((a, b) => a.distance - b.distance)
      .slice(0, count || 0)
      .map(({ item }) => item);
  return new Set(centres.flatMap((centre) => (centre ? around(centre) : [])));
}
