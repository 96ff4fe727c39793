/*
 * Fetches the file of a finished run as a blob and saves it under the run's own file name.
 */
import { inject } from '@angular/core';
import type { ReportSubmission } from '../../../domain/reports/report-submission.ts';
import { WORKBOOK } from '../../core/records/spreadsheets.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { saveFile } from '../../core/save-file.ts';

/** Hands the file of a finished run to the person. */
export async function saveWorkbook({
  report_dump_path: path,
  report_dump_name: name = '',
}: Pick<ReportSubmission, 'report_dump_path' | 'report_dump_name'>): Promise<void> {
  // Only the name is encoded, since the slashes of the path must survive. If the read rejects,
  // nothing is saved.
  const data = await inject(AuthService).read<Blob>(`${path}/${encodeURIComponent(name)}`, { as: 'blob' });
  saveFile(data, name, WORKBOOK);
}
