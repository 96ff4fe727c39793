import { inject } from '@angular/core';
import { type ActivatedRoute, type CanActivateFn, Router } from '@angular/router';
import type { PageKind } from '../../../domain/constants/pages.ts';
import type { RightsField } from '../../../domain/constants/rights.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { SessionWatch } from '../../core/session/session-watch.ts';
import { session } from '../../core/session/session.ts';
import { rightsOf } from '../actions/offers.ts';
import type { Kind, PageMode, Right } from './kind.ts';
import { PageContexts } from './page-context.ts';

function rightsToOpen(kind: Kind<StoredRecord>, mode: PageMode): Right<StoredRecord>[] {
  if (mode === 'list') return ['VIEW'];
  if (mode === 'create') return [kind.list?.create ?? 'CREATE'];
  const actions = mode === 'status' ? ['ACTIVATE', 'INACTIVATE'] : [mode.toUpperCase()];
  return actions.flatMap((name) => rightsOf(kind, name));
}

/** Route guard: a direct URL needs the same right as the link to it. */
export const mayOpen: CanActivateFn = (snapshot, { url }) => {
  const { kind, mode, variant } = snapshot.data as { kind: Kind<StoredRecord>; mode: PageMode; variant?: string };
  const own = variant === undefined ? undefined : kind.variants?.[variant]?.right;
  const context = inject(PageContexts).of(kind, { snapshot } as ActivatedRoute);
  if ((own === undefined ? rightsToOpen(kind, mode) : [own]).some(context.can)) return true;
  return turnAway(url);
};

/** Route guard of a page that has no kind. Without a right, being allowed the page is enough. */
export const needsRight =
  (page: PageKind, right?: RightsField): CanActivateFn =>
  (_route, { url }) =>
    (right ? inject(RightsService).can(page, right) : inject(RightsService).page(page)) || turnAway(url);

/** A first page may be closed too: then the enterprise's own home, which needs no right, takes its place. */
function turnAway(url: string) {
  if (url === session.landingPage) return inject(Router).parseUrl('/home/home');
  const router = inject(Router);
  // A guest who has followed a link into the app may have an account.
  if (!router.navigated && inject(RightsService).validateAccess()) return inject(SessionWatch).signInFor(url);
  inject(UiUtilsService).displayWarningMessage('RECORDS.NO_ACCESS');
  return router.navigated ? false : router.parseUrl('/');
}
