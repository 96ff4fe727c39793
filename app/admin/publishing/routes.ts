import type { Route, Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';
import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { dataPublish } from './data-publish.ts';
import { syncSettings } from './sync-settings.ts';

const rollback = (isMaster: boolean): Route => ({
  path: `admin/data/:id/${isMaster ? 'masterrollback' : 'rollback'}`,
  data: { isMaster },
  canActivate: [needsRight('DATA_PUBLISH', isMaster ? 'MASTER_ROLEBACK' : 'ROLEBACK')],
  loadComponent: () => import('./rollback.component.ts').then((file) => file.RollbackComponent),
});

export default [
  ...recordRoutes(syncSettings),
  ...recordRoutes(dataPublish),
  { path: 'admin/data/list', pathMatch: 'full', redirectTo: 'admin/data' },
  rollback(false),
  rollback(true),
] satisfies Routes;
