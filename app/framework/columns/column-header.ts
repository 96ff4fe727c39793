import { InjectionToken } from '@angular/core';
import { appraisalColumns } from './appraisals.ts';
import { commerceColumns } from './commerce.ts';
import { configurationColumns } from './configuration.ts';
import { crmColumns } from './crm.ts';
import { enterpriseColumns } from './enterprises.ts';
import { eventColumns } from './events.ts';
import { facilityColumns } from './facilities.ts';
import { financeColumns } from './finance.ts';
import { healthColumns } from './health.ts';
import { peopleColumns } from './people.ts';
import { projectColumns } from './projects.ts';
import { reportColumns } from './reports.ts';
import { socialColumns } from './social.ts';
import { sportColumns } from './sports.ts';
import { workforceColumns } from './workforce.ts';

const catalogue = {
  ...appraisalColumns,
  ...commerceColumns,
  ...configurationColumns,
  ...crmColumns,
  ...enterpriseColumns,
  ...eventColumns,
  ...facilityColumns,
  ...financeColumns,
  ...healthColumns,
  ...peopleColumns,
  ...projectColumns,
  ...reportColumns,
  ...socialColumns,
  ...sportColumns,
  ...workforceColumns,
};

/** The columns of the lists, one getter a list. It comes with the list pages: nothing that starts the app may import it. */
export type ColumnHeader = Readonly<typeof catalogue>;
export const ColumnHeader = new InjectionToken<ColumnHeader>('ColumnHeader', { factory: () => catalogue });
export type ColumnGetter = keyof ColumnHeader;
