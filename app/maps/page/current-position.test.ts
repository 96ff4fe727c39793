/*
 * Stores a position and checks whether it is accepted as a starting point.
 */
import L from 'leaflet';
import { expect, it } from 'vitest';
import { mapKeys as keys } from '../../../domain/maps/map-keys.ts';
import { currentPosition } from './current-position.ts';
import type { GeoAreaLayer } from './layer/geo-area-layer.ts';
import { page } from './page-state.ts';

it("a tour starts from the person's position only on the site", () => {
  page.thisGeoArea = { planBounds: () => L.latLngBounds([10, 20], [10.001, 20.001]) } as GeoAreaLayer;
  const startFrom = (latitude: number, longitude: number) => {
    localStorage.setItem(keys.CURRENT_POSITION, JSON.stringify({ latitude, longitude }));
    return currentPosition();
  };
  // The plan is 0.001 degrees high, so padding by half of that moves its upper edge to 10.0015:
  // latitude 10.0012 is off the plan yet still counts.
  expect(startFrom(10.0012, 20)).toEqual([10.0012, 20]);
  expect(startFrom(10.3, 20)).toBeUndefined();
});
