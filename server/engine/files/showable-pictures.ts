import { pictureTooLarge } from '../http/refusal.ts';
import { LimitedThreads, TaskFailed } from '../threads/limited-threads.ts';
import { endsOf, fileKindOf } from './file-kind.ts';
import type { IncomingFile } from './incoming-files.ts';
import { hasTooManyPixels } from './picture-size.ts';

const LARGEST_DRAWING = 8 * 1024 * 1024;
/** For all drawings of a request. */
export const LONGEST_LOOK_MS = 8000;

const threads = new LimitedThreads<string, boolean>(new URL('./drawing-size-worker.ts', import.meta.url), {
  threads: 2,
  longestMs: LONGEST_LOOK_MS,
  memoryMb: 400,
});

const isShowable = (path: string, left: { ms: number }): Promise<boolean> =>
  threads.run(path, [], left).catch((error: unknown) => {
    if (error instanceof TaskFailed) return false;
    throw error;
  });

/**
 * Refuses pictures that would keep the devices of all who see them busy. It takes a moment, so it is done before the
 * transaction that stores them.
 */
export async function refuseUnshowable(file: IncomingFile, left: { ms: number }): Promise<void> {
  const start = await endsOf(file);
  const found = fileKindOf(start);
  if (found?.kind !== 'image') return;
  const isFine =
    found.extension === 'svg'
      ? file.size <= LARGEST_DRAWING && (await isShowable(file.path, left))
      : !hasTooManyPixels(found.extension, start);
  if (!isFine) throw pictureTooLarge();
}
