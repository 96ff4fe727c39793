import { inject, Injectable } from '@angular/core';
import { type Observable } from 'rxjs';
import { UiUtilsService } from '../notices/ui-utils.ts';
import { AuthService } from '../rest/auth-service.ts';
import { queryText } from '../rest/query-text.ts';

export interface ImportDescription {
  enterpriseId: number | string;
  pageName: string;
  /** The type of newcomers whose rows name none. */
  page?: string;
  type?: 'update';
  updateColums?: readonly string[];
  /** Without it, a sheet with columns that aren't read is refused. */
  leaveOut?: boolean;
}
export interface ImportReply {
  /** The result workbook, with the outcome of each row. */
  fileName: string;
  rows?: number;
  /** How many of the rows were not taken in. */
  refused?: number;
  /** How many records were made, and how many changed; the others were there already. */
  created?: number;
  changed?: number;
  /** How many of the person's mails, such as invitations, are still to go. */
  mails?: number;
  /** How many mails stay on the server, which has no way to send them. */
  unsent?: number;
}

export const WORKBOOK = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

const IMPORTS: Readonly<Record<string, string>> = {
  userattributes: 'api/v1/userattributes/import',
  users: 'api/v1/userprofiles/importdata',
  groups: 'api/v1/groups/importdata',
};
const SPREADSHEET_TYPES = ['/xls', '/xlsx', '/vnd.openxmlformats-officedocument.spreadsheetml.sheet', '/vnd.ms-excel'];

/** The key of what is wrong with a chosen file, or nothing when it can be imported. */
export function importFault(file: File | undefined): string | undefined {
  if (!file) return 'COMMON_VALIDATION_MESSAGES.VALID_FILE_SELECT';
  return SPREADSHEET_TYPES.includes(file.type.slice(file.type.lastIndexOf('/')))
    ? undefined
    : 'COMMON_VALIDATION_MESSAGES.VALID_FILETYPE';
}

/** Brings records in from workbooks. */
@Injectable({ providedIn: 'root' })
export class Spreadsheets {
  readonly #rest = inject(AuthService);
  readonly #notices = inject(UiUtilsService);

  importExcelFile(file: File, description: ImportDescription): Promise<ImportReply> {
    return this.importExcelFileV2(file, description, IMPORTS[description.pageName] ?? 'api/v1/importsdataapi');
  }

  importExcelFileV2(file: File, description: ImportDescription, path: string): Promise<ImportReply> {
    const form = new FormData();
    form.append('excelFile', file);
    form.append('importsData', JSON.stringify(description));
    return this.#rest.write<ImportReply>('POST', path, form, { adds: true });
  }

  async generateImportDataSheets(enterpriseId: number | string, pageName: string): Promise<ImportReply> {
    try {
      const query = queryText([
        ['enterprise_id', enterpriseId],
        ['pagename', pageName],
      ]);
      const reply = await this.#rest.read<ImportReply>(`api/v1/importdatasheets?${query}`, { fresh: true });
      this.#notices.displaytoastMessage('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_IMPORT_TEMPLATE_GENERATE');
      return reply;
    } catch (error) {
      this.#notices.displayWarningMessage('COMMON_TOAST_MESSAGES.TOAST_FAILED_IMPORT_TEMPLATE_GENERATE');
      throw error;
    }
  }

  reportlist(fileName: string): Observable<Blob> {
    return this.#rest.getReport(fileName);
  }
}
