import { statfs } from 'node:fs/promises';

const LEAST_ROOM = 128 * 1024 * 1024;

/** The embedded database hangs for good when its log fills the disk, so writes are refused before that. */
export async function refuseWhenFull(folder: string): Promise<void> {
  const { blocks, bavail, bsize } = await statfs(folder);
  // Some file systems don't report free space.
  if (blocks && bavail * bsize < LEAST_ROOM)
    throw new Error(`The disk is full: changes need ${LEAST_ROOM / 1024 / 1024} MB of room in ${folder}`);
}
