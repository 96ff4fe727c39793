import { readdir, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { notFound } from '../engine/http/refusal.ts';
import { FileReply, route } from '../engine/http/route.ts';
import { job } from '../engine/jobs/job.ts';
import { reportPath, REPORTS_FOLDER } from '../engine/reports/kept-reports.ts';
import { WORKBOOK } from '../engine/reports/workbooks.ts';

const KEPT_DAYS = 7;
/** A single path segment that is neither hidden nor a traversal. */
const FILE_NAME = /^[^./\\][^/\\]*$/;

export default [
  route('GET', 'static/:name', {
    async handle(work, { params }) {
      const name = params['name'] ?? '';
      const data = FILE_NAME.test(name) ? await work.server.privateFiles.read(reportPath(work, name)) : undefined;
      if (!data) throw notFound();
      return new FileReply(data, WORKBOOK, name);
    },
  }),
  job('old reports', 3600, async ({ privateFiles }) => {
    const oldest = Date.now() - KEPT_DAYS * 86_400_000;
    const folder = join(privateFiles.folder, REPORTS_FOLDER);
    for (const file of await readdir(folder, { recursive: true }).catch(() => [])) {
      const { mtimeMs, isFile } = await stat(join(folder, file)).then((found) => ({
        mtimeMs: found.mtimeMs,
        isFile: found.isFile(),
      }));
      if (isFile && mtimeMs < oldest) await privateFiles.remove(`${REPORTS_FOLDER}/${file}`);
    }
  }),
];
