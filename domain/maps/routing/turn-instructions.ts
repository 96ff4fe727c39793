import { bearingOf, metresBetween, type Coordinate, type Waypoint } from './geometry.ts';

const TURN_TEXTS = {
  SlightRight: 'Turn Slight Right',
  Right: 'Turn Right',
  SharpRight: 'Turn Sharp Right',
  Roundabout: 'Turn Around',
  SharpLeft: 'Turn Sharp Left',
  Left: 'Turn Left',
  SlightLeft: 'Turn Slight Left',
  Straight: 'Continue on path',
} as const;

type Turn = keyof typeof TURN_TEXTS;
export type StepKind = Turn | 'Head' | 'WaypointReached' | 'DestinationReached';

/** A step, as the routing control reads it. */
export interface RouteInstruction {
  readonly modifier: StepKind;
  readonly type: StepKind;
  readonly text: string;
  /** In metres. */
  distance: number;
  readonly time: 0;
  /** Into the route's coordinates. */
  readonly index: number;
  readonly exit: 0;
}

/** The angle is clockwise, from 0 to 360 degrees. */
export function turnOf(angle: number): Turn {
  if (angle <= 18 || angle >= 342) return 'Straight';
  if (angle < 45) return 'SlightRight';
  if (angle < 135) return 'Right';
  if (angle <= 175) return 'SharpRight';
  if (angle < 185) return 'Roundabout';
  if (angle < 225) return 'SharpLeft';
  return angle < 315 ? 'Left' : 'SlightLeft';
}

const isAt = (a: Coordinate, b: Coordinate) => a.lat === b.lat && a.lng === b.lng;

export function _getInstructions(
  coordinates: readonly Coordinate[],
  waypoints: readonly Waypoint[],
): RouteInstruction[] {
  const steps: RouteInstruction[] = [];
  const destination = waypoints.length - 1;
  let awaited = 1;
  let heading: number | undefined;

  for (const [index, here] of coordinates.entries()) {
    const add = (type: StepKind, text: string, distance = 0) => {
      const modifier = type === 'Straight' || type === 'WaypointReached' ? 'Head' : type;
      steps.push({ modifier, type, text, distance, time: 0, index, exit: 0 });
    };
    const next = coordinates[index + 1];
    if (!index) add('Head', 'Start from (0)');
    if (awaited < destination && isAt(here, waypoints[awaited]!.latLng))
      add('WaypointReached', `Waypoint (${awaited++}) reached`);
    if (!next) add('DestinationReached', `Arrive at Destination (${destination})...`);
    if (!next || isAt(here, next)) continue;

    const [length, bearing] = [metresBetween(here, next), bearingOf(here, next)];
    const turn = turnOf((bearing - (heading ?? bearing) + 360) % 360);
    if (turn === 'Straight' && steps.at(-1)!.type === 'Straight') steps.at(-1)!.distance += length;
    else add(turn, TURN_TEXTS[turn], length);
    heading = bearing;
  }
  return steps;
}
