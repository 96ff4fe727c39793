import JSZip from 'jszip';
import { answerTasks } from '../../engine/threads/answer-tasks.ts';

/** By their paths. */
export type ArchivedFiles = ReadonlyMap<string, Uint8Array>;

answerTasks((files: ArchivedFiles) => {
  const zip = new JSZip();
  for (const [path, data] of files)
    zip.file(path, data, { unixPermissions: path.endsWith('/gradlew') ? 0o755 : 0o644 });
  return zip.generateAsync({
    type: 'uint8array',
    platform: 'UNIX',
    compression: 'DEFLATE',
    compressionOptions: { level: 1 },
  });
});
