import { inject } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { LocalStorageUtils, stored } from '../../core/local-storage.ts';

/** Sends visitors without a session to the sign-in, which brings them back to the page that they asked for. */
export const signedIn: CanActivateFn = (_route, { url }) => {
  if (stored(storageKeysEnum.TOKEN)) return true;
  LocalStorageUtils.storeValue(storageKeysEnum.REQUEST_URL, url);
  return inject(Router).parseUrl('/login');
};
