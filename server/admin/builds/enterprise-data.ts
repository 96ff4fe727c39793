import { isPublishable, publishedFolder } from '../../engine/publisher/published-paths.ts';
import type { Server } from '../../engine/server.ts';
import { LimitedThreads } from '../../engine/threads/limited-threads.ts';
import { filesBelow } from '../publishing/snapshots.ts';
import type { ArchivedFiles } from './archive-worker.ts';

/** An enterprise's published files by their path in the asset bucket: what a device reads before its first sync. */
export async function enterpriseData(server: Server, enterpriseId: number): Promise<Map<string, Buffer>> {
  await server.publisher.beforeReading(enterpriseId);
  const folder = publishedFolder(enterpriseId);
  const files = new Map<string, Buffer>();
  for (const path of (await filesBelow(server.publicFiles, folder)).filter(isPublishable)) {
    const data = await server.publicFiles.read(`${folder}/${path}`);
    if (data) files.set(`${folder}/${path}`, data);
  }
  return files;
}

const threads = new LimitedThreads<ArchivedFiles, Uint8Array>(new URL('./archive-worker.ts', import.meta.url), {
  threads: 2,
  longestMs: 60_000,
  memoryMb: 512,
});

export const zipped = async (files: ArchivedFiles): Promise<Buffer> => Buffer.from(await threads.run(files));
