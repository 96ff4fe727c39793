import type { Route, Routes } from '@angular/router';
import type { StoredRecord } from '../../../domain/records/references.ts';
import type { Kind, PageMode } from './kind.ts';
import { loadParent } from './load-parent.ts';
import { mayOpen } from './may-open.ts';
import { pathOf } from './paths.ts';

const plain = (path: string) => path.replace(/^\//, '');

const view: Route['loadComponent'] = () =>
  import('../views/view-page.component.ts').then((file) => file.ViewPageComponent);
const pages: Readonly<Record<PageMode, Route['loadComponent']>> = {
  list: () => import('../lists/list-page.component.ts').then((file) => file.ListPageComponent),
  create: () => import('../forms/form-page.component.ts').then((file) => file.FormPageComponent),
  edit: () => import('../forms/form-page.component.ts').then((file) => file.FormPageComponent),
  view,
  status: view,
};

/** One page of a kind, at the address where the kind has it or at a further one. */
export const pageRoute = <T extends StoredRecord>(kind: Kind<T>, mode: PageMode, path = pathOf(kind, mode)): Route => ({
  path: plain(path),
  data: { kind, mode, keep: mode === 'list' },
  canActivate: [mayOpen],
  ...(kind.parent && path.includes(':parentId') && { resolve: { parent: loadParent } }),
  loadComponent: pages[mode],
});

const variantRoutes = <T extends StoredRecord>(kind: Kind<T>): Routes =>
  Object.entries(kind.variants ?? {}).map(([variant, { saves }]) => {
    const route = pageRoute(kind, saves, pathOf(kind, variant));
    return { ...route, data: { ...route.data, variant } };
  });

/** The pages that a kind declares, at its addresses. Lists are kept as they were left. */
export const recordRoutes = <T extends StoredRecord>(kind: Kind<T>): Routes =>
  (['list', 'create', 'edit', 'view', 'status'] as const)
    .filter((mode) => kind[mode] !== undefined)
    .map((mode) => pageRoute(kind, mode))
    .concat(variantRoutes(kind));
