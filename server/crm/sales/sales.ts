import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { crmAccount } from '../../../domain/crm/sales/crm-account.ts';
import { crmSalesRep, type CrmSalesRepResourceRef } from '../../../domain/crm/sales/crm-sales-rep.ts';
import {
  crmOpportunity,
  crmQuote,
  type Deal,
  type DealWord,
  lineTotal,
  type OpportunityLine,
} from '../../../domain/crm/sales/deals.ts';
import { sumOf } from '../../../domain/records/amounts.ts';
import type { CoreOf } from '../../../domain/records/record-core.ts';
import { workResource } from '../../../domain/work/workforce/work-resource.ts';
import { collection, type CollectionOptions } from '../../engine/records/collection.ts';
import type { BeforeWrite, Complete, Present } from '../../engine/records/hooks.ts';
import { stampLines } from '../../engine/records/line-stamps.ts';
import type { Work } from '../../engine/work.ts';

const below = (path: string, names: readonly string[]) => names.map((name) => `${path}.${name}`);
const SALES_REP_COLUMNS = below('sales_rep', ['sales_rep_name', 'from_date', 'to_date']);
const CONTACT_COLUMNS = below('contact_details', [
  'fname',
  'lname',
  'email',
  'phone_country_code',
  'phone',
  'phone_extn',
]);
const PROFILE_FIELDS = ['effective_start_date', 'effective_end_date'];

/** How to reach the employees is not in their pick list, so it is read here and not copied by the reference. */
async function addContactData(employees: readonly CrmSalesRepResourceRef[], { records }: Work): Promise<void> {
  if (!employees.length) return;
  const resources = await records.find(workResource, { path: '_id', is: employees.map((one) => one.work_resource_id) });
  const ids = resources.map((one) => one.user_profile.user_profile_id);
  const profiles = await records.find(userProfile, { path: '_id', is: ids });
  const logins = await records.find(userAccount, { path: '_id', is: profiles.map((one) => one.user_id as number) });
  for (const employee of employees) {
    const resource = resources.find(({ _id }) => _id === employee.work_resource_id);
    employee.short_name = resource?.short_name ?? '';
    employee.mobile_number = resource?.mobile_number ?? '';
    const profile = profiles.find(({ _id }) => _id === resource?.user_profile.user_profile_id);
    employee.email = logins.find(({ _id }) => _id === profile?.user_id)?.email ?? '';
  }
}

const salesReps = collection(crmSalesRep, {
  // Every opportunity and quote names one, also those of people without this page.
  access: { pick: 'members' },
  pick: { where: { 'current_profile.status.lookup_name': 'ACTIVE' } },
  sort: 'work_resourse.work_resource_name$1',
  sortAs: {
    'sales_profile.manager': 'current_profile.manager.work_resource_name',
    'sales_profile.status': 'current_profile.status.lookup_name',
    ...Object.fromEntries(PROFILE_FIELDS.map((name) => [`sales_profile.${name}`, `current_profile.${name}` as const])),
  },
  import: {
    key: ['work_resourse.work_resource_name'],
    columns: [
      'work_resourse.work_resource_name',
      'business_entity_name',
      ...(below('sales_profile', ['manager.work_resource_name', 'status', ...PROFILE_FIELDS]) as 'sales_profile'[]),
    ],
  },
  async beforeWrite({ draft, work, before }) {
    const { work_resourse, sales_profile } = { ...before, ...draft };
    stampLines(draft.sales_profile, before?.sales_profile, work);
    draft.current_profile = sales_profile!.at(-1);
    // Stored for sorting; replies get the current values.
    await addContactData([(draft.work_resourse = { ...work_resourse! })], work);
  },
  present: ({ records: reps, work, request }) =>
    addContactData(request?.query['type'] === 'drop' ? [] : reps.flatMap((rep) => rep.work_resourse ?? []), work),
});

const accounts = collection(crmAccount, {
  deep: ['address'],
  attributes: [{ changed: 'attributes', added: 'attributes' }],
  sort: 'account_short_name$1',
  sortAs: { 'address.state': 'address.state.state_name' },
  pick: { fields: ['account_name', 'account_short_name'] },
  import: {
    key: ['account_name'],
    columns: [
      'account_name',
      'account_short_name',
      'business_entity_name',
      'account_type',
      'account_sub_type',
      'status',
      'industry_type',
      'industry_sub_type',
      'annual_revenue',
      'employee_count',
      'description',
      ...below('address', ['address_line1', 'address_line2', 'city', 'ZIP', 'country']),
      ...below('address', ['email', 'phone_country_code', 'phone']),
      ...CONTACT_COLUMNS,
      ...SALES_REP_COLUMNS,
    ] as 'account_name'[],
  },
  beforeWrite({ draft, work, before }) {
    stampLines(draft.sales_rep, before?.sales_rep, work);
    stampLines(draft.relationships, before?.relationships, work);
  },
});

function deals<T extends Deal>(core: CoreOf<T>, word: DealWord, ownColumns: readonly string[]) {
  const own = (...names: string[]) => names.map((name) => `${word}_${name}`);
  return collection(core, {
    pick: { fields: own('name', 'num') },
    import: {
      key: own('num'),
      columns: [
        ...own('num', 'name', 'type'),
        'account_details.account_name',
        'business_entity_name',
        'status',
        'currency',
        ...own('total', 'focus'),
        'estimated_closure',
        'probability_closure',
        ...ownColumns,
        'description',
        ...CONTACT_COLUMNS,
        ...SALES_REP_COLUMNS,
        ...below(`${word}_lines`, ['product_service', 'quantity', 'price', 'line_total', 'line_description']),
      ],
      /** The totals that the form would propose. */
      complete({ draft }: Complete<Deal & Record<string, unknown>>) {
        const lines = (draft[`${word}_lines`] ?? []) as OpportunityLine[];
        for (const line of lines) line.line_total ??= lineTotal(line, draft.currency);
        const totals = lines.flatMap(({ line_total }) => line_total ?? []);
        if (totals.length) draft[`${word}_total`] ??= sumOf(totals);
      },
    },
    beforeWrite: ({ draft, work, before }: BeforeWrite<Deal>) => stampLines(draft.sales_rep, before?.sales_rep, work),
    // Lines that once came from a workbook without a total show what they cost, and take part in sums.
    present({ records }: Present<Deal & Record<string, unknown>>) {
      for (const deal of records) {
        const lines = deal[`${word}_lines`] as OpportunityLine[] | undefined;
        deal[`${word}_lines`] = lines?.map((line) => ({ line_total: lineTotal(line, deal.currency), ...line }));
      }
    },
  } as unknown as CollectionOptions<T>);
}

export default [
  salesReps,
  accounts,
  deals(crmOpportunity, 'opportunity', ['sales_stage', 'expected_close_date']),
  deals(crmQuote, 'quote', ['quote_expiry_date', 'reference_opportunity.opportunity_num']),
];
