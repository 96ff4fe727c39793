import { Component, inject, signal, viewChildren } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import { LoggerService } from '../../core/logger.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { InputComponent } from '../../framework/controls/input.component.ts';
import { type ReferralCode, ReferralCodeService } from './referral-code-service.ts';

export interface ReferralCodesData {
  readonly recordId: number;
  readonly collectionPath: string;
  readonly codes: readonly ReferralCode[];
}

/** Sets the codes by which people of each user type join an enterprise. */
@Component({
  selector: 'app-referral-codes',
  imports: [InputComponent, MatButtonModule, MatDialogModule, TranslatePipe],
  template: `
    <h2 mat-dialog-title>{{ 'COMMON_BUTTONS.BUTTON_REFERRAL_CODES' | translate }}</h2>
    <form (submit)="$event.preventDefault(); updateRecord()" novalidate>
      <mat-dialog-content>
        <div class="codes">
          @for (code of codes(); track code.user_type_id) {
            <div>
              <app-input
                [label]="code.displayName + ' ' + ('NEW_VARIABLES.REFERRAL_CODE' | translate)"
                [value]="code.referral_code"
                minlength="3"
                maxlength="120"
                (valueChange)="changeInputFieldValue(code, $event.value)"
              />
              @if (errors()[code.user_type_id]; as error) {
                <p class="fault" role="alert">{{ error | translate }}</p>
              }
            </div>
          } @empty {
            <p>{{ 'ENTERPRISES.NO_USER_TYPES' | translate }}</p>
          }
          @if (error()) {
            <p class="fault" role="alert">{{ error() | translate }}</p>
          }
        </div>
      </mat-dialog-content>
      <mat-dialog-actions align="end">
        <button matButton type="button" mat-dialog-close>{{ 'COMMON_BUTTONS.BUTTON_CANCEL' | translate }}</button>
        <button matButton="filled" type="submit" [disabled]="isSubmitButtonDisabled()">
          {{ 'COMMON_BUTTONS.BUTTON_SUBMIT' | translate }}
        </button>
      </mat-dialog-actions>
    </form>
  `,
  styles: `
    form {
      display: contents;
    }
    .codes {
      display: grid;
      gap: 16px;
      padding-top: 8px;
    }
    .fault {
      margin: 4px 0 0;
      color: var(--danger-color);
    }
  `,
})
export class ReferralCodesComponent {
  readonly #data = inject<ReferralCodesData>(MAT_DIALOG_DATA);
  readonly #dialog = inject(MatDialogRef);
  readonly #service = inject(ReferralCodeService);
  readonly #notices = inject(UiUtilsService);
  readonly #refusals = inject(Refusals);
  readonly #logger = inject(LoggerService);

  protected readonly inputs = viewChildren(InputComponent);
  protected readonly codes = signal(this.#data.codes);
  protected readonly errors = signal<Readonly<Record<number, string>>>({});
  protected readonly error = signal('');
  protected readonly isSubmitButtonDisabled = signal(false);

  /** A code that another user type uses is rejected. */
  protected changeInputFieldValue({ user_type_id }: ReferralCode, value: string): void {
    const isTaken =
      !!value && this.codes().some((other) => other.user_type_id !== user_type_id && other.referral_code === value);
    this.errors.update((errors) => ({
      ...errors,
      [user_type_id]: isTaken ? 'NEW_VARIABLES.VALID_USER_TYPE_REFERRAL_CODE' : '',
    }));
    this.error.set('');
    if (!isTaken)
      this.codes.update((codes) =>
        codes.map((code) => (code.user_type_id === user_type_id ? { ...code, referral_code: value } : code)),
      );
  }

  protected async updateRecord(): Promise<void> {
    // Don't report success while a field still shows an error.
    if (
      this.isSubmitButtonDisabled() ||
      this.inputs().some((input) => !input.isValid()) ||
      Object.values(this.errors()).some(Boolean)
    )
      return;
    this.isSubmitButtonDisabled.set(true);
    try {
      await this.#service.patch({ referral_codes: this.codes() }, this.#data.recordId, this.#data.collectionPath);
      this.#notices.displaytoastMessage('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT');
      this.#dialog.close(true);
    } catch (error) {
      this.#logger.setLoggerError('ReferralCodesComponent', 'updateRecord', error);
      this.error.set(this.#refusals.explain(error));
    } finally {
      this.isSubmitButtonDisabled.set(false);
    }
  }
}
