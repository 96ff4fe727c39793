import { speedOf } from '../../maps/routing/router.ts';
import type { JsonFault } from '../../records/fields.ts';

export type LatLng = [latitude: number, longitude: number];
/** GeoJSON's order. */
export type Position = [longitude: number, latitude: number];

/** Where the plan image's top-left, top-right and bottom-left corners lie, and where routes start. */
export type FloorMetaData = {
  floorNorthWestCoordinates: LatLng;
  floorNorthEastCoordinates: LatLng;
  floorSouthWestCoordinates: LatLng;
  floorEntryCoordinates: LatLng;
}[];

/** The polygon over the walkable area. */
export interface FloorPathBoundaries {
  pathboundaries: LatLng[];
}

export interface NavPath {
  type: 'Feature';
  /** Walking paths have the `highway` "motorway". */
  properties: { highway?: string; maxspeed?: number | string; oneway?: unknown; junction?: string };
  geometry: { type: 'LineString'; coordinates: Position[] };
}
/** Lines join only at shared vertices. An uploaded file may hold other features too, which routing ignores. */
export interface NavPathNetwork {
  type: 'FeatureCollection';
  features: NavPath[];
}

/** Each has a text in VALIDATION_MESSAGES. */
export const SITE_REFUSALS = {
  NO_CORNERS: 1601,
  FLAT_PLAN: 1602,
  NO_BOUNDARY: 1603,
  NO_PATHS: 1604,
  BAD_PATH: 1605,
  PATH_WITHOUT_SPEED: 1606,
  FLOOR_FILES_MISSING: 1607,
  OWN_PARENT: 1608,
  BAD_CODE: 1609,
  NOT_MEDIA: 1610,
  PATHS_OFF_PLAN: 1612,
  BOUNDARY_OFF_PLAN: 1613,
  NOT_WALKABLE: 1614,
} as const;

/** In bytes. Each file is read and published four times whenever a facility is saved. */
export const LARGEST_FLOOR_FILE = 2_000_000;

const CORNERS = [
  'floorNorthWestCoordinates',
  'floorNorthEastCoordinates',
  'floorSouthWestCoordinates',
  'floorEntryCoordinates',
] as const;

const isWithin = (value: unknown, most: number) => typeof value === 'number' && Math.abs(value) <= most;
export const isLatLng = (value: unknown): value is LatLng =>
  Array.isArray(value) && value.length === 2 && isWithin(value[0], 90) && isWithin(value[1], 180);
/** A third number, the height, is allowed. */
const isPosition = (value: unknown) => Array.isArray(value) && isLatLng([value[1], value[0]]);

const distinct = (points: readonly number[][]) => new Set(points.map(([a, b]) => `${a},${b}`)).size;

const isOnOneLine = ([a, b, c]: readonly [LatLng, LatLng, LatLng]) =>
  Math.abs((b[0] - a[0]) * (c[1] - a[1]) - (b[1] - a[1]) * (c[0] - a[0])) < 1e-14;

export function metaDataFault(content: unknown): JsonFault | undefined {
  const entries = (Array.isArray(content) && content.length ? content : [undefined]) as (
    | FloorMetaData[0]
    | undefined
  )[];
  for (const entry of entries) {
    const missing = CORNERS.find((name) => !isLatLng(entry?.[name]));
    if (missing) return { code: SITE_REFUSALS.NO_CORNERS, value: missing };
    if (isOnOneLine([entry![CORNERS[0]], entry![CORNERS[1]], entry![CORNERS[2]]]))
      return { code: SITE_REFUSALS.FLAT_PLAN };
  }
  return undefined;
}

export function boundariesFault(content: unknown): JsonFault | undefined {
  const points = (content as Partial<FloorPathBoundaries> | null)?.pathboundaries;
  const isPolygon = Array.isArray(points) && points.every(isLatLng) && distinct(points) >= 3;
  return isPolygon ? undefined : { code: SITE_REFUSALS.NO_BOUNDARY };
}

const isPath = (feature: NavPath | null) => feature?.geometry?.type === 'LineString';

const isSpeed = (value: unknown) => typeof value !== 'object' && Number(value) > 0 && Number(value) < Infinity;

/** A fault's value is the feature's place in the file, from 1. */
export function networkFault(content: unknown): JsonFault | undefined {
  const { type, features } = (content ?? {}) as Partial<NavPathNetwork>;
  if (type !== 'FeatureCollection' || !Array.isArray(features) || !features.some(isPath))
    return { code: SITE_REFUSALS.NO_PATHS };
  for (const [i, feature] of features.entries()) {
    if (!isPath(feature)) continue;
    const { geometry, properties } = feature;
    if (
      !Array.isArray(geometry.coordinates) ||
      !geometry.coordinates.every(isPosition) ||
      distinct(geometry.coordinates) < 2
    )
      return { code: SITE_REFUSALS.BAD_PATH, value: i + 1 };
    const hasSpeed = properties?.maxspeed
      ? isSpeed(properties.maxspeed)
      : typeof properties?.highway === 'string' && properties.highway !== '';
    if (!hasSpeed) return { code: SITE_REFUSALS.PATH_WITHOUT_SPEED, value: i + 1 };
  }
  return features.some((one) => isPath(one) && speedOf(one.properties) > 0)
    ? undefined
    : { code: SITE_REFUSALS.NOT_WALKABLE };
}

export interface FloorFiles {
  readonly meta: FloorMetaData;
  readonly boundaries: FloorPathBoundaries;
  readonly network: NavPathNetwork;
}

/** The middle of the plan image. */
export function centreOf(meta: FloorMetaData): LatLng {
  const { floorNorthEastCoordinates: a, floorSouthWestCoordinates: b } = meta.at(-1)!;
  return [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2];
}

/** Catches the files of another site, and those with latitude and longitude the wrong way round. */
export function mismatchOf({ meta, boundaries, network }: FloorFiles): number | undefined {
  const [centre, corner] = [centreOf(meta), meta.at(-1)!.floorNorthEastCoordinates];
  const distance = ([latitude, longitude]: LatLng) => Math.hypot(latitude - centre[0], longitude - centre[1]);
  // Generous, since paths and boundaries may reach beyond the drawing.
  const isNear = (point: LatLng) => distance(point) <= 10 * distance(corner);
  const vertices = network.features.filter(isPath).flatMap(({ geometry }) => geometry.coordinates);
  if (!vertices.some(([longitude, latitude]) => isNear([latitude, longitude]))) return SITE_REFUSALS.PATHS_OFF_PLAN;
  return boundaries.pathboundaries.some(isNear) ? undefined : SITE_REFUSALS.BOUNDARY_OFF_PLAN;
}

/** Nine decimals are what routing tells vertices apart by. */
export const rounded = (degrees: number): number => Number(degrees.toFixed(9));

/** A point turned clockwise about a centre, keeping its distance on the ground. */
export function turned([latitude, longitude]: LatLng, centre: LatLng, degrees: number): LatLng {
  const [angle, shrink] = [(degrees * Math.PI) / 180, Math.cos((centre[0] * Math.PI) / 180)];
  const [east, north] = [(longitude - centre[1]) * shrink, latitude - centre[0]];
  return [
    rounded(centre[0] + north * Math.cos(angle) - east * Math.sin(angle)),
    rounded(centre[1] + (east * Math.cos(angle) + north * Math.sin(angle)) / shrink),
  ];
}

/** A floor as a kiosk shows it that faces another way: turned about the middle of its plan. */
export function turnedFloor({ meta, boundaries, network }: FloorFiles, degrees: number): FloorFiles {
  const turn = (point: LatLng) => turned(point, centreOf(meta), degrees);
  const turnPosition = ([longitude, latitude]: Position) => turn([latitude, longitude]).toReversed() as Position;
  return {
    meta: meta.map((entry) => ({ ...entry, ...Object.fromEntries(CORNERS.map((name) => [name, turn(entry[name])])) })),
    boundaries: { pathboundaries: boundaries.pathboundaries.map(turn) },
    network: {
      type: 'FeatureCollection',
      features: network.features.filter(isPath).map((path) => ({
        ...path,
        geometry: { type: 'LineString', coordinates: path.geometry.coordinates.map(turnPosition) },
      })),
    },
  };
}
