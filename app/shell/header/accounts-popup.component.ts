import { Component, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { UnsavedInput } from '../../core/navigation/unsaved-input.ts';
import { SessionService, STANDARD_HOME, type StoredLogin } from '../../core/session/session-service.ts';
import { session } from '../../core/session/session.ts';
import { StoredAccounts } from '../../core/session/stored-accounts.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { selectedInstance } from './selected-instance.ts';

const NO_IMAGE = '/assets/img/logo.svg';

/** The accounts that have signed in on this device: a tap goes on as one of them. */
@Component({
  selector: 'app-accounts-popup',
  imports: [MatButtonModule, MatDialogModule, TranslatePipe],
  template: `
    <h2 mat-dialog-title>{{ 'COMMON_FIELDS.ACCOUNTS' | translate }} {{ selectedInstanceDisplayVal }}</h2>
    <mat-dialog-content>
      <ul>
        @for (account of modalData(); track account.user_id + '_' + account.enterprise_id) {
          @let isCurrent = highlight(account) === 'highlight';
          <li>
            <button type="button" class="account" [attr.aria-current]="isCurrent" (click)="moveCurrentLogin(account)">
              <img [src]="imageOf(account)" alt="" />
              <span class="names">
                <span class="username {{ highlight(account) }}">{{ account.user_name }}</span>
                <span class="enterprise">{{ account.enterpriseinfo.enterprise_name }}</span>
              </span>
              @if (isCurrent) {
                <i class="fas fa-circle-check" aria-hidden="true"></i>
              } @else if (account.user_signin_info === 'login') {
                <span class="enterprise">{{ 'SHELL.SIGN_IN_AGAIN' | translate }}</span>
              }
            </button>
            @if (!isCurrent) {
              <button
                matIconButton
                type="button"
                [attr.aria-label]="('COMMON_BUTTONS.BUTTON_REMOVE' | translate) + ' ' + account.user_name"
                (click)="removeAccount(account)"
              >
                <i class="fas fa-xmark" aria-hidden="true"></i>
              </button>
            }
          </li>
        }
      </ul>
    </mat-dialog-content>
    <mat-dialog-actions align="end">
      <button matButton type="button" mat-dialog-close>{{ 'COMMON_BUTTONS.BUTTON_CLOSE' | translate }}</button>
      @if (!isCalventoEnterprise && data.subscribeEnterpriseFlag) {
        <button matButton="outlined" type="button" mat-dialog-close="subscribe">
          {{ 'COMMON_BUTTONS.BUTTON_SUBSCRIBE' | translate }}
        </button>
      }
      <button matButton="filled" type="button" (click)="addAccount()">{{ 'SHELL.ADD_ACCOUNT' | translate }}</button>
    </mat-dialog-actions>
  `,
  styles: `
    ul {
      margin: 0 -12px;
      padding: 0;
      list-style: none;
    }
    li {
      display: flex;
      align-items: center;
    }
    .account {
      display: flex;
      flex: 1;
      align-items: center;
      gap: 12px;
      min-width: 0;
      min-height: 56px;
      padding: 8px 12px;
      border: 0;
      border-radius: var(--radius);
      background: none;
      color: var(--body-text-color);
      text-align: start;
      cursor: pointer;
    }
    .account:hover {
      background: var(--quiet-color);
    }
    img {
      width: var(--touch);
      height: var(--touch);
      border-radius: var(--radius);
      object-fit: contain;
    }
    .names {
      display: flex;
      flex: 1;
      flex-direction: column;
      min-width: 0;
    }
    .names > * {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .highlight {
      font-weight: 600;
    }
    .enterprise {
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
    .fa-circle-check {
      color: var(--success-color);
    }
  `,
})
export class AccountsPopupComponent {
  readonly #accounts = inject(StoredAccounts);
  readonly #session = inject(SessionService);
  readonly #configuration = inject(ConfigurationService);
  readonly #urls = inject(MediaUrls);
  readonly #router = inject(Router);
  readonly #unsaved = inject(UnsavedInput);
  readonly #dialog = inject(MatDialogRef);
  readonly #me = session.me;
  readonly #enterprise = session.enterpriseId;

  protected readonly data = inject<{ subscribeEnterpriseFlag: boolean }>(MAT_DIALOG_DATA);
  /** This client's people stay in its own enterprises. */
  protected readonly isCalventoEnterprise = session.enterprise?.enterprise_name === 'CALVENTO';
  protected readonly selectedInstanceDisplayVal = selectedInstance();
  protected readonly modalData = signal(this.#accounts.list());

  protected highlight(account: StoredLogin): 'highlight' | 'removehighlight' {
    return account.user_profile_id === this.#me && account.enterprise_id === this.#enterprise
      ? 'highlight'
      : 'removehighlight';
  }

  protected imageOf({ enterpriseinfo }: StoredLogin): string {
    return enterpriseinfo.enterprise_image_path
      ? this.#urls.imageManipulation(enterpriseinfo.enterprise_image_path)
      : NO_IMAGE;
  }

  /** Goes on as another account, or asks it to sign in again. */
  async moveCurrentLogin(account: StoredLogin): Promise<void> {
    this.#dialog.close();
    if (this.highlight(account) === 'highlight') return;
    const reply = this.#accounts.replyOf(account);
    if (!reply) {
      LocalStorageUtils.storeValue(storageKeysEnum.CLICK_USER, account.user_name);
      await this.#router.navigateByUrl('/login');
      return;
    }
    if (!(await this.#unsaved.mayLeave())) return;
    this.#accounts.keepCurrent();
    await this.#session.setLoginInformations(reply);
    // The app reloads in this account's enterprise, so it needs that enterprise's UI settings.
    await this.#configuration.getDefaultSettingsData(account.enterprise_id).catch(() => undefined);
    await this.#router.navigateByUrl(STANDARD_HOME).catch(() => false);
    this.#session.reloadApp(false);
  }

  removeAccount(account: StoredLogin): void {
    this.#accounts.remove(account);
    this.modalData.set(this.#accounts.list());
  }

  async addAccount(): Promise<void> {
    this.#dialog.close();
    LocalStorageUtils.removeValue(storageKeysEnum.CLICK_USER);
    await this.#router.navigateByUrl('/login');
  }
}
