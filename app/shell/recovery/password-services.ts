import { inject, Injectable } from '@angular/core';
import { AuthService } from '../../core/rest/auth-service.ts';

export interface ForgotPasswordForm {
  email: string;
  enterpriseIcon: string;
  enterpriseIconPath: string;
}
export interface NewPassword {
  newPassword: string;
  confirmnewPassword: string;
}
/** Of an account that the person is signed in to. */
export interface ChangedPassword extends NewPassword {
  currentPassword: string;
}

@Injectable({ providedIn: 'root' })
export class ForgotPasswordService {
  readonly #rest = inject(AuthService);

  forgot(form: ForgotPasswordForm): Promise<unknown> {
    return this.#rest.write('PATCH', 'api/v1/users?action=ForgotPassword', form, { signedIn: false });
  }
}

@Injectable({ providedIn: 'root' })
export class OtpConfirmService {
  readonly #rest = inject(AuthService);

  /** Who the code belongs to, and the key that lets a new password be set. */
  otpValidation(form: { login_key: string }): Promise<{ _id: number; reset_key: string }> {
    return this.#rest.write('PATCH', 'api/v1/users?action=OtpValidation', form, { signedIn: false });
  }
}

@Injectable()
export class ResetPasswordService {
  readonly #rest = inject(AuthService);

  resetPassword(userId: string, form: NewPassword & { reset_key: string }): Promise<unknown> {
    return this.#rest.write('PATCH', `api/v1/users/${userId}?action=ResetPassword`, form, { signedIn: false });
  }
}
