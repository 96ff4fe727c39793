import type { Kind, PageName } from './kind.ts';

/** The address of a page of the kind, with ":id" and ":parentId" left in place where no value is given. */
export function pathOf<T>(
  kind: Kind<T>,
  mode: PageName,
  id: number | string = ':id',
  parentId: number | string = ':parentId',
): string {
  const ownPath = mode === 'list' ? '' : mode === 'create' ? '/create' : `/:id/${mode}`;
  return (kind.paths?.[mode] ?? kind.base + ownPath).replace(':id', String(id)).replace(':parentId', String(parentId));
}
