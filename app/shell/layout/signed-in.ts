import { inject } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { LocalStorageUtils, stored } from '../../core/local-storage.ts';
import { SessionService } from '../../core/session/session-service.ts';

/** Sends visitors without a session to the sign-in, which brings them back to the page that they asked for. */
export const signedIn: CanActivateFn = async (_route, { url }) => {
  const [router, session] = [inject(Router), inject(SessionService)];
  if (!stored(storageKeysEnum.TOKEN)) {
    LocalStorageUtils.storeValue(storageKeysEnum.REQUEST_URL, url);
    return router.parseUrl('/login');
  }
  if (session.isTorn()) await session.complete();
  return true;
};
