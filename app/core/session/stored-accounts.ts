import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { API_END_POINT } from '../environment.ts';
import { LocalStorageUtils, storedObject } from '../local-storage.ts';
import type { StoredLogin, StoredReply } from './session-service.ts';
import { session } from './session.ts';

const { removeValue, storeValue } = LocalStorageUtils;
const replyKey = ({ user_id, enterprise_id }: StoredLogin) =>
  `${storageKeysEnum.LOGIN_DATA_}${user_id}_${enterprise_id}`;
const isSame = (a: StoredLogin, b: StoredLogin) => a.user_id === b.user_id && a.enterprise_id === b.enterprise_id;

/** The accounts that have signed in on this device, each with the reply of its last sign-in. */
@Injectable({ providedIn: 'root' })
export class StoredAccounts {
  readonly #http = inject(HttpClient);
  readonly #endPoint = inject(API_END_POINT);

  list(): StoredLogin[] {
    return storedObject<StoredLogin[]>(storageKeysEnum.LOGIN_INFO_ARRAY) ?? [];
  }

  current(): StoredLogin | undefined {
    const token = session.token;
    return this.list().find((account) => account.user_token === token);
  }

  replyOf(account: StoredLogin): StoredReply | undefined {
    return account.user_token ? storedObject<StoredReply>(replyKey(account)) : undefined;
  }

  /** The account in use comes back as it is now: its time zone or language may have changed since it signed in. */
  keepCurrent(): void {
    const account = this.current();
    const reply = account && this.replyOf(account);
    if (reply) storeValue(replyKey(account), { body: { ...reply.body, user: session.user } });
  }

  /** The sign-in that has replaced this device's session, while another window still stores what belongs to it. */
  successor(): StoredReply | undefined {
    const me = session.userId;
    const account = !this.current() && this.list().find(({ user_id }) => user_id === me);
    return account ? this.replyOf(account) : undefined;
  }

  /** Where the account was last on this device, or else the shown one. Who isn't in it gets into their own enterprise. */
  signInEnterprise(userName: string, shown: number): string | null {
    const known = this.list().find((account) => account.user_signin_info === 'login' && account.user_name === userName);
    const enterpriseId = known?.enterprise_id ?? shown;
    return Number.isNaN(enterpriseId) ? null : String(enterpriseId);
  }

  /** Forgets an account, here and on the server. */
  remove(account: StoredLogin): void {
    this.#keep(this.list().filter((one) => !isSame(one, account)));
    removeValue(replyKey(account));
    this.#signOut(account);
  }

  /** Whoever signs out here leaves nobody signed in: the tokens of the others are about to be forgotten. */
  signOutOthers(): void {
    const token = session.token;
    for (const account of this.list()) if (account.user_token !== token) this.#signOut(account);
  }

  #signOut({ user_id, user_token }: StoredLogin): void {
    if (!user_token) return;
    const headers = { [storageKeysEnum.TOKEN]: user_token };
    this.#http
      .patch(`${this.#endPoint}api/v1/users/${user_id}?action=Logout`, {}, { headers })
      .subscribe({ error: () => undefined });
  }

  /** The account stays in the list, but must sign in again. */
  expire(account: StoredLogin): void {
    this.#keep(
      this.list().map((one) => (isSame(one, account) ? { ...one, user_token: '', user_signin_info: 'login' } : one)),
    );
    removeValue(replyKey(account));
  }

  #keep(accounts: readonly StoredLogin[]): void {
    storeValue(storageKeysEnum.LOGIN_INFO_ARRAY, accounts);
    storeValue(storageKeysEnum.TERMS_USERS, accounts);
  }
}
