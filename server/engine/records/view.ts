import type { CoreOf } from '../../../domain/records/record-core.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import type { AnyCollection, CollectionOptions } from './collection.ts';
import type { Condition } from './conditions.ts';

type ReadOptions<T extends object> = Pick<
  CollectionOptions<T>,
  'access' | 'aliases' | 'filters' | 'follows' | 'hidden' | 'pick' | 'reads' | 'sort' | 'sortAs'
>;

type WriteOptions<T extends object> = Pick<
  CollectionOptions<T>,
  'actions' | 'afterWrite' | 'attributes' | 'beforeWrite'
>;

export interface ViewOptions<T extends object> extends ReadOptions<T> {
  /** The records of the collection that belong to the view. */
  readonly where?: Condition;
  /** In place of the collection's own narrowing, which holds otherwise. */
  readonly visible?: CollectionOptions<T>['visible'];
  /** Runs after the collection's own. */
  readonly present?: CollectionOptions<T>['present'];
  /** Makes it writable, by the fields and rules of its own core. The collection's hooks don't run. */
  readonly writes?: WriteOptions<T>;
}

/** Kept apart from the collections, so that what walks the stored records meets each of them once. */
export interface View {
  readonly provides: 'view';
  readonly collection: AnyCollection;
}

/**
 * Some of a collection's records, read under another name and by the rights of another page. `core` gives the name, the
 * page, the display field and the tiles; what is stored, searched and kept secret is the collection's.
 */
export function view<T extends StoredRecord>(
  core: CoreOf<T>,
  base: AnyCollection,
  declared: ViewOptions<T> = {},
): View {
  const { where, visible, writes, ...options } = declared;
  const { present }: Pick<AnyCollection, 'present'> = declared;
  const { scope, borrowed, hidden, unsearchable, sort, sortAs, filters, pick, follows = [] } = base;
  const { path, page, display, tiles } = core;
  const written = writes && {
    fields: core.fields,
    rules: core.rules,
    actions: core.actions,
    tabs: core.tabs,
    json: core.json,
  };
  const collection: AnyCollection = {
    provides: 'collection',
    servedAs: path,
    core: { ...base.core, search: base.core.search ?? [base.core.display], page, display, tiles, ...written },
    readOnly: !writes,
    ...writes,
    scope,
    borrowed,
    hidden,
    unsearchable,
    sort,
    sortAs,
    filters,
    pick,
    forRules: base.forRules,
    ...options,
    follows: [base.core, ...follows, ...(options.follows ?? [])],
    async visible(asked) {
      const narrowed = await (visible ?? base.visible)?.(asked);
      return { all: [where, narrowed].filter((condition) => condition !== undefined) };
    },
    async present(reply) {
      await base.present?.(reply);
      await present?.(reply);
    },
  };
  return { provides: 'view', collection };
}
