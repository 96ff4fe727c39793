import type { Work } from '../work.ts';

export const REPORTS_FOLDER = 'reports';

export const reportPath = (work: Work, name: string) => `${REPORTS_FOLDER}/${work.caller.profileId}/${name}`;

/** Keeps a workbook for the person who asked for it; the app fetches it by the name in the reply. */
export async function keepReport(work: Work, name: string, data: Buffer): Promise<{ fileName: string }> {
  const fileName = name.replace(/[/\\]/g, '-').replace(/^\.+/, '');
  await work.server.privateFiles.write(reportPath(work, fileName), data);
  return { fileName };
}
