import { inject, Injectable } from '@angular/core';
import { Router, type UrlTree } from '@angular/router';
import { filter, fromEvent, merge, type Subscription } from 'rxjs';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { LocalStorageUtils, stopStoring } from '../local-storage.ts';
import { InterruptedInput } from '../navigation/interrupted-input.ts';
import { PageNavigation } from '../navigation/page-navigation.ts';
import { UnsavedInput } from '../navigation/unsaved-input.ts';
import { AuthService } from '../rest/auth-service.ts';
import { SessionService } from './session-service.ts';
import { session } from './session.ts';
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
  readonly #unsaved = inject(UnsavedInput);
  readonly #interrupted = inject(InterruptedInput);
  #return?: Subscription;

  start(): Subscription {
    // Another tab may have signed in while this one was loading.
    this.#follow();
    // A page that the browser had put aside has missed what other tabs stored.
    const resumed = fromEvent<PageTransitionEvent>(window, 'pageshow').pipe(filter(({ persisted }) => persisted));
    const changes = merge(this.#rest.sessionEnded, fromEvent<StorageEvent>(window, 'storage')).subscribe((event) => {
      if (!event) this.#signInAgain();
      // Without a key everything was cleared.
      else if (event.key === storageKeysEnum.LOGOUT_EVENT || event.key === null) this.#leave('/');
      else if (event.key === storageKeysEnum.TOKEN) this.#follow();
    });
    changes.add(resumed.subscribe(() => this.#follow()));
    return changes;
  }

  /** The session has expired. After signing in again, the person returns to this page. */
  #signInAgain(): void {
    if (session.token !== this.#rest.userToken) return this.#follow();
    const successor = this.#accounts.successor();
    // The enterprise was switched in another window, which may have been closed before it has stored all.
    if (successor) return void this.#session.setLoginInformations(successor).then(() => this.#reload());
    const account = this.#accounts.current();
    if (account) {
      this.#accounts.expire(account);
      storeValue(storageKeysEnum.CLICK_USER, account.user_name);
    }
    removeValue(storageKeysEnum.TOKEN);
    storeValue(storageKeysEnum.REQUEST_URL, this.#router.url);
    this.#leave(this.#router.url);
  }

  /** Does as the other tabs do: goes on in the session that has replaced this one's, or leaves when there is none. */
  #follow(): void {
    const token = session.token;
    if (token === this.#rest.userToken) return;
    if (!token) return this.#leave(this.#router.url);
    this.#reload();
  }

  #reload(): void {
    this.#interrupted.keep();
    stopStoring();
    location.reload();
  }

  /** The address of the sign-in, which brings people back to the page that they asked for. */
  signInFor(page: string): UrlTree {
    storeValue(storageKeysEnum.REQUEST_URL, page);
    this.returnTo(page);
    return this.#router.parseUrl('/login');
  }

  /** On the sign-in page, this window goes on at the given page when another tab signs in. */
  returnTo(page: string): void {
    this.#return?.unsubscribe();
    this.#return = fromEvent<StorageEvent>(window, 'storage').subscribe(({ key, newValue }) => {
      const isSignIn = key === storageKeysEnum.TOKEN && newValue && !session.isGuest;
      if (isSignIn && this.#router.url.startsWith('/login')) location.assign(this.#interrupted.page() ?? page);
    });
  }

  /** Waits on the sign-in page. */
  #leave(page: string): void {
    this.#interrupted.keep();
    this.#session.forgetToken();
    this.#rest.clearAllApiCache();
    this.#navigation.clearAllModuleCache();
    this.#unsaved.drop();
    this.#session.openSignIn();
    this.returnTo(page);
  }
}
