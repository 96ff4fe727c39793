/*
 * Joins the routes of the finance record kinds into one flat array as the default export; a kind's
 * pages become reachable here once it is spread in.
 */
import { recordRoutes } from '../framework/kinds/record-routes.ts';
import { fiscalYears } from './fiscal-years.ts';
import { glAccountClasses } from './gl-account-classes.ts';
import { glAccountCodes } from './gl-account-codes.ts';
import { glAccountGroups } from './gl-account-groups.ts';
import { glAccountSetups } from './gl-account-setups.ts';

export default [
  ...recordRoutes(fiscalYears),
  ...recordRoutes(glAccountClasses),
  ...recordRoutes(glAccountGroups),
  ...recordRoutes(glAccountCodes),
  ...recordRoutes(glAccountSetups),
];
