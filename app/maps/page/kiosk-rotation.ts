import { turned, type LatLng } from '../../../domain/facilities/sites/floor-files.ts';
import { pointAt, type Point } from '../../../domain/facilities/sites/floors-data.ts';
import { latLngOf } from '../../../domain/maps/map-features.ts';
import type { MapUrlParams } from '../../../domain/maps/map-url-params.ts';
import { page } from './page-state.ts';
import { isOn, keys, stored } from './storage.ts';

/** By how many degrees this kiosk shows the building turned; 0 on any other device. */
export function kioskAngle({ api }: MapUrlParams): number {
  const angle = Number(stored(stored(keys.ENTERPRISE_ID) ? keys.ROTATION_ANGLE : keys.PARENT_ROTATION_ANGLE));
  const isKiosk = isOn(api === 'local' ? keys.CHECK_IS_KIOSK : keys.KIOSK_EXIT);
  return (isKiosk && isOn(keys.KIOSK_MAP_ORIENTATION) && angle % 360) || 0;
}

/** Where a point of the real world is on the map. */
export const onMap = (point: LatLng): LatLng =>
  page.rotation ? turned(point, page.rotation.centre, page.rotation.angle) : point;

export const featureOnMap = <Feature extends { geometry: Point; turnedBy?: number }>(feature: Feature): Feature =>
  page.rotation && !feature.turnedBy
    ? { ...feature, geometry: pointAt(onMap(latLngOf(feature))), turnedBy: page.rotation.angle }
    : feature;
