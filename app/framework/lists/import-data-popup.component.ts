import { Component, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { MatProgressBarModule } from '@angular/material/progress-bar';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { COLUMNS_UNREAD } from '../../../domain/records/rules.ts';
import { LoggerService } from '../../core/logger.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { importFault, Spreadsheets, WORKBOOK, type ImportReply } from '../../core/records/spreadsheets.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { saveFile } from '../../core/save-file.ts';

export interface ImportSubject {
  readonly pageName: string;
  readonly title: string;
  /** The type of newcomers whose rows name none. */
  readonly page?: string;
  /** The path of the import request, where it is not the one that goes with the page's name. */
  readonly apiUrl?: string;
  readonly enterpriseId: number;
  /** Element ids: of the dialog, its file input and the line that names the chosen file. */
  readonly ids?: { readonly dialog: string; readonly input: string; readonly name: string };
  /** The fault when no file is chosen, in place of the common one. */
  readonly noFile?: string;
  /** Tells how the workbook is filled in, in place of the common text. */
  readonly hint?: string;
  /** The rows change these fields of records that are there already, instead of making new ones. */
  readonly updates?: readonly string[];
}

/** What the popup closes with after an import. */
export interface ImportOutcome {
  readonly value: 'success';
  readonly error: string;
}

/** Brings records in from a workbook, and hands back the one that tells what became of each row. */
@Component({
  selector: 'app-import-data-popup',
  imports: [MatButtonModule, MatDialogModule, MatProgressBarModule, TranslatePipe],
  template: `
    <h2 mat-dialog-title>{{ 'COMMON_BUTTONS.BUTTON_IMPORT' | translate }}: {{ data.title | translate }}</h2>
    <mat-dialog-content class="import">
      <p>{{ data.hint ?? 'LISTS.IMPORT_HINT' | translate }}</p>
      <button matButton type="button" (click)="template()">{{ 'LISTS.IMPORT_TEMPLATE' | translate }}</button>
      <label class="file">
        <input
          class="visually-hidden"
          type="file"
          accept=".xlsx"
          [attr.id]="data.ids?.input"
          (change)="choose($event)"
        />
        <strong><i class="fas fa-file-excel" aria-hidden="true"></i> {{ 'LISTS.IMPORT_FILE' | translate }}</strong>
        <span [attr.id]="data.ids?.name">
          {{ file()?.name ?? ('COMMON_VALIDATION_MESSAGES.VALID_NO_FILE_CHOOSEN' | translate) }}
        </span>
      </label>
      @if (busy()) {
        <mat-progress-bar mode="indeterminate" [attr.aria-label]="'COMMON_BUTTONS.BUTTON_IMPORT' | translate" />
        <p role="status">{{ 'LISTS.IMPORT_RUNS' | translate }}</p>
      }
      @if (fault()) {
        <p class="fault" role="alert">{{ fault() | translate }}</p>
      }
    </mat-dialog-content>
    <mat-dialog-actions align="end">
      <button matButton mat-dialog-close [disabled]="busy()">{{ 'COMMON_BUTTONS.BUTTON_CANCEL' | translate }}</button>
      <button matButton="filled" type="button" [disabled]="busy()" (click)="importUserData()">
        {{ 'COMMON_BUTTONS.BUTTON_SUBMIT' | translate }}
      </button>
    </mat-dialog-actions>
  `,
  styles: `
    .import {
      display: grid;
      gap: 12px;
      justify-items: start;
      max-width: 560px;
    }
    mat-progress-bar {
      justify-self: stretch;
    }
    .file {
      display: grid;
      gap: 4px;
      justify-self: stretch;
      padding: 16px;
      border: 1px dashed var(--muted-text-color);
      border-radius: var(--radius);
      overflow-wrap: anywhere;
      cursor: pointer;
    }
    .file:focus-within {
      outline: 2px solid var(--accent-text-color);
    }
    .fault {
      color: var(--danger-color);
    }
  `,
})
export class ImportDataPopupComponent {
  readonly data = inject<ImportSubject>(MAT_DIALOG_DATA);
  readonly #dialog = inject(MatDialogRef);
  readonly #spreadsheets = inject(Spreadsheets);
  readonly #notices = inject(UiUtilsService);
  readonly #refusals = inject(Refusals);
  readonly #texts = inject(TranslateService);
  readonly #logger = inject(LoggerService);
  protected readonly fault = signal('');
  protected readonly busy = signal(false);
  protected readonly file = signal<File | undefined>(undefined);
  /** The person has been told which columns aren't read. */
  #leaveOut = false;

  protected choose(event: Event): void {
    const chooser = event.target as HTMLInputElement;
    this.file.set(chooser.files?.[0]);
    // The same file can be chosen again after it was corrected.
    chooser.value = '';
    this.fault.set('');
    this.#leaveOut = false;
  }

  protected async template(): Promise<void> {
    try {
      await this.#save(await this.#spreadsheets.generateImportDataSheets(this.data.enterpriseId, this.data.pageName));
    } catch (error) {
      this.#logger.setLoggerError('ImportDataPopupComponent', 'generateImportDataSheets', error);
      this.fault.set(this.#refusals.explain(error));
    }
  }

  protected async importUserData(): Promise<void> {
    if (this.busy()) return;
    const fault = (!this.file() && this.data.noFile) || importFault(this.file());
    if (fault) return this.fault.set(fault);
    this.busy.set(true);
    // Closed, it would look as if the import had been called off.
    this.#dialog.disableClose = true;
    try {
      // A file that was saved again since it was chosen can't be sent.
      const start = this.file()!.slice(0, 1);
      if (!(await start.arrayBuffer().catch(() => undefined))) {
        this.file.set(undefined);
        return this.fault.set(importFault(undefined)!);
      }
      const { enterpriseId, pageName, page, apiUrl, updates } = this.data;
      const asked = {
        enterpriseId,
        pageName,
        page,
        leaveOut: this.#leaveOut,
        ...(updates && { type: 'update' as const, updateColums: updates }),
      };
      const reply = await (apiUrl
        ? this.#spreadsheets.importExcelFileV2(this.file()!, asked, apiUrl)
        : this.#spreadsheets.importExcelFile(this.file()!, asked));
      this.#tell(reply);
      // The rows are in, whatever becomes of the report: an open dialog would invite a second import.
      this.#dialog.close({ value: 'success', error: this.fault() } satisfies ImportOutcome);
      this.#save(reply).catch((error: unknown) => {
        this.#logger.setLoggerError('ImportDataPopupComponent', 'reportlist', error);
        this.#refusals.show(error);
      });
    } catch (error) {
      this.#logger.setLoggerError('ImportDataPopupComponent', 'importExcelFile', error);
      this.fault.set(this.#refusals.explain(error));
      this.#leaveOut ||= parseApiError(error).error?.text === COLUMNS_UNREAD;
    } finally {
      this.busy.set(false);
      this.#dialog.disableClose = false;
    }
  }

  #tell(reply: ImportReply): void {
    const done = `COMMON_TOAST_MESSAGES.TOAST_SUCCESS_${this.data.updates || !reply.created ? 'EDIT' : 'CREATE'}`;
    const isNews = reply.created || reply.changed;
    const outcome = reply.refused ? 'LISTS.IMPORT_REFUSED' : isNews ? done : 'LISTS.IMPORT_KNOWN';
    const values = { ...reply, taken: (reply.rows ?? 0) - (reply.refused ?? 0) };
    const lines = [
      outcome,
      ...(reply.mails ? ['LISTS.IMPORT_MAILS'] : []),
      ...(reply.unsent ? ['LISTS.IMPORT_MAILS_UNSENT'] : []),
    ];
    const text = lines.map((line) => this.#texts.instant(line, values) as string).join(' · ');
    if (reply.refused || lines.length > 1) this.#notices.displayWarningMessage(text);
    else this.#notices.displaytoastMessage(text);
  }

  async #save({ fileName }: ImportReply): Promise<void> {
    if (fileName) saveFile(await firstValueFrom(this.#spreadsheets.reportlist(fileName)), fileName, WORKBOOK);
  }
}
