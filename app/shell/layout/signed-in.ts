import { inject, Injector } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { enterpriseIn } from '../../../domain/notifications/enterprise-links.ts';
import { UnsavedInput } from '../../core/navigation/unsaved-input.ts';
import { SessionService } from '../../core/session/session-service.ts';
import { SessionWatch } from '../../core/session/session-watch.ts';
import { session } from '../../core/session/session.ts';

/**
 * Sends visitors without a session to the sign-in, which brings them back to the page that they asked for. An address
 * that names another enterprise opens there.
 */
export const signedIn: CanActivateFn = async (_route, { url }) => {
  const [router, injector] = [inject(Router), inject(Injector)];
  const { enterpriseId, page } = enterpriseIn(url);
  const isElsewhere = !!enterpriseId && enterpriseId !== session.selectedEnterpriseId;
  // A guest who has followed the link may have an account.
  if (!session.token || (isElsewhere && session.isGuest)) {
    const place = enterpriseId ?? session.enterpriseId;
    if (place && place !== session.uiSettings?.enterprise?.enterprise_id) {
      const { EnterpriseEntry } = await import('../public/enterprise-entry.ts');
      await injector.get(EnterpriseEntry).lookLike(place);
    }
    return injector.get(SessionWatch).signInFor(url);
  }
  if (inject(SessionService).isTorn()) {
    const { completeSignIn } = await import('./complete-sign-in.ts');
    await completeSignIn(injector);
    location.assign(url);
    return new Promise(() => undefined);
  }
  if (!enterpriseId) return true;
  if (isElsewhere) {
    // The pages' own guard would ask only after the session has changed.
    if (!(await injector.get(UnsavedInput).mayLeave())) return false;
    const { followInto } = await import('../header/enter-enterprise.ts');
    // The page of an enterprise that can't be entered would be another one here.
    const isInside = router.navigated;
    if (!(await followInto(injector, enterpriseId, !isInside))) return isInside ? false : router.parseUrl('/');
    location.assign(page);
    return new Promise(() => undefined);
  }
  return router.parseUrl(page);
};
