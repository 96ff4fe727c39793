import { Component, inject, viewChild } from '@angular/core';
import { Router } from '@angular/router';
import { aboutMail } from '../../core/environment.ts';
import { session } from '../../core/session/session.ts';
import { InputComponent } from '../../framework/controls/input.component.ts';
import { PublicFrameComponent } from '../public/public-frame.component.ts';
import { SendingPage } from '../public/sending-page.ts';
import { ShortFormComponent } from '../public/short-form.component.ts';
import { ForgotPasswordService } from './password-services.ts';

@Component({
  selector: 'app-forgot-password',
  imports: [InputComponent, PublicFrameComponent, ShortFormComponent],
  template: `
    <app-public-frame title="COMMON_FIELDS.FORGOT_PASSWORD" [lead]="lead" [busy]="busy()">
      <app-short-form
        submit="COMMON_BUTTONS.BUTTON_SUBMIT"
        cancel="COMMON_BUTTONS.BUTTON_CANCEL"
        [message]="error()"
        [disabled]="busy()"
        (submitted)="forgot()"
        (cancelled)="cancel()"
      >
        <app-input #email label="COMMON_FIELDS.EMAIL" type="email" mandatory autocomplete="email" />
      </app-short-form>
    </app-public-frame>
  `,
})
export class ForgotPasswordComponent extends SendingPage {
  readonly #forgotPassword = inject(ForgotPasswordService);
  readonly #router = inject(Router);
  protected readonly lead = aboutMail('COMMON_FIELDS.FORGOT_PASSWORD_MESSAGE');
  protected readonly email = viewChild.required<InputComponent>('email');

  async forgot(): Promise<void> {
    if (!this.email().isValid()) return;
    const { enterprise_icon = '', enterprise_icon_file_path = '' } = session.enterprise ?? {};
    const email = this.email().value.trim();
    await this.send('forgot', async () => {
      await this.#forgotPassword.forgot({
        email,
        enterpriseIcon: enterprise_icon,
        enterpriseIconPath: enterprise_icon_file_path,
      });
      await this.#router.navigate(['otpconfirm'], { relativeTo: this.route });
    });
  }

  override async cancel(): Promise<void> {
    await this.#router.navigateByUrl('/login');
  }
}
