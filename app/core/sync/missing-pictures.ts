import { session } from '../session/session.ts';

/** A picture that the device does not hold, because it is newer than the copy, is shown from the asset bucket. */
export function showFromBucket({ target }: Event): void {
  if (!(target instanceof HTMLImageElement)) return;
  const path = /assets\/enterprises\/.*/.exec(target.src)?.[0];
  const bucket = session.filesUrl;
  if (path && bucket && target.src !== bucket + path) target.src = bucket + path;
}
