import { inject } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { STANDARD_HOME } from '../../core/session/session-service.ts';
import { session } from '../../core/session/session.ts';

/** Signed in with an account of one's own, not as a guest. */
export const isMember = () => session.token !== undefined && !session.isGuest;

/** The landing page is for visitors: members start on their own first page. */
export const firstPageOfMembers: CanActivateFn = () =>
  !isMember() || inject(Router).parseUrl(session.landingPage ?? STANDARD_HOME);
