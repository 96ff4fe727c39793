import { billsAndPayments, organisation, postalAddress } from './column-sets.ts';
import { actions, enabled, enterprise, figure, fixed, fixedSingle, lookup, pair, status, text } from './column.ts';

const whereabouts = [
  text('website_URL', 'COMMON_FIELDS.WEBSITE'),
  text('address.country', 'COMMON_ADDRESS_BLOCK.COUNTRY'),
  text('address.state', 'COMMON_ADDRESS_BLOCK.STATE'),
  text('address.city', 'COMMON_ADDRESS_BLOCK.CITY'),
  status,
  actions('enterprises'),
];

export const enterpriseColumns = {
  getenterprisesColumnHeaders: pair(
    text('short_name', 'ENTERPRISES.ENTERPRISE_SHORTNAME'),
    fixed(text('parent_enterprise_short_name', 'COMMON_FIELDS.PARENT_ENTERPRISE')),
    lookup('enterprise_type', 'COMMON_FIELDS.TYPE'),
    ...whereabouts,
  ),
  getSchoolsColumnHeaders: pair(text('shortNameLink', 'ENTERPRISES.SCHOOL_SHORTNAME'), ...whereabouts),
  getCountriesColumnHeaders: pair(text('short_name', 'ENTERPRISES.COUNTRY_SHORTNAME'), ...whereabouts),
  getBranchesColumnHeaders: organisation('branch_short_name', 'BRANCHES.BRANCH_SHORT_NAME', 'branch_type'),
  getEnterpriseAddressColumnHeaders: postalAddress('phone_number', 'Enabled'),
  getContractColumnHeaders: pair(
    enterprise,
    text('contract_name', 'CONTRACTS.CONTRACT_NAME'),
    figure('contract_number', 'CONTRACTS.CONTRACT_NUMBER'),
    lookup('contract_type', 'COMMON_FIELDS.TYPE'),
    figure('start_date', 'COMMON_FIELDS.START_DATE'),
    figure('end_date', 'COMMON_FIELDS.END_DATE'),
    lookup('licensing_mode', 'CONTRACTS.LICENSING_MODE'),
    lookup('payment_terms', 'CONTRACTS.PAYMENT_TERMS'),
    enabled,
    actions(),
  ),
  getBillsAndPayments: billsAndPayments,
  getPaygateHeaders: fixedSingle(
    text('ENTERPRISE', 'COMMON_PAGE_TITLES.ENTERPRISE'),
    text('paymentmode', 'PAYMENT_SETTINGS.PAYMENT_NAME'),
    text('STATUS', 'COMMON_FIELDS.STATUS'),
    text('created', 'COMMON_RECORD_HISTORY.CREATED_BY'),
  ),
  getPaymentSettings: pair(
    text('enterprise.enterprise_name', 'COMMON_PAGE_TITLES.ENTERPRISE'),
    text('description', 'COMMON_FIELDS.DESCRIPTION'),
    enabled,
    actions('paygatesettings'),
  ),
  getEnterpriseRegistrationApprovalsColumnHeaders: pair(
    text('enterprise_name', 'ENTERPRISES.SCHOOL_NAME'),
    text('short_name', 'ENTERPRISES.SCHOOL_SHORTNAME'),
    text('address.email', 'COMMON_FIELDS.EMAIL'),
    text('address.phone', 'COMMON_FIELDS.PHONE_NUMBER'),
    text('website_URL', 'COMMON_FIELDS.WEBSITE'),
    actions('enterprises'),
  ),
};
