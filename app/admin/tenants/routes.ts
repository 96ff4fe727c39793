/*
 * Collects the routes for enterprises, their contracts and bills, and registrations in one list.
 * Besides the usual routes of each kind it adds single pages at paths of their own, such as the
 * view of a registration at its approve address.
 */
import { pageRoute, recordRoutes } from '../../framework/kinds/record-routes.ts';
import { enterpriseBills, enterpriseContracts } from './billing/enterprise-billing.ts';
import { enterpriseRegistrations } from './enterprise-registrations.ts';
import { countries, schools } from './enterprises-by-type.ts';
import { enterprises } from './enterprises.ts';

export default [
  ...recordRoutes(enterprises),
  ...recordRoutes(enterpriseContracts),
  ...recordRoutes(enterpriseBills),
  pageRoute(enterprises, 'create', `${enterprises.base}/create/:id/child`),
  pageRoute(schools, 'list'),
  pageRoute(countries, 'list'),
  ...recordRoutes(enterpriseRegistrations),
  pageRoute(enterpriseRegistrations, 'view', `${enterpriseRegistrations.base}/:id/approve`),
];
