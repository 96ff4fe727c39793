import type { LatLng } from '../../../domain/facilities/sites/floor-files.ts';
import { onMap } from './kiosk-rotation.ts';
import { page } from './page-state.ts';
import { keys, storedObject } from './storage.ts';

/** Where the person is, when the app knows it. Anyone who looks from home comes in by the door, like a visitor. */
export function currentPosition(): LatLng | undefined {
  const position = storedObject<{ latitude: number; longitude: number }>(keys.CURRENT_POSITION);
  const point = position && onMap([position.latitude, position.longitude]);
  const site = page.thisGeoArea.planBounds()?.pad(0.5);
  return point && (!site || site.contains(point)) ? point : undefined;
}
