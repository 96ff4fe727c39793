/*
 * Joins the record routes of statistic definitions with a settings page that needs the VIEW right
 * to STAT_SETTINGS and loads its component on demand.
 */
import type { Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';
import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { statDefinitions } from './stat-definitions.ts';

export default [
  ...recordRoutes(statDefinitions),
  {
    path: 'configoptions/statsettings',
    canActivate: [needsRight('STAT_SETTINGS', 'VIEW')],
    loadComponent: () => import('./stat-settings.component.ts').then((file) => file.StatSettingsComponent),
  },
] satisfies Routes;
