import {
  rounded,
  type FloorFiles,
  type LatLng,
  type Position,
} from '../../../../domain/facilities/sites/floor-files.ts';

/** Metres east and south of the building's north-west corner. */
export type Spot = readonly [x: number, y: number];

export type Furniture =
  | 'stairs'
  | 'seats'
  | 'shelves'
  | 'stalls'
  | 'court'
  | 'lobby'
  | 'beds'
  | 'tables'
  | 'benches'
  | 'desks'
  | 'board'
  | 'sofas';

/** A room on the north or the south side of the corridor. */
export interface Room {
  readonly code: string;
  readonly side: 'north' | 'south';
  readonly from: number;
  readonly to: number;
  readonly furniture: Furniture;
}

export const BUILDING = { width: 60, depth: 34, corridor: { north: 14, middle: 17, south: 20 } };
/** What the plan images cover: the building, the forecourt and the gate. */
export const SHEET = { left: -4, top: -4, right: 64, bottom: 54 };
export const ENTRANCE: Spot = [30, 34];
export const GATE: Spot = [30, 50];
export const KIOSK: Spot = [34, 31];

const side =
  (name: Room['side']) =>
  (code: string, from: number, to: number, furniture: Furniture): Room => ({ code, side: name, from, to, furniture });
const [north, south] = [side('north'), side('south')];

/** Both floors have their staircases at the same points, which is what joins them on the map. */
export const FLOORS: readonly (readonly Room[])[] = [
  [
    north('G-SW', 0, 6, 'stairs'),
    north('G01', 6, 30, 'seats'),
    north('G02', 30, 46, 'shelves'),
    north('G-WC', 46, 54, 'stalls'),
    north('G-SE', 54, 60, 'stairs'),
    south('G03', 0, 24, 'court'),
    south('G00', 24, 36, 'lobby'),
    south('G04', 36, 44, 'beds'),
    south('G05', 44, 60, 'tables'),
  ],
  [
    north('F-SW', 0, 6, 'stairs'),
    north('F01', 6, 18, 'benches'),
    north('F02', 18, 30, 'benches'),
    north('F03', 30, 38, 'desks'),
    north('F04', 38, 46, 'desks'),
    north('F-WC', 46, 54, 'stalls'),
    north('F-SE', 54, 60, 'stairs'),
    south('F05', 0, 12, 'tables'),
    south('F06', 12, 24, 'seats'),
    south('F00', 24, 36, 'sofas'),
    south('F07', 36, 44, 'board'),
    south('F08', 44, 52, 'desks'),
    south('F09', 52, 60, 'board'),
  ],
];

/** Where a room's marker stands: in line with its door. */
export const spotOf = ({ side: name, from, to }: Room): Spot => [(from + to) / 2, name === 'north' ? 11 : 23];

const METRES_PER_DEGREE = 111_320;

export const latLngOf = ([latitude, longitude]: LatLng, [x, y]: Spot): LatLng => [
  rounded(latitude - y / METRES_PER_DEGREE),
  rounded(longitude + x / (METRES_PER_DEGREE * Math.cos((latitude * Math.PI) / 180))),
];

function pathsOf(level: number): Spot[][] {
  const rooms = FLOORS[level]!;
  const { middle } = BUILDING.corridor;
  const doors = [...new Set(rooms.map((room) => spotOf(room)[0]))].toSorted((a, b) => a - b);
  const corridor = doors.map((x): Spot => [x, middle]);
  const intoRooms = rooms.map((room): Spot[] => [[spotOf(room)[0], middle], spotOf(room)]);
  const [lobby, byKiosk]: [Spot, Spot] = [
    [30, 23],
    [30, KIOSK[1]],
  ];
  return [
    corridor,
    ...intoRooms,
    ...(level === 0
      ? [
          [lobby, byKiosk, ENTRANCE, GATE],
          [byKiosk, KIOSK],
        ]
      : [[lobby, ENTRANCE]]),
  ];
}

/** The corners, the walkable area and the paths of a floor whose building stands at `origin`. */
export function floorFilesOf(origin: LatLng, level: number): FloorFiles {
  const at = (x: number, y: number) => latLngOf(origin, [x, y]);
  const { width, depth } = BUILDING;
  const forecourt = level === 0 ? [at(34, depth), at(34, 52), at(26, 52), at(26, depth)] : [];
  return {
    meta: [
      {
        floorNorthWestCoordinates: at(SHEET.left, SHEET.top),
        floorNorthEastCoordinates: at(SHEET.right, SHEET.top),
        floorSouthWestCoordinates: at(SHEET.left, SHEET.bottom),
        // The map gives all floors one entry point, so each has a path to it.
        floorEntryCoordinates: at(...ENTRANCE),
      },
    ],
    boundaries: { pathboundaries: [at(0, 0), at(width, 0), at(width, depth), ...forecourt, at(0, depth)] },
    network: {
      type: 'FeatureCollection',
      features: pathsOf(level).map((spots) => ({
        type: 'Feature',
        properties: { highway: 'motorway' },
        geometry: { type: 'LineString', coordinates: spots.map((spot) => at(...spot).toReversed() as Position) },
      })),
    },
  };
}
