import { inject } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { stored } from '../../core/local-storage.ts';
import { STANDARD_HOME } from '../../core/session/session-service.ts';

/** Signed in with an account of one's own, not as a guest. */
export const isMember = () =>
  stored(storageKeysEnum.TOKEN) !== undefined && stored(storageKeysEnum.LOGIN_USER_ROLE) !== 'GUEST_USER';

/** The landing page is for visitors: members start on their own first page. */
export const firstPageOfMembers: CanActivateFn = () =>
  !isMember() || inject(Router).parseUrl(stored(storageKeysEnum.LANDING_PAGE_URL) ?? STANDARD_HOME);
