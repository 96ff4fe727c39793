import type { NavPath, NavPathNetwork, Position } from '../../facilities/sites/floor-files.ts';
import { cheapest, lengthOf, metresBetween, toLatLng, toPoint, type Coordinate, type Waypoint } from './geometry.ts';
import { PathFinder, type FoundPath, type Weights } from './path-finder.ts';
import { _getInstructions, type RouteInstruction } from './turn-instructions.ts';

/** In km/h. "motorway" is the type of walking paths. */
export const highwaySpeeds: Readonly<Record<string, number>> = {
  motorway: 5,
  trunk: 90,
  primary: 80,
  secondary: 70,
  tertiary: 50,
  unclassified: 50,
  road: 50,
  residential: 30,
  service: 30,
  living_street: 20,
};
const USUAL_PACE = 0.9;
const LINK_PACE = 0.7;

export function speedOf({ maxspeed, highway }: NavPath['properties']): number {
  if ((maxspeed ?? '') !== '') return Number(maxspeed);
  if (typeof highway !== 'string') throw new Error('A path has neither a type nor a speed');
  const [type = '', link] = highway.split('_link');
  return (highwaySpeeds[type] ?? 0) * USUAL_PACE * (link === undefined ? 1 : LINK_PACE);
}

export function weightFn(a: Position, b: Position, properties: NavPath['properties']): Weights {
  const speed = speedOf(properties);
  if (!(speed > 0)) return {};
  const seconds = metresBetween(toLatLng(a), toLatLng(b)) / (speed / 3.6);
  const isOneWay = (properties.oneway ?? 'no') !== 'no' || properties.junction === 'roundabout';
  return { forward: seconds, backward: isOneWay ? undefined : seconds };
}

export interface Route {
  readonly name: string;
  /** Snapped to the network. */
  readonly waypoints: readonly Waypoint[];
  readonly inputWaypoints: readonly Waypoint[];
  readonly summary: { readonly totalDistance: number; readonly totalTime: number };
  readonly coordinates: readonly Coordinate[];
  readonly instructions: readonly RouteInstruction[];
}
export type RouteResult = Route[];

export const NO_ROUTE = { status: 1, message: "Can't find route." } as const;
export type RouteCallback = (error: typeof NO_ROUTE | null, routes?: RouteResult) => void;

/** An outdoor walk that comes before the route, but doesn't count in its totals. */
export interface OutdoorPrefix {
  mOutdoorWaypoints?: readonly Waypoint[];
  mOutdoorCoordinates?: readonly Coordinate[];
}

/** Finds routes over one floor's paths, for the routing control. */
export class Router {
  readonly _pathFinder: PathFinder;
  /** Where waypoints snap to: the vertices that can be left. */
  readonly _points: readonly Position[];
  readonly #prefix: OutdoorPrefix;

  /** Throws when the network has a line without a speed, or none to walk on. The prefix is read at every routing. */
  constructor(network: NavPathNetwork, prefix: OutdoorPrefix = {}) {
    this._pathFinder = new PathFinder(network, weightFn);
    this._points = this._pathFinder.vertices.filter(({ edges }) => edges.size).map(({ position }) => position);
    this.#prefix = prefix;
    if (!this._points.length) throw new Error('The network has no path to walk on');
  }

  /** The quickest path between the vertices nearest to two points. */
  pathBetween(from: Coordinate, to: Coordinate): FoundPath | undefined {
    return this._pathFinder.findPath(this.#snap(from), this.#snap(to));
  }

  route(inputWaypoints: readonly Waypoint[], callback: RouteCallback, context?: unknown): void {
    const snapped = inputWaypoints.map(({ latLng }) => ({ latLng: toLatLng(this.#snap(latLng)) }));
    const legs = snapped.slice(1).map((end, i) => this._pathFinder.findPath(toPoint(snapped[i]!), toPoint(end)));
    if (!legs.every((leg) => !!leg)) return callback.call(context, NO_ROUTE);

    const indoors = legs.flatMap(({ path }) => path.map(toLatLng));
    const summary = { totalDistance: lengthOf(indoors), totalTime: legs.reduce((sum, { weight }) => sum + weight, 0) };
    const waypoints = [...(this.#prefix.mOutdoorWaypoints ?? []), ...snapped];
    const coordinates = [...(this.#prefix.mOutdoorCoordinates ?? []), ...indoors];
    const instructions = _getInstructions(coordinates, waypoints);
    callback.call(context, null, [{ name: '', waypoints, inputWaypoints, summary, coordinates, instructions }]);
  }

  #snap(point: Coordinate): Position {
    return cheapest(this._points, (vertex) => metresBetween(point, toLatLng(vertex)))!;
  }
}

export function addLineStringToNetwork(network: NavPathNetwork, coordinates: Position[]): void {
  const geometry = { type: 'LineString', coordinates } as const;
  network.features.push({ type: 'Feature', properties: { highway: 'motorway' }, geometry });
}
