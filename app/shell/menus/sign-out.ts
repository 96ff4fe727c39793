/*
 * Signs the person out, either after asking about unsaved input or at once. Both ways end in
 * logout(), which drops the kept profile page, reports the sign-out to the server and then ends
 * the session.
 */
import { inject, Injectable } from '@angular/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { stored } from '../../core/local-storage.ts';
import { DeviceFacts } from '../../core/platform/device-facts.ts';
import { AppRouteReuseStrategy } from '../../core/navigation/route-reuse.ts';
import { UnsavedInput } from '../../core/navigation/unsaved-input.ts';
import { SessionService } from '../../core/session/session-service.ts';
import { session } from '../../core/session/session.ts';
import { LoginService } from '../sign-in/login-service.ts';

@Injectable({ providedIn: 'root' })
export class SignOut {
  readonly #login = inject(LoginService);
  readonly #device = inject(DeviceFacts);
  readonly #session = inject(SessionService);
  readonly #kept = inject(AppRouteReuseStrategy);
  readonly #unsaved = inject(UnsavedInput);

  /** The person wants to sign out. */
  async ask(): Promise<void> {
    // When leaving is refused, nothing happens and the session goes on.
    if (await this.#unsaved.mayLeave()) this.logout();
  }

  logout(): void {
    this.#kept.clearModuleRouteCache('myprofile');
    // Comes before logoutUser() because it reads the person's id and record from the session.
    this.record();
    this.#session.logoutUser();
  }

  /** Records the sign-out. The person is signed out even if this request fails. */
  record(): void {
    const { browser, browser_version, os, userAgent } = this.#device.deviceInfo;
    const info = {
      device_type: this.#device.epicFunction(),
      user_agent: userAgent,
      browser_name: browser,
      browser_version,
      OS: os,
      ip_address: stored(storageKeysEnum.IPADDRESS) ?? '',
      user_id: String(session.userId),
    };
    // Not awaited, so a slow server does not hold up the sign-out. The empty catch keeps a failed
    // request from becoming an unhandled rejection.
    this.#login.getlogoutData(session.me, info).catch(() => undefined);
  }
}
