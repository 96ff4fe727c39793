import { Component, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { aboutMail } from '../../core/environment.ts';
import { InputComponent } from '../../framework/controls/input.component.ts';
import { PublicFrameComponent } from '../public/public-frame.component.ts';
import { SendingPage } from '../public/sending-page.ts';
import { ShortFormComponent } from '../public/short-form.component.ts';
import { OtpConfirmService } from './password-services.ts';

@Component({
  selector: 'app-otp-confirm',
  imports: [InputComponent, PublicFrameComponent, ShortFormComponent],
  template: `
    <app-public-frame
      [title]="isFirst ? 'RECOVERY.CHOOSE' : 'COMMON_FIELDS.FORGOT_PASSWORD'"
      [lead]="lead"
      [busy]="busy()"
    >
      <app-short-form
        submit="COMMON_BUTTONS.BUTTON_SUBMIT"
        cancel="RECOVERY.NEW_CODE"
        [message]="error()"
        [disabled]="busy()"
        (submitted)="otpvalid()"
        (cancelled)="cancel()"
      >
        <app-input label="LOGIN_FIELDS.ENTER_OTP" autocomplete="one-time-code" (valueChange)="otp.set($event.value)" />
      </app-short-form>
    </app-public-frame>
  `,
})
export class OtpConfirmComponent extends SendingPage {
  readonly #otpconfirmService = inject(OtpConfirmService);
  readonly #router = inject(Router);
  protected readonly otp = signal('');
  /** Those who are new have no password that they could have forgotten. */
  protected readonly isFirst = this.route.snapshot.queryParamMap.has('first');

  protected readonly lead = this.isFirst ? 'RECOVERY.ENTER_CODE' : aboutMail('RECOVERY.CODE_SENT');

  async otpvalid(): Promise<void> {
    if (!this.otp()) return this.error.set('LOGIN_FIELDS.ENTER_OTP');
    await this.send('otpvalid', async () => {
      const { _id, reset_key } = await this.#otpconfirmService.otpValidation({ login_key: this.otp() });
      // The key is passed in the navigation state, not in the URL.
      await this.#router.navigate(['/resetpassword', _id], { state: { reset_key, isFirst: this.isFirst } });
    });
  }

  override async cancel(): Promise<void> {
    await this.#router.navigateByUrl('/forgotpassword');
  }
}
