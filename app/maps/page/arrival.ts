import type { LatLng } from '../../../domain/facilities/sites/floor-files.ts';
import { cheapest, coordinateOf, metresBetween } from '../../../domain/maps/routing/geometry.ts';
import { page } from './page-state.ts';

/** All floors name the same entry point, but only on the first one is there a door. */
export const entranceFloor = (): string => page.thisGeoArea.gaFloors[0] ?? '';

/** Where people come onto a floor: by the door or, upstairs, by the staircase that is nearest to it. */
export function arrivalOn(floor: string): LatLng | undefined {
  const { gaFloorStairs = {} } = page.thisGeoArea;
  const door = page.entrycordinates[floor];
  if (!door || floor === entranceFloor()) return door;
  const distanceTo = (stairs: LatLng) => metresBetween(coordinateOf(door), coordinateOf(stairs));
  return cheapest(gaFloorStairs[floor] ?? [], distanceTo) ?? door;
}
