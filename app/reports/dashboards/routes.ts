/*
 * Gathers the record pages of widget definitions and dashboards into one route table, and adds two
 * guarded pages that arrange or preview a single dashboard.
 */
import type { Route, Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';
import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { dashboards } from './dashboards.ts';
import { widgetDefinitions } from './widget-definitions.ts';

/**
 * Both pages share one component, fetched when first opened, which learns from `opening` in the
 * route's data which of the two it is.
 */
const board = (opening: string): Route => ({
  data: { opening },
  loadComponent: () => import('./view/dashboard-view.component.ts').then((file) => file.DashboardViewComponent),
});

export default [
  ...recordRoutes(widgetDefinitions),
  ...recordRoutes(dashboards),
  { path: 'dashboard', pathMatch: 'full', redirectTo: 'dashboard/dashboard/list' },
  { path: 'dashboard/dashboard/:id/arrange', canActivate: [needsRight('DASHBOARD', 'ARRANGE')], ...board('arrange') },
  { path: 'dashboard/dashboard/:id/preview', canActivate: [needsRight('DASHBOARD', 'PREVIEW')], ...board('preview') },
] satisfies Routes;
