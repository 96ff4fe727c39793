/*
 * Asks the outdoor routing service for walks on foot and returns those that have a line to draw.
 */
import type { LatLng, Position } from '../../../../domain/facilities/sites/floor-files.ts';
import { showNotice } from '../dom.ts';
import { services } from '../requests.ts';
import { label } from '../storage.ts';

export interface Walk {
  readonly points: { readonly coordinates: Position[] };
  /** In milliseconds. */
  readonly time?: number;
}

/** The outdoor service's walks between two points, the best first. None, with a notice, when it doesn't answer. */
export async function fetchWalks(from: LatLng, to: LatLng): Promise<Walk[]> {
  const { url, key = '' } = services.routes ?? {};
  const query = `point=${from.join()}&point=${to.join()}&points_encoded=false&type=json&key=${encodeURIComponent(key)}`;
  const reply = url ? await fetch(`${url}api/1/route?${query}&vehicle=foot`).catch(() => undefined) : undefined;
  // A failed request and a missing service address both leave no reply, and give the general
  // notice; another status is shown by its number.
  if (reply?.status !== 200) {
    showNotice(reply ? `Could not load routing network :( HTTP ${reply.status}` : label('noroutes'));
    return [];
  }
  try {
    return ((await reply.json()) as { paths: Walk[] }).paths.filter(({ points }) => points.coordinates.length);
  } catch {
    // A body that can't be read as paths counts as no walks, without a notice.
    return [];
  }
}
