import { organisation } from './column-sets.ts';
import { actions, businessEntity, enterprise, figure, lookup, pair, status, text } from './column.ts';

export const crmColumns = {
  getCrmAccountsColumnHeaders: organisation('account_short_name', 'COMMON_PAGE_TITLES.CRM_ACCOUNT', 'account_type'),
  getOpportunityColumnHeaders: pair(
    enterprise,
    businessEntity,
    text('account_details.account_short_name', 'COMMON_PAGE_TITLES.CRM_ACCOUNT'),
    lookup('opportunity_type', 'CRM_OPPORTUNITIES.CRM_OPPORTUNITY_TYPE'),
    figure('opportunity_num', 'CRM_OPPORTUNITIES.CRM_OPPORTUNITY_NUM'),
    text('opportunity_name', 'CRM_OPPORTUNITIES.CRM_OPPORTUNITY_NAME'),
    status,
    actions('skilltemplates'),
  ),
  getQuoteColumnHeaders: pair(
    enterprise,
    businessEntity,
    text('account_details.account_name', 'COMMON_PAGE_TITLES.CRM_ACCOUNT'),
    lookup('quote_type', 'CRM_QUOTES.CRM_QUOTE_TYPE'),
    figure('quote_num', 'CRM_QUOTES.CRM_QUOTE_NUM'),
    text('quote_name', 'CRM_QUOTES.CRM_QUOTE_NAME'),
    status,
    actions('skilltemplates'),
  ),
  getCrmSalesRepsColumnHeaders: pair(
    enterprise,
    businessEntity,
    text('work_resourse.work_resource_name', 'CRM_ACCOUNTS.CRM_SALES_REP'),
    text('sales_profile.manager', 'CRM_ACCOUNTS.CRM_SALES_REP_MANAGER'),
    figure('work_resourse.mobile_number', 'COMMON_FIELDS.PHONE_NUMBER'),
    text('work_resourse.email', 'COMMON_FIELDS.EMAIL'),
    text('sales_profile.status', 'COMMON_FIELDS.STATUS'),
    figure('sales_profile.effective_start_date', 'COMMON_FIELDS.EFFECTIVE_START_DATE'),
    figure('sales_profile.effective_end_date', 'COMMON_FIELDS.EFFECTIVE_END_DATE'),
    actions('enterprises'),
  ),
};
