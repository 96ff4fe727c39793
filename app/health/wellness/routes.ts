/*
 * Turns the wellness declarations into routes. The three record kinds can each give several
 * routes, so their results are spread into the list, while the two settings pages add one entry
 * each.
 */
import type { Routes } from '@angular/router';
import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { settingsRoute } from '../../framework/settings/settings.ts';
import { dashboardSettings } from './dashboard-settings.ts';
import { lumoraSettings } from './lumora-settings.ts';
import { wellnessElementSettings } from './wellness-element-settings.ts';
import { wellnessElements } from './wellness-elements.ts';
import { wellnessTransactions } from './wellness-transactions.ts';

export default [
  ...recordRoutes(wellnessElements),
  ...recordRoutes(wellnessElementSettings),
  ...recordRoutes(wellnessTransactions),
  settingsRoute(dashboardSettings),
  settingsRoute(lumoraSettings),
] satisfies Routes;
