import type { Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';
import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { glAccountTransactions } from './gl-account-transactions.ts';
import { journalEntries } from './journal-entries.ts';

export default [
  { path: 'finance', pathMatch: 'full', redirectTo: 'finance/financejournalentries/list' },
  { path: 'finance/financejournalentries', pathMatch: 'full', redirectTo: 'finance/financejournalentries/list' },
  ...recordRoutes(journalEntries),
  ...recordRoutes(glAccountTransactions),
  {
    path: 'finance/financereports/list',
    canActivate: [needsRight('FINANCE_REPORTS', 'VIEW')],
    loadComponent: () => import('../reports/finance-reports.component.ts').then((file) => file.FinanceReportsComponent),
  },
] satisfies Routes;
