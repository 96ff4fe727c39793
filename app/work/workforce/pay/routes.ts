/*
 * Collects the routes of the pay pages from their declarations. Profiles get a second edit address
 * without the employee in it, and runs get a view page at their approval path. Approval settings
 * are the one page declared by hand, with its own check of rights.
 */
import type { Routes } from '@angular/router';
import { needsRight } from '../../../framework/kinds/may-open.ts';
import { pageRoute, recordRoutes } from '../../../framework/kinds/record-routes.ts';
import { payProfiles } from './pay-profiles.ts';
import { attendances, payrolls } from './pay-runs.ts';
import { paySettings } from './pay-settings.ts';
import { payslips, payslipsOfResource } from './payslips.ts';

/**
 * Angular takes the first route that matches, so the order counts when one is added.
 */
export default [
  ...recordRoutes(paySettings),
  pageRoute(payProfiles, 'edit', '/workresources/workresourcepayprofiles/:id/edit'),
  ...recordRoutes(payProfiles),
  ...[attendances, payrolls].flatMap((runs) => [
    ...recordRoutes(runs),
    pageRoute(runs, 'view', runs.paths!['approval']),
  ]),
  ...recordRoutes(payslips),
  ...recordRoutes(payslipsOfResource),
  {
    path: 'configoptions/approvalsettings',
    canActivate: [needsRight('APPROVAL_SETTINGS', 'VIEW')],
    loadComponent: () => import('./approval-settings.component.ts').then((file) => file.ApprovalSettingsComponent),
  },
] satisfies Routes;
