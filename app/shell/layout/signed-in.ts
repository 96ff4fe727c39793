import { inject, Injector } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { enterpriseIn } from '../../../domain/notifications/enterprise-links.ts';
import { stored } from '../../core/local-storage.ts';
import { SessionService } from '../../core/session/session-service.ts';
import { SessionWatch } from '../../core/session/session-watch.ts';

/**
 * Sends visitors without a session to the sign-in, which brings them back to the page that they asked for. An address
 * that names another enterprise opens there.
 */
export const signedIn: CanActivateFn = async (_route, { url }) => {
  const [router, session, injector] = [inject(Router), inject(SessionService), inject(Injector)];
  if (!stored(storageKeysEnum.TOKEN)) return inject(SessionWatch).signInFor(url);
  if (session.isTorn()) {
    const { completeSignIn } = await import('./complete-sign-in.ts');
    await completeSignIn(injector);
    location.assign(url);
    return new Promise(() => undefined);
  }
  const { enterpriseId, page } = enterpriseIn(url);
  if (!enterpriseId) return true;
  if (enterpriseId !== Number(stored(storageKeysEnum.SELECTED_ENTERPRISE))) {
    const { followInto } = await import('../header/enter-enterprise.ts');
    if (await followInto(injector, enterpriseId)) {
      location.assign(page);
      return new Promise(() => undefined);
    }
  }
  return router.parseUrl(page);
};
