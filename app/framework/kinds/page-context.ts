import { inject, Injectable, Injector, runInInjectionContext } from '@angular/core';
import { ActivatedRoute, type Params } from '@angular/router';
import { valueAt } from '../../../domain/records/paths.ts';
import type { EnterpriseRef, StoredRecord } from '../../../domain/records/references.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { session } from '../../core/session/session.ts';
import type { AnyKind, Kind, PageContext, Right } from './kind.ts';
import { pathOf } from './paths.ts';

/** The query keys that menus send, in the spelling in which lists hand them on; only those that are there. */
export function menuQueryOf(query: Params): Params {
  const { default_view, defaultView, selectedMenuId, selectedSubMenuId } = query;
  const keys = { defaultView: default_view ?? defaultView, selectedMenuId, selectedSubMenuId };
  return Object.fromEntries(Object.entries(keys).filter(([, value]) => value));
}

/** Makes the context that hooks of a kind get, and answers what the signed-in role may do there. */
@Injectable({ providedIn: 'root' })
export class PageContexts {
  readonly #lookups = inject(RecordLookups);
  readonly #rights = inject(RightsService);
  readonly #injector = inject(Injector);

  of<T extends StoredRecord = StoredRecord>(any: AnyKind, route: ActivatedRoute, given?: StoredRecord): PageContext<T> {
    const kind = any as Kind<T>;
    const [link, injector] = [kind.parent, this.#injector];
    const parent = (given ?? route.snapshot.data['parent']) as
      | (StoredRecord & { enterprise?: EnterpriseRef })
      | undefined;
    const enterprise =
      (parent && (link?.enterprise?.(parent) ?? parent.enterprise)) ?? this.#lookups.getSelcetedEnterpriseObj();
    const parentIdOf = (record: unknown) => parent?._id ?? (link && (valueAt(record, link.key) as number | undefined));
    const context: PageContext<T> = {
      kind: kind as PageContext<T>['kind'],
      route,
      enterprise,
      menuQuery: menuQueryOf(route.snapshot.queryParams),
      me: session.me,
      role: session.role,
      enterpriseId: session.enterpriseId,
      get now() {
        return new Date();
      },
      get utcOffset() {
        return injector.get(DatesService).ownOffset();
      },
      can: (right) => this.allows(right, context),
      parent,
      parentName: link && parent ? (link.name?.(parent) ?? String(valueAt(parent, link.core.display) ?? '')) : '',
      // The enterprise is part of every list's request already.
      parentQuery: link && parent && link.key !== 'enterprise.enterprise_id' ? [[link.key, parent._id]] : [],
      parentValues: (parent && link?.values?.(parent)) ?? {},
      pathTo: (mode, record) => {
        const path = pathOf(kind, mode, record?._id, parentIdOf(record));
        return path.includes(':parentId') ? '/' : path.replace(':enterpriseId', String(enterprise.enterprise_id));
      },
    };
    return context;
  }

  allows<T extends StoredRecord>(right: Right<T>, context: PageContext<T>): boolean {
    if (typeof right === 'boolean') return right;
    if (typeof right === 'function') return runInInjectionContext(this.#injector, () => right(context));
    if (typeof right === 'string') return this.#rights.can(context.kind.rightsPage ?? context.kind.page, right);
    return this.#rights.can(...right);
  }
}
