import type { RecordCore } from '../../../domain/records/record-core.ts';
import type { Collection, CollectionOptions } from './collection.ts';
import type { Condition } from './conditions.ts';

type ReadOptions<T extends object> = Pick<
  CollectionOptions<T>,
  'access' | 'aliases' | 'filters' | 'follows' | 'pick' | 'reads' | 'sort' | 'sortAs'
>;

export interface ViewOptions<T extends object> extends ReadOptions<T> {
  /** The records of the collection that belong to the view. */
  readonly where?: Condition;
  /** In place of the collection's own narrowing, which holds otherwise. */
  readonly visible?: CollectionOptions<T>['visible'];
  /** Runs after the collection's own. */
  readonly present?: CollectionOptions<T>['present'];
}

/** Kept apart from the collections, so that what walks the stored records meets each of them once. */
export interface View {
  readonly provides: 'view';
  readonly collection: Collection;
}

/**
 * Some of a collection's records, read under another name and by the rights of another page. `core` gives the name, the
 * page, the display field and the tiles; what is stored, searched and kept secret is the collection's.
 */
export function view<T extends object, Base extends object>(
  core: RecordCore<T>,
  of: Collection<Base>,
  { where, visible, present, ...options }: ViewOptions<T> = {},
): View {
  const base = of as unknown as Collection<T>;
  const { scope, hidden, unsearchable, sort, sortAs, filters, pick, follows = [] } = base;
  const { path, page, display, tiles } = core;
  const collection: Collection<T> = {
    provides: 'collection',
    servedAs: path,
    core: { ...base.core, search: base.core.search ?? [base.core.display], page, display, tiles },
    scope,
    hidden,
    unsearchable,
    sort,
    sortAs,
    filters,
    pick,
    ...options,
    follows: [base.core, ...follows, ...(options.follows ?? [])],
    async visible(...asked) {
      const narrowed = await (visible ?? base.visible)?.(...asked);
      return { all: [where, narrowed].filter((condition) => condition !== undefined) };
    },
    async present(...shown) {
      await base.present?.(...shown);
      await present?.(...shown);
    },
  };
  return { provides: 'view', collection: collection as unknown as Collection };
}
