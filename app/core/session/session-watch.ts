import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { fromEvent, merge, type Subscription } from 'rxjs';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { LocalStorageUtils, stored } from '../local-storage.ts';
import { PageNavigation } from '../navigation/page-navigation.ts';
import { AuthService } from '../rest/auth-service.ts';
import { SessionService } from './session-service.ts';
import { StoredAccounts } from './stored-accounts.ts';

const { removeValue, storeValue } = LocalStorageUtils;

/** Detects that this window's session has ended or was replaced in another tab. */
@Injectable({ providedIn: 'root' })
export class SessionWatch {
  readonly #rest = inject(AuthService);
  readonly #session = inject(SessionService);
  readonly #accounts = inject(StoredAccounts);
  readonly #navigation = inject(PageNavigation);
  readonly #router = inject(Router);

  start(): Subscription {
    return merge(this.#rest.sessionEnded, fromEvent<StorageEvent>(window, 'storage')).subscribe((event) => {
      if (!event) this.#signInAgain();
      else if (event.key === storageKeysEnum.LOGOUT_EVENT) this.#leave();
      // Someone else has signed in in another tab: this window must follow.
      else if (event.key === storageKeysEnum.TOKEN && event.newValue && event.newValue !== this.#rest.userToken)
        location.reload();
    });
  }

  /** The session has expired. After signing in again, the person returns to this page. */
  #signInAgain(): void {
    if (!stored(storageKeysEnum.TOKEN)) return;
    const account = this.#accounts.current();
    if (account) {
      this.#accounts.expire(account);
      storeValue(storageKeysEnum.CLICK_USER, account.user_name);
    }
    removeValue(storageKeysEnum.TOKEN);
    storeValue(storageKeysEnum.REQUEST_URL, this.#router.url);
    this.#leave();
  }

  #leave(): void {
    this.#session.forgetToken();
    this.#rest.clearAllApiCache();
    this.#navigation.clearAllModuleCache();
    void this.#router.navigateByUrl('/login');
  }
}
