import type { LatLng } from '../../facilities/sites/floor-files.ts';
import type { FloorsData } from '../../facilities/sites/floors-data.ts';
import { latLngOf } from '../map-features.ts';

/** By floor name. */
export type Staircases = Readonly<Record<string, LatLng[]>>;

/** A route across floors. Floors go by name. */
export interface MultiFloorNav {
  fromBuildingName?: string;
  fromFloorId?: string;
  fromLatLng?: LatLng;
  /** The staircase by which the start floor is left. */
  fromExit?: LatLng;
  toBuildingName?: string;
  toFloorId?: string;
  toLatLng?: LatLng;
  /** The staircase by which the destination floor is reached. */
  toEntry?: LatLng;
  /** Set when no staircase joins the two floors directly. */
  transferBuildingName?: string;
  transferFloorId?: string;
}

export function staircasesOf({ floorsData }: FloorsData): Staircases {
  return Object.fromEntries(
    floorsData
      .filter(({ features }) => features.length)
      .map(({ features }) => [
        features[0]!.properties.level,
        features.filter(({ properties }) => properties.facilityType?.split('-')[1] === 'Staircase').map(latLngOf),
      ]),
  );
}

/** A staircase joins two floors when its point is exactly the same on both. */
export const commonStairs = (stairs: Staircases, a: string, b: string): LatLng[] =>
  (stairs[a] ?? []).flatMap((one) =>
    (stairs[b] ?? []).filter((p) => p[0] === one[0] && p[1] === one[1]).map(() => one),
  );

/** Where to leave the start floor and reach the destination floor: directly, or else by way of one other floor. */
export function chooseCrossing(
  stairs: Staircases,
  [fromFloor, start]: [string, LatLng],
  toFloor: string,
  nearest: (from: LatLng, points: LatLng[]) => LatLng | null,
): Pick<MultiFloorNav, 'fromExit' | 'toEntry' | 'transferFloorId'> | undefined {
  const direct = commonStairs(stairs, fromFloor, toFloor);
  if (direct.length) {
    const staircase = nearest(start, direct);
    return staircase ? { fromExit: staircase, toEntry: staircase } : undefined;
  }
  const transferFloorId = Object.keys(stairs).find((floor) =>
    [fromFloor, toFloor].every((end) => commonStairs(stairs, end, floor).length),
  );
  if (transferFloorId === undefined) return undefined;
  const fromExit = nearest(start, commonStairs(stairs, fromFloor, transferFloorId));
  const toEntry = fromExit && nearest(fromExit, commonStairs(stairs, toFloor, transferFloorId));
  return toEntry ? { fromExit, toEntry, transferFloorId } : undefined;
}

/** What a route does on one floor. */
export interface Leg {
  readonly from: LatLng;
  readonly to: LatLng;
  /** The floors before and after this one. */
  readonly previous?: string;
  readonly next?: string;
}

export function legOn(floor: string, nav: MultiFloorNav): Leg | undefined {
  const { fromFloorId: first, transferFloorId: transfer, toFloorId: last } = nav;
  const leg = (from?: LatLng, to?: LatLng, previous?: string, next?: string) =>
    from && to && { from, to, previous, next };
  if (floor === first && floor === last) return leg(nav.fromLatLng, nav.toLatLng);
  if (floor === first) return leg(nav.fromLatLng, nav.fromExit, undefined, transfer ?? last);
  if (floor === last) return leg(nav.toEntry, nav.toLatLng, transfer ?? first);
  return floor === transfer ? leg(nav.fromExit, nav.toEntry, first, last) : undefined;
}
