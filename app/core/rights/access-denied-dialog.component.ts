import { Component, inject } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { LocalStorageUtils } from '../local-storage.ts';

/** What guests see instead of an action that needs an account. The links load the app anew. */
@Component({
  selector: 'app-access-denied-dialog',
  imports: [MatButtonModule, MatDialogModule, TranslatePipe],
  template: `
    <h2 mat-dialog-title>{{ 'NEW_VARIABLES.ACCESS_DENIED' | translate }}</h2>
    <mat-dialog-content>
      {{ 'NEW_VARIABLES.LOGIN_MANDATORY_POPUP_MESSAGE' | translate }}<br />
      {{ 'NEW_VARIABLES.CLICK_HERE_TO_LOGIN' | translate }}
      <a href="/login" (click)="comeBack()"><b>{{ 'LOGIN_FIELDS.LOGIN' | translate }}</b></a> /
      <a href="/register" (click)="comeBack()"><b>{{ 'LOGIN_FIELDS.REGISTER' | translate }}</b></a>
    </mat-dialog-content>
    <mat-dialog-actions align="end">
      <button matButton mat-dialog-close>{{ 'COMMON_BUTTONS.BUTTON_CLOSE' | translate }}</button>
    </mat-dialog-actions>
  `,
})
export class AccessDeniedDialogComponent {
  readonly #page = inject<string>(MAT_DIALOG_DATA);

  protected comeBack(): void {
    LocalStorageUtils.storeValue(storageKeysEnum.REQUEST_URL, this.#page);
  }
}
