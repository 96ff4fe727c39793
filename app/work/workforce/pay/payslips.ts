/*
 * Declares the payslip pages, both on their own and under an employee, with a PDF to download. The
 * list is fetched from the payroll collection and its rows are treated as payslips, while the PDF
 * is read from the payslip path. There is no form to create one: the button leads to creating a
 * payroll. The name built by nameOf serves the list, the page title and the PDF's file name.
 */
import { inject } from '@angular/core';
import type { ListReply } from '../../../../domain/records/list-reply.ts';
import { periodName } from '../../../../domain/work/workforce/pay/period-name.ts';
import { payslip, type Payslip } from '../../../../domain/work/workforce/pay/payslip.ts';
import { workPayroll } from '../../../../domain/work/workforce/pay/work-payroll.ts';
import { workResource } from '../../../../domain/work/workforce/work-resource.ts';
import { amountText } from '../../../core/amounts.ts';
import { LookupNames } from '../../../core/configuration/lookup-names.ts';
import { AuthService } from '../../../core/rest/auth-service.ts';
import { Collections } from '../../../core/rest/collections.ts';
import { queryText } from '../../../core/rest/query-text.ts';
import { session } from '../../../core/session/session.ts';
import { shown } from '../../../framework/forms/form-field.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { mount, under } from '../../../framework/kinds/mount.ts';
import { dayOfMonth, today } from '../today.ts';

/** The stored name is in English. */
const nameOf = (one: Payslip): string => `${one.resource}, ${periodName(one)}`;

/**
 * Must be called in an injection context, as it injects the service before its first wait. A
 * failed read is passed on to the caller.
 */
async function pdfOf(one: Payslip) {
  const language = session.language;
  // The language of the session is sent along, so the PDF is asked for in the language in use,
  // whereas its file name comes from nameOf.
  const query = queryText([
    ['type', 'pdf'],
    ['language', language],
  ]);
  const data = await inject(AuthService).read<Blob>(`api/v1/${payslip.path}/${one._id}?${query}`, { as: 'blob' });
  return { data, name: `${nameOf(one)}.pdf` };
}

/**
 * Makes a required date filter with a first value. That value is passed as a function, so the day
 * is worked out when it is needed and not when the module loads. The empty dependsOn ties it to no
 * other field.
 */
const periodEnd = (label: string, first: () => string) =>
  ({ label, required: true, derive: first, dependsOn: [], locked: false }) as const;

export const payslips = kind(payslip, {
  title: 'WORK_PAYSLIPS.PAGE',
  recordTitle: 'COMMON_PAGE_TITLES.WORK_PAYSLIP',
  base: '/workresourcetransactions/workpayslips',
  fields: {
    resource: { label: 'WORK_PROJECTS.WORK_RESOURCE' },
    'figures.resource_number': { label: 'WORK_ATTENDANCE.WORK_RESOURCE_NUMBER' },
    business_entity_name: { label: 'COMMON_FIELDS.BUSINESS_ENTITY' },
    start_date: { label: 'COMMON_FIELDS.START_DATE' },
    end_date: { label: 'COMMON_FIELDS.END_DATE' },
    'figures.new_pay_hours': { label: 'WORK_PAYSLIPS.HOURS' },
    'figures.bank_name': { label: 'WORK_PAYROLL.WORK_PAY_BANK_NAME' },
    'figures.bank_account_number': { label: 'WORK_PAYROLL.WORK_PAY_BANK_ACCOUNT_NUMBER' },
    net_pay: shown(
      'WORK_PAYROLL.WORK_PAY_NET_PAY',
      ({ values }) => `${amountText(values.net_pay)} ${values.figures?.currency_code?.lookup_name ?? ''}`,
    ),
    figures: {
      label: 'WORK_RESOURCE_PAY_PROFILES.DETAILS',
      // The figures have a component of their own, loaded when it is needed.
      control: () => import('./payslip-figures.component.ts').then((file) => file.PayslipFiguresComponent),
      readsItself: true,
      wide: true,
    },
  },
  actions: { VIEW: {}, DOWNLOAD: { right: true, download: pdfOf, view: true } },
  list: {
    columns: 'getWorkPayslipColumnHeaders',
    cells: {
      payslip_name: nameOf,
      // An empty translation also falls back to the stored name, because of || instead of ??.
      business_entity: ({ business_entity, business_entity_name: { lookup_id } }) =>
        inject(LookupNames).lookupLanguageTranslations(lookup_id) || business_entity,
    },
    own: {
      name: 'resource',
      // A row counts as one's own when its user profile is that of the session.
      when: ({ user_profile_id }) => user_profile_id === session.me,
    },
    lines: ['payslip_name', ['start_date', 'end_date'], 'net_pay'],
    empty: 'WORK_PAYSLIPS.EMPTY',
    filters: {
      fields: {
        start_date: periodEnd('COMMON_FIELDS.START_DATE', () => dayOfMonth(0, 0)),
        end_date: periodEnd('COMMON_FIELDS.END_DATE', () => today()),
      },
    },
    // Payslips come from closing a payroll.
    header: {
      CREATE: {
        label: 'COMMON_BUTTONS.BUTTON_CREATE',
        icon: 'plus',
        // The button opens the payroll form, so the right to create payrolls is needed besides the
        // one for payslips.
        right: ({ can }) => can('CREATE') && can(['WORK_PAYROLL', 'CREATE']),
        go: () => '/workresourcetransactions/workpayrolls/create',
      },
    },
    // The cast changes nothing in the rows: a list column can show only what the payroll
    // collection's reply holds.
    fetch: ({ query }) =>
      inject(Collections).of(workPayroll).list(query, true) as unknown as Promise<ListReply<Payslip>>,
  },
  view: { title: nameOf },
});

/**
 * Reuses the whole declaration under an employee's address; the key names the field that ties a
 * payslip to that employee.
 */
export const payslipsOfResource = mount(payslips, {
  page: 'WORK_RESOURCE_PAYSLIPS',
  base: '/workresources/:parentId/workpayslips',
  parent: under(workResource, { key: 'employment_details.work_resource.work_resource_id' }),
});
