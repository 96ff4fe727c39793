import { Component, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { stored } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { importFault, Spreadsheets, type ImportReply } from '../../core/records/spreadsheets.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { saveFile } from '../../core/save-file.ts';

const WORKBOOK = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

/** Brings records in from a workbook, and hands back the one that tells what became of each row. */
@Component({
  selector: 'app-import-dialog',
  imports: [MatButtonModule, MatDialogModule, TranslatePipe],
  template: `
    <h2 mat-dialog-title>{{ 'COMMON_BUTTONS.BUTTON_IMPORT' | translate }}: {{ data.title | translate }}</h2>
    <mat-dialog-content class="import">
      <p>{{ 'LISTS.IMPORT_HINT' | translate }}</p>
      <button matButton type="button" (click)="template()">{{ 'LISTS.IMPORT_TEMPLATE' | translate }}</button>
      <label class="file">
        <span>{{ 'LISTS.IMPORT_FILE' | translate }}</span>
        <input type="file" accept=".xlsx,.xls" (change)="choose($event)" />
      </label>
      @if (fault()) {
        <p class="fault" role="alert">{{ fault() | translate }}</p>
      }
    </mat-dialog-content>
    <mat-dialog-actions align="end">
      <button matButton mat-dialog-close>{{ 'COMMON_BUTTONS.BUTTON_CANCEL' | translate }}</button>
      <button matButton="filled" type="button" [disabled]="busy()" (click)="submit()">{{ 'COMMON_BUTTONS.BUTTON_SUBMIT' | translate }}</button>
    </mat-dialog-actions>
  `,
  styles: `
    .import { display: grid; gap: 12px; justify-items: start; }
    .file { display: grid; gap: 4px; }
    .fault { color: var(--danger-color); }
  `,
})
export class ImportDialogComponent {
  readonly data = inject<{ pageName: string; title: string }>(MAT_DIALOG_DATA);
  readonly #dialog = inject(MatDialogRef);
  readonly #spreadsheets = inject(Spreadsheets);
  readonly #notices = inject(UiUtilsService);
  readonly #refusals = inject(Refusals);
  readonly #logger = inject(LoggerService);
  readonly #enterpriseId = stored(storageKeysEnum.SELECTED_ENTERPRISE) ?? '0';
  protected readonly fault = signal('');
  protected readonly busy = signal(false);
  #file?: File;

  protected choose(event: Event): void {
    this.#file = (event.target as HTMLInputElement).files?.[0];
    this.fault.set('');
  }

  protected async template(): Promise<void> {
    try {
      await this.#save(await this.#spreadsheets.generateImportDataSheets(this.#enterpriseId, this.data.pageName));
    } catch (error) {
      this.#logger.setLoggerError('import-dialog', 'generateImportDataSheets', error);
    }
  }

  protected async submit(): Promise<void> {
    const fault = importFault(this.#file);
    if (fault) return this.fault.set(fault);
    this.busy.set(true);
    try {
      const reply = await this.#spreadsheets.importExcelFile(this.#file!, { enterpriseId: this.#enterpriseId, pageName: this.data.pageName });
      this.#notices.displaytoastMessage('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_CREATE');
      await this.#save(reply);
      this.#dialog.close(true);
    } catch (error) {
      this.#logger.setLoggerError('import-dialog', 'importExcelFile', error);
      this.fault.set(this.#refusals.explain(error));
    } finally {
      this.busy.set(false);
    }
  }

  async #save({ fileName }: ImportReply): Promise<void> {
    if (fileName) saveFile(await firstValueFrom(this.#spreadsheets.reportlist(fileName)), fileName, WORKBOOK);
  }
}
