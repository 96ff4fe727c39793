import type { LatLng } from '../../../../domain/facilities/sites/floor-files.ts';
import { latLngOf } from '../../../../domain/maps/map-features.ts';
import { cheapest, coordinateOf, metresBetween, toLatLng } from '../../../../domain/maps/routing/geometry.ts';
import { addLineStringToNetwork, Router } from '../../../../domain/maps/routing/router.ts';
import { specialLabelOf } from '../../../../domain/maps/routing/tour.ts';
import { buildingFeatures } from '../layer/floor-drawing.ts';
import { floorRouter, outdoorPrefix, withRouter } from './floor-router.ts';
import { removeIndoorRoute, showIndoorRoute } from './indoor-route.ts';
import { entrance, routeBetween, type Place } from './navigation.ts';
import { fetchWalks } from './route-service.ts';

/** Puts the outdoor walk in front of the one route that `showRoute` draws. False when there is no such walk. */
async function afterWalk(start: LatLng, gate: LatLng, showRoute: () => Promise<void>): Promise<boolean> {
  const [walk] = await fetchWalks(start, gate);
  if (!walk) return false;
  outdoorPrefix.mOutdoorWaypoints = [{ latLng: coordinateOf(start) }];
  outdoorPrefix.mOutdoorCoordinates = walk.points.coordinates.slice(0, -1).map(toLatLng);
  await showRoute();
  outdoorPrefix.mOutdoorWaypoints = outdoorPrefix.mOutdoorCoordinates = [];
  return true;
}

export const findOutdoorPath = (start: LatLng, gate: LatLng, end: LatLng): Promise<boolean> =>
  afterWalk(start, gate, () => showIndoorRoute(gate, end, false, false));

/** Makes the walk a path of the floor. It joins the others only where it shares a vertex with them. */
export async function findOutdoorPath2(start: LatLng, gate: LatLng, end: LatLng): Promise<void> {
  const [walk] = await fetchWalks(start, gate);
  if (!walk) return;
  await withRouter(() => {
    const floor = floorRouter();
    addLineStringToNetwork(floor.network!, walk.points.coordinates);
    removeIndoorRoute();
    floor.router = new Router(floor.network!, outdoorPrefix);
    void showIndoorRoute(start, end, false, false);
  });
}

/** From outdoors to a place in the building: through the nearest gate, or else the first floor's entry point. */
export async function walkIn(start: LatLng, to: Place): Promise<boolean> {
  const gates = buildingFeatures()
    .filter(({ properties }) => specialLabelOf(properties.facilityType ?? '') === 'Gate')
    .map((gate): Place => ({ floor: gate.properties.level!, point: latLngOf(gate) }));
  const gate = cheapest(gates, ({ point }) => metresBetween(coordinateOf(start), coordinateOf(point))) ?? entrance();
  return !!gate && afterWalk(start, gate.point, () => routeBetween(gate, to).then(() => withRouter(() => undefined)));
}
