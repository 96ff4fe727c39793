import { inject, Injectable, Injector, runInInjectionContext } from '@angular/core';
import { ActivatedRoute, type Params } from '@angular/router';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { stored } from '../../core/local-storage.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import type { Kind, PageContext, Right } from './kind.ts';

/** The query keys that menus send, and the spelling in which lists hand them on. */
export const menuQueryOf = (query: Params): Params => ({
  defaultView: (query['default_view'] ?? query['defaultView'] ?? '') as string,
  selectedMenuId: (query['selectedMenuId'] ?? '') as string,
  selectedSubMenuId: (query['selectedSubMenuId'] ?? '') as string,
});

/** Makes the context that hooks of a kind get, and answers what the signed-in role may do there. */
@Injectable({ providedIn: 'root' })
export class PageContexts {
  readonly #lookups = inject(RecordLookups);
  readonly #rights = inject(RightsService);
  readonly #injector = inject(Injector);

  of<T extends StoredRecord>(kind: Kind<T>, route: ActivatedRoute): PageContext<T> {
    return {
      kind: kind as PageContext<T>['kind'],
      route,
      enterprise: this.#lookups.getSelcetedEnterpriseObj(),
      menuQuery: menuQueryOf(route.snapshot.queryParams),
      me: Number(stored(storageKeysEnum.LOG_IN_USER_ID)),
    };
  }

  allows<T extends StoredRecord>(right: Right<T>, context: PageContext<T>): boolean {
    if (typeof right === 'boolean') return right;
    if (typeof right === 'function') return runInInjectionContext(this.#injector, () => right(context));
    if (typeof right === 'string') return this.#rights.can(context.kind.page, right);
    return this.#rights.can(...right);
  }
}
