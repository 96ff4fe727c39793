import { statfsSync } from 'node:fs';
import { Refusal } from '../http/refusal.ts';

const MB = 1024 * 1024;
/** The embedded database hangs for good when its log fills the disk, so changes are refused before that. */
const FOR_CHANGES = 128 * MB;
/** Files are refused long before, so that they leave space for changes. */
const FOR_FILES = 512 * MB;
const LOG_EVERY_MS = 60_000;

let logged = -Infinity;

export function diskFull(reason: string): Refusal {
  if (performance.now() - logged > LOG_EVERY_MS) {
    logged = performance.now();
    console.error(`${new Date().toISOString()} The disk is full: ${reason}`);
  }
  return new Refusal(503, "The server's disk is full", { text: 'REFUSALS.DISK_FULL' });
}

/** Asked at once: in the threads that read files, the question would wait behind everybody's downloads. */
function needSpace(folder: string, bytes: number, what: string): void {
  const { blocks, bavail, bsize } = statfsSync(folder);
  // Some file systems don't report free space.
  if (blocks && bavail * bsize < bytes) throw diskFull(`${what} need ${bytes / MB} MB of free space in ${folder}`);
}

export const needSpaceForChanges = (folder: string) => needSpace(folder, FOR_CHANGES, 'changes');
export const needSpaceForFiles = (folder: string) => needSpace(folder, FOR_FILES, 'files');
