import type { Route, Routes } from '@angular/router';
import type { StoredRecord } from '../../../domain/records/references.ts';
import type { Kind, PageMode } from './kind.ts';
import { mayOpen } from './may-open.ts';

const plain = (path: string) => path.replace(/^\//, '');

/** The address of a page of the kind, with a record's id in its place. */
export const pathOf = <T>(kind: Kind<T>, mode: PageMode, id: number | string = ''): string => {
  const ownPath = mode === 'list' ? '' : mode === 'create' ? '/create' : `/:id/${mode}`;
  return (kind.paths?.[mode] ?? kind.base + ownPath).replace(':id', String(id));
};

const view: Route['loadComponent'] = () => import('../views/view-page.component.ts').then((file) => file.ViewPageComponent);
const pages: Readonly<Record<PageMode, Route['loadComponent']>> = {
  list: () => import('../lists/list-page.component.ts').then((file) => file.ListPageComponent),
  create: () => import('../forms/form-page.component.ts').then((file) => file.FormPageComponent),
  edit: () => import('../forms/form-page.component.ts').then((file) => file.FormPageComponent),
  view,
  status: view,
};

/** One page of a kind, at the address where the kind has it or at a further one. */
export const pageRoute = <T extends StoredRecord>(kind: Kind<T>, mode: PageMode, path = pathOf(kind, mode, ':id')): Route => ({
  path: plain(path),
  data: { kind, mode, keep: mode === 'list' },
  canActivate: [mayOpen],
  loadComponent: pages[mode],
});

/** The form of a new record that starts like the one whose id stands in the address. */
export const copyRoute = <T extends StoredRecord>(kind: Kind<T>, path = `${kind.base}/:id/copy`): Route => {
  const route = pageRoute(kind, 'create', path);
  return { ...route, data: { ...route.data, copies: true } };
};

/** The pages that a kind declares, at its addresses. Lists are kept as they were left. */
export const recordRoutes = <T extends StoredRecord>(kind: Kind<T>): Routes =>
  (['list', 'create', 'edit', 'view', 'status'] as const).filter((mode) => kind[mode] !== undefined).map((mode) => pageRoute(kind, mode));
