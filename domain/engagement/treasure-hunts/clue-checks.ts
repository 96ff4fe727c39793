import type { TreasureHuntClue } from './treasure-hunt-clue.ts';
import type { Circle } from './treasure-hunt.ts';

export interface Position {
  readonly latitude: number;
  readonly longitude: number;
}

/** What a player shows for having reached a clue. */
export interface Proof {
  readonly position?: Position;
  readonly key?: string;
}

const EARTH_RADIUS_METERS = 6_371_000;
const radians = (degrees: number) => (degrees * Math.PI) / 180;

/** The haversine distance. */
export function metersBetween([latitude, longitude]: Circle['geo_coordinates'], to: Position): number {
  const a =
    Math.sin(radians(to.latitude - latitude) / 2) ** 2 +
    Math.sin(radians(to.longitude - longitude) / 2) ** 2 * Math.cos(radians(latitude)) * Math.cos(radians(to.latitude));
  return 2 * Math.atan2(Math.sqrt(a), Math.sqrt(1 - a)) * EARTH_RADIUS_METERS;
}

export const isWithin = (circle: Circle, position: Position): boolean =>
  metersBetween(circle.geo_coordinates, position) <= circle.radius_meters;

/** Phone keyboards add capitals and blanks by themselves. */
const plainKey = (key = '') => key.normalize('NFKC').trim().replace(/\s+/g, ' ').toLowerCase();

export function isProven(clue: TreasureHuntClue, { position, key }: Proof): boolean {
  if (clue.is_gps_enabled && clue.visibility && position && isWithin(clue.visibility, position)) return true;
  return !!clue.is_text_enabled && typeof key === 'string' && plainKey(key) === plainKey(clue.clue_key);
}
