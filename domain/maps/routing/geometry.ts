import type { LatLng, Position } from '../../facilities/sites/floor-files.ts';

/** A point as the map widget and its routing control take it. */
export interface Coordinate {
  readonly lat: number;
  readonly lng: number;
}
export interface Waypoint {
  readonly latLng: Coordinate;
}

export const toPoint = ({ latLng }: Waypoint): Position => [latLng.lng, latLng.lat];
export const toLatLng = ([lng, lat]: Position): Coordinate => ({ lat, lng });
export const coordinateOf = ([lat, lng]: LatLng): Coordinate => ({ lat, lng });
export const pairOf = ({ lat, lng }: Coordinate): LatLng => [lat, lng];

const EARTH_RADIUS = 6_371_008.8;
export const deg2rad = (degrees: number): number => (degrees * Math.PI) / 180;

/** The great-circle distance. */
export function metresBetween(a: Coordinate, b: Coordinate): number {
  const h =
    Math.sin(deg2rad(b.lat - a.lat) / 2) ** 2 +
    Math.cos(deg2rad(a.lat)) * Math.cos(deg2rad(b.lat)) * Math.sin(deg2rad(b.lng - a.lng) / 2) ** 2;
  return 2 * Math.atan2(Math.sqrt(h), Math.sqrt(1 - h)) * EARTH_RADIUS;
}

export const lengthOf = (line: readonly Coordinate[]): number =>
  line.slice(1).reduce((sum, point, i) => sum + metresBetween(line[i]!, point), 0);

/** The initial bearing, in degrees clockwise from north. */
export function bearingOf(from: Coordinate, to: Coordinate): number {
  const [a, b, east] = [deg2rad(from.lat), deg2rad(to.lat), deg2rad(to.lng - from.lng)];
  const north = Math.cos(a) * Math.sin(b) - Math.sin(a) * Math.cos(b) * Math.cos(east);
  return ((Math.atan2(Math.sin(east) * Math.cos(b), north) * 180) / Math.PI + 360) % 360;
}

/** The first item of the least cost. An infinite cost never wins. */
export function cheapest<Item>(items: readonly Item[], costOf: (item: Item) => number): Item | undefined {
  let [best, least]: [Item | undefined, number] = [undefined, Infinity];
  for (const item of items) {
    const cost = costOf(item);
    if (cost < least) [best, least] = [item, cost];
  }
  return best;
}
