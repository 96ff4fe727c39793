import type { Facility, FloorPlanDetails } from '../../../domain/facilities/sites/facility.ts';
import { mismatchOf, turnedFloor, type FloorFiles } from '../../../domain/facilities/sites/floor-files.ts';
import { ruleBroken } from '../../engine/http/refusal.ts';
import { publishedFolder } from '../../engine/publisher/published-paths.ts';
import type { Work } from '../../engine/work.ts';

const ZOOMS = { start: 19, final: 22 };
const KIOSK_ANGLES = [90, 180, 270];

const pathsOf = (floorId: number, ending = '') => ({
  meta: `facilities/${floorId}/meta_data${ending}.json`,
  boundaries: `facilities/${floorId}/boundaries${ending}.json`,
  network: `facilities/${floorId}/nav_path${ending}.json`,
});

/** Names a floor's published files. */
export function planDetailsOf(floor: Facility): FloorPlanDetails {
  const { start_zoom, final_zoom } = floor.floor_plan_details ?? {};
  if (!floor.is_floor_plan_available) return { start_zoom, final_zoom };
  const [folder, paths] = [publishedFolder(floor.enterprise.enterprise_id), pathsOf(floor._id)];
  const start = start_zoom || Math.min(ZOOMS.start, final_zoom || ZOOMS.start);
  return {
    start_zoom: start,
    final_zoom: Math.max(start, final_zoom || ZOOMS.final),
    floor_plan_image_file_name: `${floor.floor_image_file_path}/${floor.floor_image_file_name}`,
    floor_meta_data_json: `${folder}/${paths.meta}`,
    path_boundaries_json: `${folder}/${paths.boundaries}`,
    nav_path_json: `${folder}/${paths.network}`,
  };
}

/** The uploads, which were checked when they came. Nothing when one is gone from the disk. */
export async function readFloorFiles({ server }: Work, floor: Facility): Promise<FloorFiles | undefined> {
  const uploads = await Promise.all([
    server.publicFiles.read(`${floor.meta_data_file_path}/${floor.meta_data_file_name}`),
    server.publicFiles.read(`${floor.boundaries_file_path}/${floor.boundaries_file_name}`),
    server.publicFiles.read(`${floor.nav_path_file_path}/${floor.nav_path_file_name}`),
  ]);
  if (uploads.includes(undefined)) return undefined;
  const [meta, boundaries, network] = uploads.map((data) => JSON.parse(new TextDecoder().decode(data)) as never);
  return { meta: meta!, boundaries: boundaries!, network: network! };
}

/** Each file is checked alone when it comes; together they must describe one place. */
export async function checkFloorFiles(work: Work, floor: Facility): Promise<void> {
  const files = floor.is_floor_plan_available && (await readFloorFiles(work, floor));
  const mismatch = files && mismatchOf(files);
  if (mismatch) throw ruleBroken(mismatch, 'The floor files do not fit together');
}

/** A floor's files by their published paths, with the copies for kiosks that face another way. */
export const publishedFloor = (floorId: number, files: FloorFiles, ownAngle = 0): [path: string, content: unknown][] =>
  [...new Set([0, ...KIOSK_ANGLES, ownAngle % 360])].flatMap((angle) => {
    const shown = angle ? turnedFloor(files, angle) : files;
    const paths = pathsOf(floorId, angle ? `_${angle}` : '');
    return (['meta', 'boundaries', 'network'] as const).map((name): [string, unknown] => [paths[name], shown[name]]);
  });
