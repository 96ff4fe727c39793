import type { FloorMetaData, FloorPathBoundaries, LatLng } from '../facilities/sites/floor-files.ts';
import type { FloorFacility, FloorsData } from '../facilities/sites/floors-data.ts';

/** North-west, north-east, south-west. */
export type Corners = [LatLng, LatLng, LatLng];

/** The key of the whole building's image and corners. It is no floor's name. */
export const WHOLE_BUILDING = '';

export interface FloorSources {
  /** Both end in "/". */
  readonly bucket: string;
  readonly apiBase: string;
  readonly eid?: string;
  readonly cufloorid?: string;
  /** Set when a kiosk shows the building turned. */
  readonly angle?: number;
}

/** A building's floors as the map needs them, by floor name. */
export interface FloorSet {
  readonly floors: string[];
  readonly floorIds: Record<string, number>;
  readonly planUrls: Record<string, string | undefined>;
  readonly corners: Record<string, Corners>;
  readonly pathUrls: Record<string, string>;
  readonly entries: Record<string, LatLng>;
  readonly boundaries?: LatLng[];
  /** Where routes through the building start. */
  readonly entry?: LatLng;
}

export const noFloors = (floors: string[] = []): FloorSet => ({
  floors,
  floorIds: {},
  planUrls: {},
  corners: {},
  pathUrls: {},
  entries: {},
});

export const floorNameOf = ({ features, facility_name }: FloorFacility): string =>
  features[0]?.properties.level ?? facility_name;

/** A single floor without a name, or named zero, is the placeholder of a map without floor plans. */
export const hasFloors = (floors: readonly string[] = []): boolean =>
  floors.length > 1 || (floors.length === 1 && Number(floors[0]) !== 0);

/** The plan, the walkable area and the paths are turned together or not at all, or routes would cross walls. */
export function floorUrlsOf({ _id, floor_plan_details: files }: FloorFacility, sources: FloorSources) {
  const { bucket, eid, cufloorid = _id, angle } = sources;
  const url = (path = '', folder: string | number) => {
    if (!angle) return bucket + path;
    const name = path.split('.json')[0]!.split('/').at(-1)!;
    return `${bucket}assets/enterprises/${eid}/facilities/${folder}/${name}_${angle}.json`;
  };
  return {
    meta: url(files.floor_meta_data_json, cufloorid),
    boundaries: url(files.path_boundaries_json, cufloorid),
    paths: url(files.nav_path_json, _id),
    plan: files.floor_plan_image_file_name && bucket + files.floor_plan_image_file_name,
  };
}

/** All floors share the corners, entry point and walkable area of the first floor whose files can be read. */
export async function readFloorSet(
  building: FloorsData,
  sources: FloorSources,
  read: <Content>(url: string) => Promise<Content | undefined>,
): Promise<FloorSet> {
  for (const floor of building.floorsData) {
    const urls = floorUrlsOf(floor, sources);
    const meta = await read<FloorMetaData>(urls.meta);
    const area = meta?.length ? await read<FloorPathBoundaries>(urls.boundaries) : undefined;
    if (meta && area) return floorSetOf(building, sources, meta, area);
  }
  return noFloors();
}

function floorSetOf(building: FloorsData, sources: FloorSources, meta: FloorMetaData, area: FloorPathBoundaries) {
  const last = meta.at(-1)!;
  const corners: Corners = [
    last.floorNorthWestCoordinates,
    last.floorNorthEastCoordinates,
    last.floorSouthWestCoordinates,
  ];
  const byName = <Value>(valueOf: (floor: FloorFacility) => Value) =>
    Object.fromEntries(building.floorsData.map((floor) => [floorNameOf(floor), valueOf(floor)]));
  const { facility_image_file_path: folder, facility_image_file_name: file } = building;
  return {
    floors: building.floorsData.map(floorNameOf),
    floorIds: byName(({ _id }) => _id),
    planUrls: {
      ...byName((floor) => floorUrlsOf(floor, sources).plan),
      [WHOLE_BUILDING]: file && `${sources.apiBase}${folder}/${file}`,
    },
    corners: { ...byName(() => corners), [WHOLE_BUILDING]: corners },
    pathUrls: byName((floor) => floorUrlsOf(floor, sources).paths),
    entries: byName(() => last.floorEntryCoordinates),
    boundaries: area.pathboundaries,
    entry: meta[0]!.floorEntryCoordinates,
  };
}
