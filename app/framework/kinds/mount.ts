import type { AnyCore, CoreOf } from '../../../domain/records/record-core.ts';
import type { EnterpriseRef, StoredRecord } from '../../../domain/records/references.ts';
import type { Kind, KindDeclaration } from './kind.ts';

/** The record that a kind's pages hang below. Its id stands in their addresses as ":parentId". */
export interface Parent<P = StoredRecord> {
  readonly core: AnyCore;
  /** The query key that narrows the list to one parent; also the path at which a record keeps its parent's id. */
  readonly key: string;
  /** What a new record gets from its parent: shown in the form, and sent. */
  values?(parent: P): object;
  /** Names the parent in page titles; its display field by default. */
  name?(parent: P): string;
  /** The enterprise that the pages act in; the parent's owner by default. */
  enterprise?(parent: P): EnterpriseRef;
}

export const under = <P extends StoredRecord>(core: CoreOf<P>, link: Omit<Parent<P>, 'core'>): Parent => ({
  core,
  ...link,
});

type Changes<T> = Partial<Omit<KindDeclaration<T>, 'list'>> & {
  readonly base: string;
  readonly list?: Partial<NonNullable<KindDeclaration<T>['list']>>;
};

/**
 * The same kind at a further address: below a parent, or under the rights of another page. `list` is merged with the
 * kind's; any other key replaces the kind's. Pages lie below the new `base` unless `paths` says otherwise.
 */
export const mount = <T>(kind: Kind<T>, { list, ...changes }: Changes<T>): Kind<T> =>
  Object.freeze({ ...kind, paths: undefined, ...changes, list: kind.list && { ...kind.list, ...list } }) as Kind<T>;
