import { Component, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { InputComponent } from '../../framework/controls/input.component.ts';
import { PublicFrameComponent } from '../public/public-frame.component.ts';
import { SendingPage } from '../public/sending-page.ts';
import { ShortFormComponent } from '../public/short-form.component.ts';
import { resetFault } from './new-password-faults.ts';
import { ResetPasswordService } from './password-services.ts';

@Component({
  selector: 'app-reset-password',
  imports: [InputComponent, PublicFrameComponent, ShortFormComponent],
  providers: [ResetPasswordService],
  template: `
    <app-public-frame [title]="isFirst ? 'RECOVERY.CHOOSE' : 'COMMON_FIELDS.RESET_PASSWORD'" [busy]="busy()">
      <app-short-form
        submit="COMMON_BUTTONS.BUTTON_SUBMIT"
        [message]="error()"
        [disabled]="busy()"
        (submitted)="resetPasswordUpdate()"
      >
        <app-input
          label="COMMON_FIELDS.NEW_PASSWORD"
          type="password"
          autocomplete="new-password"
          (click)="clearerrormessage()"
          (valueChange)="newPassword.set($event.value)"
        />
        <app-input
          label="COMMON_FIELDS.CONFIRM_NEW_PASSWORD"
          type="password"
          autocomplete="new-password"
          (click)="clearerrormessage()"
          (valueChange)="confirmNewPassword.set($event.value)"
        />
      </app-short-form>
    </app-public-frame>
  `,
})
export class ResetPasswordComponent extends SendingPage {
  readonly #resetPassword = inject(ResetPasswordService);
  readonly #notices = inject(UiUtilsService);
  readonly #router = inject(Router);
  /** Kept with the history entry, so that it outlives a reload. */
  readonly #state = history.state as { reset_key?: string; isFirst?: boolean } | null;
  readonly #key = String(this.#state?.reset_key ?? '');
  protected readonly isFirst = this.#state?.isFirst === true;
  protected readonly newPassword = signal('');
  protected readonly confirmNewPassword = signal('');

  async resetPasswordUpdate(): Promise<void> {
    const [newPassword, confirmnewPassword] = [this.newPassword(), this.confirmNewPassword()];
    const fault = resetFault(newPassword, confirmnewPassword);
    if (fault) return this.error.set(fault);
    await this.send('resetPasswordUpdate', async () => {
      const id = this.route.snapshot.paramMap.get('id') ?? '';
      await this.#resetPassword.resetPassword(id, { newPassword, confirmnewPassword, reset_key: this.#key });
      this.#notices.displaytoastMessage('RECOVERY.DONE');
      await this.#router.navigateByUrl('/login');
    });
  }

  protected clearerrormessage(): void {
    this.error.set('');
  }
}
