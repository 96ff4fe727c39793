/*
 * Maps the call addresses to the list and view pages built from the callRecords description, and
 * to the page where a call ends. Both list routes, with and without a filter, opt out of being
 * kept; the view route doesn't.
 */
import type { Route, Routes } from '@angular/router';
import { pageRoute } from '../../framework/kinds/record-routes.ts';
import { callRecords } from './records/call-records.ts';

/** Calls come and go without this device's doing, so their lists are not cached. */
const fresh = (route: Route): Route => ({ ...route, data: { ...route.data, keep: false } });

export default [
  { path: 'callrecords', pathMatch: 'full', redirectTo: 'callrecords/list' },
  fresh(pageRoute(callRecords, 'list')),
  fresh(pageRoute(callRecords, 'list', 'callrecords/list/:filter')),
  pageRoute(callRecords, 'view'),
  {
    path: 'callredirect/callredirect',
    loadComponent: () => import('./voipcallredirect.component.ts').then((file) => file.VoipcallredirectComponent),
  },
] satisfies Routes;
