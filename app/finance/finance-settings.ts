import { inject } from '@angular/core';
import { glAccountCode } from '../../domain/finance/gl-account-code.ts';
import { RightsService } from '../core/rights/rights-service.ts';
import { EmptyChoices } from '../framework/references/empty-choices.ts';

const AREA = '/configoptions/financesettings';

/** Where the pages of a finance settings family are; the family's word also drops its kept pages. */
export const financePaths = (module: string) => ({
  module,
  base: `${AREA}/${module}`,
  paths: { edit: `${AREA}/:id/${module}/edit`, view: `${AREA}/:id/${module}/view` },
});

/** Every finance form starts with it, and no edit page shows it. */
export const businessEntity = {
  label: 'COMMON_FIELDS.BUSINESS_ENTITY',
  pick: 0,
  store: 'whole',
  in: ['create', 'view'],
} as const;

/** Each business entity has account codes of its own, and none at first. */
export const noAccountCodes = (): string => inject(EmptyChoices).textFor(glAccountCode.path);

/** The right of the settings menu, not that of the list's own page. */
export const mayCreateFinanceSettings = (): boolean =>
  inject(RightsService).byMenu('CONFIG_OPTIONS', 'FINANCE_SETTINGS', 'CREATE');
