import { fiscalYear, type FiscalYear } from '../../domain/finance/fiscal-year.ts';
import { attachments } from '../framework/files/attachments.ts';
import { shown } from '../framework/forms/form-field.ts';
import { kind } from '../framework/kinds/kind.ts';
import { businessEntity, financePaths } from './finance-settings.ts';

/** The year that begins on the coming or last 1 April of this calendar year, whatever the day. */
const proposedYear = () => {
  const year = new Date().getFullYear();
  return { start_date: `${year}-04-01T00:00:00.000Z`, end_date: `${year + 1}-03-31T00:00:00.000Z` };
};

/** Written in one way for everybody, whatever their own date format. */
const fixedDay = { control: 'shown', view: { pattern: 'DD-MMM-YYYY' } } as const;

export const fiscalYears = kind(fiscalYear, {
  title: 'COMMON_PAGE_TITLES.FINANCE_FISCAL_YEAR_SETTINGS',
  ...financePaths('fiscalyearsettings'),
  fields: {
    business_entity_name: businessEntity,
    financial_year_name: { label: 'FINANCE_SETTINGS.FINANCE_FISCAL_YEAR' },
    start_date: { label: 'COMMON_FIELDS.START_DATE' },
    end_date: { label: 'COMMON_FIELDS.END_DATE' },
    status: { label: 'COMMON_FIELDS.STATUS', pick: 0, store: 'whole' },
    current_financial_year: { label: 'FINANCE_SETTINGS.FINANCE_CURRENT_FISCAL_YEAR' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED', in: ['edit', 'view'] },
    $closing: {
      ...shown<FiscalYear>('COMMON_FIELDS.NOTES', () => 'FINANCE_SETTINGS.CLOSE_YEAR'),
      when: ({ values }) => values.status?.lookup_name !== 'CLOSED',
      in: ['edit'],
      wide: true,
    },
    $attachments: attachments({ objectType: 'FINANCE_FISCAL_YEAR_SETTINGS' }),
  },
  actions: { EDIT: {}, VIEW: {} },
  list: {
    columns: 'getFiscalYearSettingsColumnHeaders',
    lines: [
      'financial_year_name',
      ['start_date', 'end_date'],
      ['business_entity_name', 'status', 'current_financial_year'],
    ],
  },
  create: {
    order: ['financial_year_name', 'status'],
    start: proposedYear,
  },
  edit: { fields: { start_date: fixedDay, end_date: fixedDay } },
  view: {},
});
