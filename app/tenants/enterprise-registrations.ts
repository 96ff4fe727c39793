import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { enterpriseRegistration, type EnterpriseRegistration } from '../../domain/tenants/enterprise-registration.ts';
import { TextForms } from '../core/texts/text-forms.ts';
import { inSection } from '../framework/kinds/in-section.ts';
import { kind, type KindField, type RowAction } from '../framework/kinds/kind.ts';
import { enterprises } from './enterprises.ts';

const person = <Who extends 'registrant' | 'contact_details'>(who: Who, section: string) =>
  inSection(section, {
    [`${who}.fname`]: { label: 'COMMON_FIELDS.FIRST_NAME' },
    [`${who}.lname`]: { label: 'COMMON_FIELDS.LAST_NAME' },
    [`${who}.email`]: { label: 'COMMON_FIELDS.EMAIL' },
    [`${who}.phone`]: { label: 'COMMON_FIELDS.PHONE_NUMBER' },
  } as Record<`${Who}.${string}`, KindField>);

const approve: RowAction<EnterpriseRegistration> = {
  right: 'APPROVE',
  label: 'COMMON_BUTTONS.BUTTON_APPROVE',
  when: (row) => !row.is_active && !row.is_rejected,
  run: (row) => inject(Router).navigate([`${BASE}/${row._id}/approve`]),
};
const createEnterprise: RowAction<EnterpriseRegistration> = {
  right: ['ENTERPRISES', 'CREATE'],
  label: 'COMMON_BUTTONS.BUTTON_CREATE',
  when: (row) => row.is_active,
  run: (row, { menuQuery }) => inject(Router).navigate([`${enterprises.base}/create`], { queryParams: { ...menuQuery, enterpriseRegId: row._id } }),
};

const BASE = '/enterprises/registrations';

/** Organisations that ask to be enterprises: they wait, and are approved or rejected once. */
export const enterpriseRegistrations = kind(enterpriseRegistration, {
  title: 'COMMON_PAGE_TITLES.ENTERPRISE_REGISTRATION_APPROVALS',
  recordTitle: 'COMMON_PAGE_TITLES.ENTERPRISE',
  base: BASE,
  fields: {
    enterprise_name: { label: 'ENTERPRISES.SCHOOL_NAME' },
    short_name: { label: 'ENTERPRISES.SCHOOL_SHORTNAME' },
    website_URL: { label: 'COMMON_FIELDS.WEBSITE' },
    apk_types: { label: 'ENTERPRISES.APP_TYPES' },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    ...inSection('COMMON_BLOCK_TITLES.ADDRESS_DETAILS', {
      'address.address_line1': { label: 'COMMON_ADDRESS_BLOCK.ADDRESS_LINE1' },
      'address.city': { label: 'COMMON_ADDRESS_BLOCK.CITY' },
      'address.country': { label: 'COMMON_ADDRESS_BLOCK.COUNTRY' },
      'address.email': { label: 'COMMON_FIELDS.EMAIL' },
      'address.phone': { label: 'COMMON_FIELDS.PHONE_NUMBER' },
    }),
    ...person('registrant', 'ENTERPRISES.REGISTRANT'),
    ...person('contact_details', 'ENTERPRISES.CONTACT'),
  },
  list: {
    columns: 'getEnterpriseRegistrationApprovalsColumnHeaders',
    actions: ['VIEW'],
    on: { APPROVAL: approve, CHILD_CREATE: createEnterprise },
    phone: { VIEW: {}, APPROVAL: approve, CHILD_CREATE: createEnterprise },
    allEnterprises: true,
    tabs: [
      { label: 'ENTERPRISES.PENDING', query: [['is_active', 'false'], ['is_rejected', 'false']] },
      { label: 'ENTERPRISES.APPROVED', query: [['is_active', 'true']] },
      { label: 'ENTERPRISES.REJECTED', query: [['is_rejected', 'true']] },
    ],
  },
  view: {
    title: ({ _id, enterprise_name, short_name }) => {
      inject(TextForms).setCurrentPageTitle(short_name, _id);
      return enterprise_name;
    },
  },
  blocks: {
    decision: { in: ['view'], load: () => import('./registration-decision.component.ts').then((file) => file.RegistrationDecisionComponent) },
  },
});
