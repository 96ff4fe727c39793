import { readdir, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { notFound } from '../engine/http/refusal.ts';
import { FileReply, route } from '../engine/http/route.ts';
import { job } from '../engine/jobs/job.ts';
import type { Work } from '../engine/work.ts';

const FOLDER = 'reports';
const KEPT_DAYS = 7;
const WORKBOOK = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';
/** One step, which is neither hidden nor leads anywhere. */
const FILE_NAME = /^[^./\\][^/\\]*$/;

const placeOf = (work: Work, name: string) => `${FOLDER}/${work.caller.profileId}/${name}`;

/** Keeps a workbook for the person who asked for it; the app fetches it by the name in the reply. */
export async function keepReport(work: Work, name: string, data: Buffer): Promise<{ fileName: string }> {
  const fileName = name.replace(/[/\\]/g, '-').replace(/^\.+/, '');
  await work.server.privateFiles.write(placeOf(work, fileName), data);
  return { fileName };
}

export default [
  route('GET', 'static/:name', {
    async handle(work, { params }) {
      const name = params['name'] ?? '';
      const data = FILE_NAME.test(name) ? await work.server.privateFiles.read(placeOf(work, name)) : undefined;
      if (!data) throw notFound();
      return new FileReply(data, WORKBOOK, name);
    },
  }),
  job('old reports', 3600, async ({ privateFiles }) => {
    const oldest = Date.now() - KEPT_DAYS * 86_400_000;
    const folder = join(privateFiles.folder, FOLDER);
    for (const file of await readdir(folder, { recursive: true }).catch(() => [])) {
      const { mtimeMs, isFile } = await stat(join(folder, file)).then((found) => ({ mtimeMs: found.mtimeMs, isFile: found.isFile() }));
      if (isFile && mtimeMs < oldest) await privateFiles.remove(`${FOLDER}/${file}`);
    }
  }),
];
