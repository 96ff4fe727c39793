import JSZip from 'jszip';
import { isPublishable, publishedFolder } from '../../engine/publisher/published-paths.ts';
import type { Server } from '../../engine/server.ts';
import { filesBelow } from '../publishing/snapshots.ts';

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

export function zipped(files: ReadonlyMap<string, Buffer>): Promise<Buffer> {
  const zip = new JSZip();
  for (const [path, data] of files)
    zip.file(path, data, { unixPermissions: path.endsWith('/gradlew') ? 0o755 : 0o644 });
  return zip.generateAsync({
    type: 'nodebuffer',
    platform: 'UNIX',
    compression: 'DEFLATE',
    compressionOptions: { level: 1 },
  });
}
