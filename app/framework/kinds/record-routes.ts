import type { Route, Routes } from '@angular/router';
import type { StoredRecord } from '../../../domain/records/references.ts';
import type { Kind, Mode } from './kind.ts';

const plain = (path: string) => path.replace(/^\//, '');

/** The address of a page of the kind, with a record's id in its place. */
export const pathOf = <T>(kind: Kind<T>, mode: Mode | 'list', id: number | string = ''): string => {
  const paths = { create: `${kind.base}/create`, edit: `${kind.base}/:id/edit`, view: `${kind.base}/:id/view`, ...kind.paths };
  return mode === 'list' ? kind.base : paths[mode].replace(':id', String(id));
};

const pages: Readonly<Record<Mode | 'list', Route['loadComponent']>> = {
  list: () => import('../lists/list-page.component.ts').then((file) => file.ListPageComponent),
  create: () => import('../forms/form-page.component.ts').then((file) => file.FormPageComponent),
  edit: () => import('../forms/form-page.component.ts').then((file) => file.FormPageComponent),
  view: () => import('../views/view-page.component.ts').then((file) => file.ViewPageComponent),
};

/** The pages that a kind declares, at its addresses. Lists are kept as they were left. */
export function recordRoutes<T extends StoredRecord>(kind: Kind<T>): Routes {
  const modes = (['list', 'create', 'edit', 'view'] as const).filter((mode) => kind[mode] !== undefined);
  return modes.map((mode) => ({
    path: plain(pathOf(kind, mode, ':id')),
    data: { kind, mode, keep: mode === 'list' },
    loadComponent: pages[mode],
  }));
}
