import { statfs } from 'node:fs/promises';

const LEAST_ROOM = 128 * 1024 * 1024;

/** The embedded database stands still for good once its log finds no room on the disk, so changes must end before that. */
export async function refuseWhenFull(folder: string): Promise<void> {
  const { blocks, bavail, bsize } = await statfs(folder);
  // Some file systems don't tell.
  if (blocks && bavail * bsize < LEAST_ROOM) throw new Error(`The disk is full: changes need ${LEAST_ROOM / 1024 / 1024} MB of room in ${folder}`);
}
