import type { NavPath, NavPathNetwork, Position } from '../../facilities/sites/floor-files.ts';

const METRES_PER_DEGREE = 111_195.08;

/** Metres east and north of a point near the equator. */
export const at = (east: number, north: number): Position => [
  10 + east / METRES_PER_DEGREE,
  0.001 + north / METRES_PER_DEGREE,
];

export const line = (coordinates: Position[], properties: NavPath['properties'] = {}): NavPath => ({
  type: 'Feature',
  properties: { highway: 'motorway', ...properties },
  geometry: { type: 'LineString', coordinates },
});

export const networkOf = (...features: NavPath[]): NavPathNetwork => ({ type: 'FeatureCollection', features });

/** Whole numbers below a limit, the same ones for the same seed. */
export function randomNumbers(seed: number): (below: number) => number {
  let state = seed * 7919;
  return (below) => (state = (state * 48_271) % 2_147_483_647) % below;
}
