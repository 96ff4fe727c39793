import { pageRoute, recordRoutes } from '../../framework/kinds/record-routes.ts';
import { accountsOfSalesRep, crmAccounts } from './crm-accounts.ts';
import { crmSalesReps } from './crm-sales-reps.ts';
import { opportunityKinds, quoteKinds } from './deals.ts';

export default [
  ...recordRoutes(crmAccounts),
  ...recordRoutes(crmSalesReps),
  pageRoute(accountsOfSalesRep, 'list'),
  pageRoute(accountsOfSalesRep, 'create'),
  ...[opportunityKinds, quoteKinds].flatMap(([main, ...mounts]) => [
    ...recordRoutes(main!),
    ...mounts.flatMap((kind) => (['list', 'create', 'view'] as const).map((mode) => pageRoute(kind, mode))),
  ]),
];
