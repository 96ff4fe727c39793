import { Component, inject, Injectable, viewChild } from '@angular/core';
import { Router } from '@angular/router';
import { pageEnum } from '../../../domain/constants/pages.ts';
import { userAccount, type UserAccount } from '../../../domain/admin/users/user-account.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { Collections } from '../../core/rest/collections.ts';
import { STANDARD_HOME } from '../../core/session/session-service.ts';
import { session } from '../../core/session/session.ts';
import { InputComponent } from '../../framework/controls/input.component.ts';
import { SendingPage } from '../public/sending-page.ts';
import { ShortFormComponent } from '../public/short-form.component.ts';
import { OwnAccountComponent } from './own-account.component.ts';

@Injectable({ providedIn: 'root' })
export class ChangeAliasService {
  readonly #accounts = inject(Collections).of(userAccount);

  patch(
    userId: number,
    alias: Pick<UserAccount, 'user_alias_name'> & { currentPassword: string },
  ): Promise<UserAccount> {
    return this.#accounts.patch(userId, alias);
  }
}

@Component({
  selector: 'app-change-alias',
  imports: [InputComponent, OwnAccountComponent, ShortFormComponent],
  template: `
    <app-own-account [page]="page" [facts]="facts">
      <app-short-form
        submit="COMMON_BUTTONS.BUTTON_UPDATE"
        cancel="COMMON_BUTTONS.BUTTON_CANCEL"
        [message]="error()"
        [disabled]="busy()"
        (submitted)="update()"
        (cancelled)="cancel()"
      >
        <app-input
          #alias
          label="ACCOUNT.NEW_ALIAS"
          mandatory
          minlength="3"
          maxlength="60"
          (valueChange)="error.set('')"
        />
        <app-input
          #repeated
          label="ACCOUNT.REPEAT_ALIAS"
          mandatory
          minlength="3"
          maxlength="60"
          (valueChange)="error.set('')"
        />
        <app-input
          #current
          label="ACCOUNT.CURRENT_PASSWORD"
          type="password"
          autocomplete="current-password"
          mandatory
          (valueChange)="error.set('')"
        />
      </app-short-form>
    </app-own-account>
  `,
})
export class ChangeAliasComponent extends SendingPage {
  readonly #service = inject(ChangeAliasService);
  readonly #router = inject(Router);
  readonly #navigation = inject(PageNavigation);
  readonly #notices = inject(UiUtilsService);
  readonly #user = session.user;
  protected readonly page = pageEnum.CHANGE_ALIAS;
  protected readonly facts = [
    {
      label: 'COMMON_PAGE_TITLES.ENTERPRISE',
      text: session.enterprise?.enterprise_name,
    },
    { label: 'COMMON_FIELDS.USER_NAME', text: this.#user?.user_account },
    { label: 'NEW_VARIABLES.ALIAS_NAME', text: this.#user?.user_alias_name },
  ];
  protected readonly alias = viewChild.required<InputComponent>('alias');
  protected readonly repeated = viewChild.required<InputComponent>('repeated');
  protected readonly current = viewChild.required<InputComponent>('current');

  async update(): Promise<void> {
    const inputs = [this.alias(), this.repeated(), this.current()];
    if (inputs.filter((input) => !input.isValid()).length) return;
    const [alias, repeated, currentPassword] = inputs.map((input) => input.value);
    if (alias !== repeated) return this.error.set('COMMON_VALIDATION_MESSAGES.VALID_ALIAS');
    await this.send('update', async () => {
      await this.#service.patch(session.userId, {
        user_alias_name: alias,
        currentPassword: currentPassword!,
      });
      for (const input of inputs) input.clearSelectInput();
      this.#notices.displaytoastMessage('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT');
      await this.#router.navigateByUrl('/login');
    });
  }

  override cancel(): Promise<void> {
    return this.#navigation.returnOr(STANDARD_HOME);
  }
}
