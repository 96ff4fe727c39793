import { inject } from '@angular/core';
import { Router } from '@angular/router';
import {
  enterpriseRegistration,
  type EnterpriseRegistration,
} from '../../../domain/admin/tenants/enterprise-registration.ts';
import { stateOf } from '../../../domain/records/workflow.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { kind, type PageContext } from '../../framework/kinds/kind.ts';
import { enterprises } from './enterprises.ts';

const person = <Who extends 'registrant' | 'contact_details'>(who: Who, section: string) =>
  inSection<EnterpriseRegistration>(section, {
    [`${who}.fname`]: { label: 'COMMON_FIELDS.FIRST_NAME' },
    [`${who}.lname`]: { label: 'COMMON_FIELDS.LAST_NAME' },
    [`${who}.email`]: { label: 'COMMON_FIELDS.EMAIL' },
    [`${who}.phone`]: { label: 'COMMON_FIELDS.PHONE_NUMBER' },
  } as Record<`${Who}.${string}`, { label: string }>);

const isPending = (record: EnterpriseRegistration) => stateOf(enterpriseRegistration.workflow!, record) === 'PENDING';
/** The registrant has named themselves as the contact. */
const isOwnContact = ({ registrant, contact_details }: EnterpriseRegistration) =>
  (['fname', 'lname', 'email'] as const).every((field) => registrant[field] === contact_details[field]);
const isApprovePage = ({ route }: PageContext<EnterpriseRegistration>) => route.snapshot.url.at(-1)?.path === 'approve';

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
    enterprise_icon_file_path: { label: 'ENTERPRISES.PICTURE' },
    ...inSection<EnterpriseRegistration>('COMMON_BLOCK_TITLES.ADDRESS_DETAILS', {
      'address.address_line1': { label: 'COMMON_ADDRESS_BLOCK.ADDRESS_LINE1' },
      'address.city': { label: 'COMMON_ADDRESS_BLOCK.CITY' },
      'address.country': { label: 'COMMON_ADDRESS_BLOCK.COUNTRY' },
      'address.email': { label: 'COMMON_FIELDS.EMAIL' },
      'address.phone': { label: 'COMMON_FIELDS.PHONE_NUMBER' },
    }),
    ...person('registrant', 'ENTERPRISES.REGISTRANT'),
    $primaryContact: {
      label: 'COMMON_FIELDS.PRIMARY_CONTACT',
      section: 'ENTERPRISES.REGISTRANT',
      view: { text: ({ record }) => `COMMON_BUTTONS.BUTTON_${record && isOwnContact(record) ? 'YES' : 'NO'}` },
    },
    ...person('contact_details', 'ENTERPRISES.CONTACT'),
  },
  actions: {
    VIEW: {},
    APPROVAL: {
      right: 'APPROVE',
      when: isPending,
      go: ({ _id }, { menuQuery }) => inject(Router).createUrlTree([BASE, _id, 'approve'], { queryParams: menuQuery }),
    },
    APPROVE: {
      only: 'view',
      action: 'approve',
      toast: 'COMMON_TOAST_MESSAGES.TOAST_REQUEST_APPROVED_SUCCESSFULLY',
      // The approve page goes on to make the enterprise.
      after: (_record, context) => (isApprovePage(context) ? 'reload' : 'back'),
    },
    REJECT: {
      only: 'view',
      action: 'reject',
      toast: 'COMMON_TOAST_MESSAGES.TOAST_REQUEST_REJECTED_SUCCESSFULLY',
      after: 'back',
    },
    CHILD_CREATE: {
      right: ['ENTERPRISES', 'CREATE'],
      when: ({ is_active }) => is_active,
      go: ({ _id }, { menuQuery }) =>
        inject(Router).createUrlTree([enterprises.base, 'create'], {
          queryParams: { ...menuQuery, enterpriseRegId: _id },
        }),
      view: { label: 'ENTERPRISES.CREATE_ENTERPRISE' },
    },
    BACK: {},
  },
  list: {
    columns: 'getEnterpriseRegistrationApprovalsColumnHeaders',
    allEnterprises: true,
    lines: [['enterprise_name', 'short_name'], ['address.email', 'address.phone'], 'createdAt'],
    tabs: [
      {
        label: 'ENTERPRISES.PENDING',
        query: [
          ['is_active', 'false'],
          ['is_rejected', 'false'],
        ],
      },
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
});
