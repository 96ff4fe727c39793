/*
 * Collects the routes of report definitions, reports, submissions and the login history.
 */
import type { Routes } from '@angular/router';
import { pageRoute, recordRoutes } from '../../framework/kinds/record-routes.ts';
import { reportDefinitions } from '../definitions/report-definitions.ts';
import { logins } from '../loginhistory/login-history.ts';
import { reportSubmissions } from './report-submissions.ts';
import { reports, SCOPES } from './reports.ts';

/**
 * The redirects match in full; as prefixes they would also catch longer addresses such as
 * `reports/12/submissions/list`.
 */
export default [
  { path: 'reports', pathMatch: 'full', redirectTo: 'reports/list' },
  { path: 'loginhistory', pathMatch: 'full', redirectTo: 'loginhistory/list' },
  ...recordRoutes(reportDefinitions),
  ...recordRoutes(reports),
  ...SCOPES.map(({ step, object_type }) => {
    // The step `projects` gives `reports/projects/list`: the same page, with `object_type` added
    // to its data for the list to read.
    const route = pageRoute(reports, 'list', `reports/${step}/list`);
    return { ...route, data: { ...route.data, object_type } };
  }),
  ...recordRoutes(reportSubmissions),
  ...recordRoutes(logins),
] satisfies Routes;
