import type { Routes } from '@angular/router';
import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { journalEntries } from './journal-entries.ts';

export default [
  { path: 'finance', pathMatch: 'full', redirectTo: 'finance/financejournalentries/list' },
  { path: 'finance/financejournalentries', pathMatch: 'full', redirectTo: 'finance/financejournalentries/list' },
  ...recordRoutes(journalEntries),
] satisfies Routes;
