import { Component, inject, Injectable, signal, viewChild } from '@angular/core';
import { pageEnum } from '../../../domain/constants/pages.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { Collections } from '../../core/rest/collections.ts';
import { session } from '../../core/session/session.ts';
import { InputComponent } from '../../framework/controls/input.component.ts';
import { PublishedPages } from '../../framework/header/published-pages.ts';
import { SignOut } from '../menus/sign-out.ts';
import { HomeNavigation } from '../menus/home-navigation.ts';
import { SendingPage } from '../public/sending-page.ts';
import { ShortFormComponent } from '../public/short-form.component.ts';
import { changeFault } from '../recovery/new-password-faults.ts';
import type { ChangedPassword } from '../recovery/password-services.ts';
import { LoginService } from '../sign-in/login-service.ts';
import { OwnAccountComponent } from './own-account.component.ts';

@Injectable({ providedIn: 'root' })
export class ChangePasswordService {
  readonly #accounts = inject(Collections).of(userAccount);

  resetpassword(userId: number, form: ChangedPassword): Promise<unknown> {
    return this.#accounts.run('ChangePassword', form, userId);
  }
}

/** A new password ends the session: the person signs in with it. */
@Component({
  selector: 'app-change-password',
  imports: [InputComponent, OwnAccountComponent, ShortFormComponent],
  template: `
    <app-own-account [page]="page" [facts]="facts">
      <app-short-form
        submit="COMMON_BUTTONS.BUTTON_SUBMIT"
        cancel="COMMON_BUTTONS.BUTTON_CANCEL"
        [message]="error()"
        [disabled]="busy()"
        (submitted)="submit()"
        (cancelled)="cancel()"
      >
        <app-input
          #current
          label="ACCOUNT.CURRENT_PASSWORD"
          type="password"
          autocomplete="current-password"
          mandatory
          (valueChange)="error.set('')"
        />
        <app-input
          #password
          label="USERS.PASSWORD"
          type="password"
          autocomplete="new-password"
          mandatory
          [(shown)]="shown"
          (valueChange)="error.set('')"
        />
        <app-input
          #repeated
          label="USERS.CONFIRM_PASSWORD"
          type="password"
          autocomplete="new-password"
          mandatory
          [shown]="shown()"
          [eye]="false"
          (valueChange)="error.set('')"
        />
      </app-short-form>
    </app-own-account>
  `,
})
export class ChangePasswordComponent extends SendingPage {
  readonly #service = inject(ChangePasswordService);
  readonly #loginService = inject(LoginService);
  readonly #pages = inject(PublishedPages);
  readonly #signOut = inject(SignOut);
  readonly #notices = inject(UiUtilsService);
  readonly #home = inject(HomeNavigation);
  readonly #logger = inject(LoggerService);
  /** One eye shows both passwords. Their length is checked on submit: `maxlength` would cut a long one silently. */
  protected readonly shown = signal(false);
  protected readonly page = pageEnum.CHANGE_PASSWORD;
  protected readonly facts = [
    {
      label: 'COMMON_PAGE_TITLES.ENTERPRISE',
      text: session.enterprise?.short_name,
    },
    { label: 'COMMON_FIELDS.USER_NAME', text: session.user?.user_account },
  ];
  protected readonly current = viewChild.required<InputComponent>('current');
  protected readonly password = viewChild.required<InputComponent>('password');
  protected readonly repeated = viewChild.required<InputComponent>('repeated');

  constructor() {
    super();
    void this.getWorkresourceName();
  }

  async submit(): Promise<void> {
    const inputs = [this.current(), this.password(), this.repeated()];
    if (inputs.filter((input) => !input.isValid()).length) return;
    const [currentPassword, newPassword, confirmnewPassword] = inputs.map(({ value }) => value) as [
      string,
      string,
      string,
    ];
    const fault = changeFault(newPassword, confirmnewPassword);
    if (fault) return this.error.set(fault);
    await this.send('submit', async () => {
      await this.#service.resetpassword(session.userId, {
        currentPassword,
        newPassword,
        confirmnewPassword,
      });
      for (const input of inputs) input.clearSelectInput();
      this.#notices.displaytoastMessage('RECOVERY.DONE');
      this.#signOut.logout();
    });
  }

  override cancel(): Promise<void> {
    return this.#home.industriesPageEnable ? this.#home.backToHome() : this.#home.imageClick();
  }

  /** Refreshes the stored work-resource data that the work pages use. */
  async getWorkresourceName(): Promise<void> {
    try {
      // Without the work pages there are no work resources, and fans get no list of them.
      if (session.role === 'ENTERPRISE_EXTERNAL_USER' || !(await this.#pages.of(pageEnum.WORK_RESOURCES))) return;
      const [resource] = await this.#loginService.getworkresource(session.me, session.selectedEnterpriseId);
      if (!resource) return;
      const { employment_role, department_head, supervisor } = resource.employment_profiles ?? {};
      const values = {
        WORK_RESOURCE_NAME: resource.NAME,
        WORK_RESOURCE_ID: resource.ID,
        WORK_RESOURCE_ROLE: employment_role?.lookup_name ?? '',
        WORK_RESOURCE_DEPT_HEAD: department_head?.work_resource_id ?? '',
        WORK_RESOURCE_SUPERVISOR: supervisor?.work_resource_id ?? '',
      } as const;
      for (const [name, value] of Object.entries(values))
        LocalStorageUtils.storeValue(storageKeysEnum[name as keyof typeof values], value);
    } catch (error) {
      this.#logger.setLoggerError('ChangePasswordComponent', 'getWorkresourceName', error);
    }
  }
}
