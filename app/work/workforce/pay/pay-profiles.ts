/*
 * Declares the pages of an employee's pay profiles: fields, list, actions, and what creating and
 * editing add to them. A new profile starts from newProfile, which copies the lasting settings of
 * an earlier one. The amounts in pay_details depend on other fields, so a change of those either
 * clears them or has them calculated again. Both forms refuse to save while there are none, though
 * the amounts themselves aren't sent.
 */
import { inject } from '@angular/core';
import { valueAt } from '../../../../domain/records/paths.ts';
import { payProfile, type PayProfile } from '../../../../domain/work/workforce/pay-profile.ts';
import { refOf, workResource, type WorkResource } from '../../../../domain/work/workforce/work-resource.ts';
import { Collections } from '../../../core/rest/collections.ts';
import { enterpriseLink } from '../../../framework/columns/enterprise-link.ts';
import { currencies } from '../../../framework/field-groups/currency-options.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import { inSection } from '../../../framework/kinds/in-section.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { under } from '../../../framework/kinds/mount.ts';
import { today } from '../today.ts';
import { getPayDetails } from './pay-details.ts';

type Context = FormContext<PayProfile>;

const TEXTS = 'WORK_RESOURCE_PAY_PROFILES';
const DAY = { pattern: 'DD-MMM-YYYY' };

/** There is no way back. */
const INACTIVATION = `${TEXTS}.INACTIVATE`;

const isAutomated = ({ values }: Context) => !!values.automated_payment;
/**
 * An empty list is refused just like a missing one. The result is the key of the message, or
 * undefined when the form may be saved.
 */
const isCalculated = ({ values }: Context) => (values.pay_details?.length ? undefined : 'REFUSALS.NOT_CALCULATED');
/** Another currency may have other decimals. */
const calculateAgain = async (context: Context) =>
  context.values.pay_details?.length ? { pay_details: await getPayDetails(context) } : undefined;

/** A raise changes what somebody is paid, not how: this is taken over from the last profile. */
const KEPT = [
  'currency_code',
  'pay_frequencies',
  'saturday_off',
  'automated_payment',
  'bank_name',
  'bank_account_number',
  'hib_participation',
  'pf_details',
] as const;

/**
 * Builds the starting values in two steps: defaults for a first profile, then the KEPT fields of
 * an earlier one laid over them. The cost isn't among these, so it has to be entered for each new
 * profile.
 */
async function newProfile({ parent }: Context): Promise<Partial<PayProfile>> {
  const employee = parent as WorkResource | undefined;
  const first = {
    effective_start_date: today(),
    business_entity_name: employee?.employment_profiles.business_entity_name,
    pf_details: { pfb_participation: true },
  };
  const client = inject(Collections).of(payProfile);
  // Takes the first row of the reply, so this relies on the order in which the list arrives.
  // Without an employee nothing is asked, and the defaults are used.
  const [newest] = employee ? (await client.list([['resource.work_resource_id', employee._id]], true)).rows : [];
  if (!newest) return first;
  // The row serves for its id alone; the values to keep are read from the full record.
  const last = await client.get(newest._id, [], true);
  const kept = Object.fromEntries(KEPT.map((name) => [name, last[name]]));
  // The order matters: kept values win over the defaults, so an earlier pf_details replaces the
  // participation set above, even where it is undefined. The start date and business entity stay
  // as in the defaults. $account remembers the number taken over, for isKept to compare with.
  return { ...first, ...kept, $account: last.bank_account_number } as Partial<PayProfile>;
}

/** The edit page takes account numbers of other lengths, which may be taken over. */
const isKept = ({ values }: Context) => valueAt(values, '$account') === (values.bank_account_number ?? '');

export const payProfiles = kind(payProfile, {
  title: 'COMMON_PAGE_TITLES.WORK_RESOURCE_PAY_PROFILES',
  recordTitle: `${TEXTS}.ONE`,
  base: '/workresources/:parentId/workresourcepayprofiles',
  parent: under(workResource, {
    key: 'resource.work_resource_id',
    values: (resource) => ({ resource: refOf(resource) }),
  }),
  fields: {
    resource: { label: 'WORK_PROJECTS.WORK_RESOURCE', control: 'shown' },
    business_entity_name: { label: 'COMMON_FIELDS.BUSINESS_ENTITY', pick: 0, clears: ['pay_details'] },
    pay_type: {
      label: `${TEXTS}.WORK_PAY_TYPE`,
      control: 'select',
      clears: ['pay_details'],
      missing: `${TEXTS}.NO_PAY_SETTING`,
    },
    currency_code: {
      label: 'COMMON_FIELDS.CURRENCY',
      control: 'search',
      options: currencies,
      changed: calculateAgain,
    },
    pay_frequencies: { label: `${TEXTS}.FREQUENCY`, pick: 0 },
    effective_start_date: { label: 'COMMON_FIELDS.EFFECTIVE_START_DATE', view: DAY },
    effective_end_date: { label: 'COMMON_FIELDS.EFFECTIVE_END_DATE', in: ['view'], view: DAY },
    saturday_off: { label: `${TEXTS}.WORK_SATURDAY_OFF` },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    ...inSection<PayProfile>(`${TEXTS}.PAYMENT`, {
      automated_payment: { label: `${TEXTS}.WORK_AUTOMATED_PAYMENT` },
      bank_name: { label: 'BANK_DETAILS.BANK_NAME', when: isAutomated },
      bank_account_number: { label: `${TEXTS}.WORK_BANK_ACCOUNT_NUMBER`, in: ['create', 'edit'], when: isAutomated },
    }),
    ...inSection<PayProfile>(`${TEXTS}.SCHEMES`, {
      hib_participation: { label: `${TEXTS}.WORK_HIB_PARTICIPATION` },
      'pf_details.pfb_participation': { label: `${TEXTS}.WORK_PFB_PARTICIPATION` },
      'pf_details.pf_account_number': {
        label: `${TEXTS}.WORK_PF_ACCOUNT_NUMBER`,
        // The account number is asked for only while participation is ticked.
        when: ({ values }) => !!values.pf_details?.pfb_participation,
        // An entry such as ab12 becomes AB12; a missing number stays undefined.
        changed: ({ values }) => ({
          'pf_details.pf_account_number': values.pf_details?.pf_account_number?.toUpperCase(),
        }),
      },
    }),
    ...inSection<PayProfile>('COMMON_BLOCK_TITLES.AMOUNT_DETAILS', {
      // Amounts that were worked out for another cost must not be saved with this one.
      total_cost_to_company: { label: `${TEXTS}.WORK_TOTAL_COST_TO_COMPANY`, clears: ['pay_details'] },
      gross_salary: { label: 'WORK_PAYROLL.WORK_PAY_GROSS_SALARY' },
      performance_incentives: { label: 'WORK_PAYROLL.WORK_PAY_PERFORMANCE_INCENTIVES' },
      pay_details: {
        label: `${TEXTS}.DETAILS`,
        // The import is dynamic, so the component is loaded when the field is needed and not with
        // this declaration.
        control: () => import('./pay-details-field.component.ts').then((file) => file.PayDetailsFieldComponent),
        readsItself: true,
        wide: true,
        // The server calculates them anew.
        send: false,
      },
    }),
  },
  actions: {
    EDIT: {},
    CHECKBOX2: { confirm: INACTIVATION, sheet: { right: 'INACTIVATE' } },
    VIEW: {},
  },
  list: {
    columns: 'getWorkResourcePayProfileColumnHeaders',
    rowPage: 'Work Payprofiles',
    cells: {
      enterprise_short_name: (profile, context) => enterpriseLink(profile, context) ?? profile.enterprise.short_name,
    },
    lines: [
      'pay_type.pay_type_name',
      ['total_cost_to_company', 'currency_code'],
      ['effective_start_date', 'effective_end_date'],
    ],
  },
  create: {
    fields: {
      bank_account_number: {
        // An account number taken over with 11 characters passes as long as it is untouched.
        // Changed to another of 12, it falls under the limits of 13 to 16. A first profile has no
        // $account, so the limits hold from the start.
        min: (context) => (isKept(context) ? undefined : 13),
        max: (context) => (isKept(context) ? undefined : 16),
      },
    },
    start: newProfile,
    rules: [isCalculated],
  },
  edit: {
    fields: {
      'pf_details.pf_account_number': {
        // A stored number longer than 20 must remain savable: with 24 characters stored the limit
        // is 24, with 8 or none it is 20.
        max: ({ record }) => Math.max(20, record?.pf_details.pf_account_number?.length ?? 0),
      },
      pay_type: {
        // A newly chosen pay type brings its amounts at once, without the button. When the choice
        // is emptied there is nothing to ask for.
        changed: async (context) =>
          context.values.pay_type ? { pay_details: await getPayDetails(context) } : undefined,
      },
    },
    rules: [isCalculated],
    // Asks only when this save turns an enabled profile off; one that was already off is saved
    // without the question.
    confirm: ({ record, values }) => (record?.is_enabled && !values.is_enabled ? INACTIVATION : undefined),
  },
  view: {},
});
