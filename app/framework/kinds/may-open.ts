import { inject } from '@angular/core';
import { type ActivatedRoute, type CanActivateFn, Router } from '@angular/router';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import type { Kind, PageMode } from './kind.ts';
import { PageContexts } from './page-context.ts';

/** Who knows the address of a page may still not open it without the right that leads there. */
export const mayOpen: CanActivateFn = (snapshot) => {
  const { kind, mode } = snapshot.data as { kind: Kind<StoredRecord>; mode: PageMode };
  const contexts = inject(PageContexts);
  const right = mode === 'create' ? (kind.list?.create ?? 'CREATE') : 'VIEW';
  if (contexts.allows(right, contexts.of(kind, { snapshot } as ActivatedRoute))) return true;
  inject(UiUtilsService).displayWarningMessage('RECORDS.NO_ACCESS');
  const router = inject(Router);
  return router.navigated ? false : router.parseUrl('/');
};
