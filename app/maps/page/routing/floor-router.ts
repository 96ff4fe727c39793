import type { LatLng, NavPathNetwork } from '../../../../domain/facilities/sites/floor-files.ts';
import { cheapest, coordinateOf } from '../../../../domain/maps/routing/geometry.ts';
import { Router, type OutdoorPrefix } from '../../../../domain/maps/routing/router.ts';
import { setSpinner } from '../app-window.ts';
import { readJson } from '../requests.ts';

export const outdoorPrefix: OutdoorPrefix = {};

/** One floor's network, from the moment that it is asked for. */
interface FloorRouter {
  geoJsonURL?: string;
  loaded?: Promise<unknown>;
  network?: NavPathNetwork;
  router?: Router;
}

let floor: FloorRouter = {};
export const floorRouter = (): FloorRouter => floor;

/** False when that network is there already, or on its way. One that fails to load is asked for again next time. */
export function loadNetwork(url: string | undefined): boolean {
  if (url && url === floor.geoJsonURL) return false;
  const own: FloorRouter = (floor = { geoJsonURL: url });
  if (url)
    own.loaded = readJson<NavPathNetwork>(url)
      .then((network) => Object.assign(own, { network, router: new Router(network!, outdoorPrefix) }))
      .catch(() => delete own.geoJsonURL);
  return true;
}

/** Acts at once when the router is there, or else when it has loaded, unless another floor's has taken its place. */
export async function withRouter(action: (router: Router) => void): Promise<void> {
  const own = floor;
  if (!own.router) await own.loaded;
  if (own === floor && own.router) action(own.router);
}

/** The time that it takes to walk, in seconds; infinite where there is no way. */
export const findPath = (from: LatLng, to: LatLng): number =>
  floor.router?.pathBetween(coordinateOf(from), coordinateOf(to))?.weight ?? Infinity;

export const quickestOf = (from: LatLng, pois: readonly LatLng[]): LatLng | undefined =>
  cheapest(pois, (poi) => findPath(from, poi));

export function getNearestPOI(from: LatLng, pois: readonly LatLng[]): LatLng | null {
  setSpinner(false);
  return quickestOf(from, pois) ?? null;
}
