/*
 * Lets a person edit one referral code per user type in a dialog and sends only the entries that
 * were edited. The dialog data holds the codes as they were on opening; typing replaces single
 * entries of a signal, from which the duplicates are derived. On submit the record is read again
 * and compared with the previous reading before anything is written. Success closes the dialog
 * with true, while a failure leaves it open with a message and the typed codes in place.
 */
import { Component, computed, inject, signal, viewChildren } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import { LoggerService } from '../../core/logger.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { InputComponent } from '../../framework/controls/input.component.ts';
import { refuseOvertaken } from '../../framework/grid/overtaken-cells.ts';
import { type ReferralCode, ReferralCodeService } from './referral-code-service.ts';

export interface ReferralCodesData {
  readonly recordId: number;
  readonly collectionPath: string;
  /**
   * The identity of these objects later tells untouched codes from edited ones, so they must not
   * be altered in place.
   */
  readonly codes: readonly ReferralCode[];
}

/**
 * The keys are strings, like the property names of the object that is compared with these maps. If
 * a user type occurs twice, its last entry wins.
 */
const byType = (codes: readonly ReferralCode[]) =>
  new Map<string, ReferralCode>(codes.map((code) => [String(code.user_type_id), code]));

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

  /** As they were read last. */
  #read = byType(this.#data.codes);

  /**
   * Asked for their validity on submit, because errors() knows only about duplicates and nothing
   * of the length limits.
   */
  protected readonly inputs = viewChildren(InputComponent);
  /**
   * Starts with the very objects of the dialog data. An entry that is still one of them counts as
   * untouched.
   */
  protected readonly codes = signal(this.#data.codes);
  /** Codes that another user type has too. A code can be moved by entering it here and emptying it there. */
  protected readonly errors = computed((): Readonly<Record<number, string>> => {
    const codes = this.codes();
    // The codes as they were when the dialog opened. A code equal to its own stored one is not
    // reported, so the error lands on the type that took the code over and not on the one that had
    // it.
    const stored = new Map(this.#data.codes.map((code) => [code.user_type_id, code.referral_code]));
    // Say type 3 has A1 and type 4 has B2. Entering A1 for type 4 marks type 4 alone; emptying
    // type 3 then clears the error, as no other type holds A1 any longer. Empty codes do not clash
    // with each other.
    const isTaken = ({ user_type_id, referral_code }: ReferralCode) =>
      !!referral_code &&
      referral_code !== stored.get(user_type_id) &&
      codes.some((other) => other.user_type_id !== user_type_id && other.referral_code === referral_code);
    return Object.fromEntries(
      codes.filter(isTaken).map(({ user_type_id }) => [user_type_id, 'NEW_VARIABLES.VALID_USER_TYPE_REFERRAL_CODE']),
    );
  });
  /**
   * A message about the whole attempt to save, shown below the fields; errors() holds those of
   * single fields.
   */
  protected readonly error = signal('');
  protected readonly isSubmitButtonDisabled = signal(false);

  protected changeInputFieldValue({ user_type_id }: ReferralCode, value: string): void {
    // The message belongs to the previous attempt and no longer fits once a code is edited.
    this.error.set('');
    // Only the edited entry becomes a new object. The others must keep their identity, or
    // updateRecord() would send them too.
    this.codes.update((codes) =>
      codes.map((code) => (code.user_type_id === user_type_id ? { ...code, referral_code: value } : code)),
    );
  }

  protected async updateRecord(): Promise<void> {
    // Don't report success while a field still shows an error.
    if (
      this.isSubmitButtonDisabled() ||
      this.inputs().some((input) => !input.isValid()) ||
      Object.keys(this.errors()).length
    )
      return;
    // Set before the first await, so that a second submit during the requests ends at the check
    // above.
    this.isSubmitButtonDisabled.set(true);
    try {
      // Codes that somebody else has changed meanwhile stay.
      const referral_codes = this.codes().filter((code) => !this.#data.codes.includes(code));
      // Has to come before the patch: if it throws, nothing is written and the catch block shows
      // the reason.
      await this.#refuseOvertaken(referral_codes);
      await this.#service.patch({ referral_codes }, this.#data.recordId, this.#data.collectionPath);
      this.#notices.displaytoastMessage('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT');
      this.#dialog.close(true);
    } catch (error) {
      this.#logger.setLoggerError('ReferralCodesComponent', 'updateRecord', error);
      this.error.set(this.#refusals.explain(error));
    } finally {
      // Runs after a failure too, so that the person can correct the codes and submit again.
      this.isSubmitButtonDisabled.set(false);
    }
  }

  async #refuseOvertaken(changed: readonly ReferralCode[]): Promise<void> {
    const { recordId, collectionPath } = this.#data;
    // A record without codes counts as one with an empty list.
    const { referral_codes = [] } = await this.#service.getSelectedRecordData(recordId, collectionPath);
    const [read, stored] = [this.#read, byType(referral_codes)];
    // Stored before the check, which may throw. The next attempt is then compared with this newer
    // reading, so a change that was already reported does not count as new again.
    this.#read = stored;
    // Has the same string keys as the maps from byType(), with the code as the only cell to
    // compare.
    const typed = Object.fromEntries(
      changed.map(({ user_type_id, referral_code }) => [String(user_type_id), { referral_code }]),
    );
    // The display names are taken from the dialog data, since an entry read from the record may
    // lack one.
    const names = byType(this.#data.codes);
    refuseOvertaken(typed, read, stored, (key) => names.get(key)?.displayName ?? '');
  }
}
