import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import {
  enterpriseRegistration,
  type EnterpriseRegistration,
  type RegistrationContact,
} from '../../../domain/admin/tenants/enterprise-registration.ts';
import { stateOf } from '../../../domain/records/workflow.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { phoneText } from '../../framework/blocks/phone-text.ts';
import { addressFields } from '../../framework/field-groups/address-fields.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { KindField } from '../../framework/forms/form-declaration.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { kind, type PageContext } from '../../framework/kinds/kind.ts';
import { stateCell } from '../../framework/table/record-state.ts';
import { enterprises } from './enterprises.ts';

type Party = 'address' | 'registrant' | 'contact_details';

/** How to reach somebody: the number as one dials it. */
const reach = <Who extends Party>(who: Who) =>
  ({
    [`${who}.email`]: { label: 'COMMON_FIELDS.EMAIL' },
    [`${who}.phone`]: {
      label: 'COMMON_FIELDS.PHONE_NUMBER',
      view: {
        text: ({ record }: FormContext<EnterpriseRegistration>) => {
          const { phone_country_code, phone, phone_extn }: Partial<RegistrationContact> = record?.[who] ?? {};
          return phoneText(phone_country_code, phone, phone_extn);
        },
      },
    },
  }) as Record<`${Who}.${string}`, KindField<EnterpriseRegistration>>;

const person = <Who extends Exclude<Party, 'address'>>(who: Who, section: string) =>
  inSection<EnterpriseRegistration>(section, {
    [`${who}.fname`]: { label: 'COMMON_FIELDS.FIRST_NAME' },
    [`${who}.lname`]: { label: 'COMMON_FIELDS.LAST_NAME' },
    ...reach(who),
  } as Record<`${Who}.${string}`, KindField<EnterpriseRegistration>>);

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
    $next: {
      ...shown<EnterpriseRegistration>('ENTERPRISES.NEXT_STEP', () => 'ENTERPRISES.NEEDS_ADMINISTRATOR'),
      wide: true,
      when: ({ values }) => !!values.awaits_administrator,
    },
    enterprise_type: { label: 'COMMON_FIELDS.TYPE' },
    enterprise_name: { label: 'ENTERPRISES.SCHOOL_NAME' },
    short_name: { label: 'ENTERPRISES.SCHOOL_SHORTNAME' },
    display_name: { label: 'REGISTRATION.DISPLAY_NAME' },
    website_URL: { label: 'COMMON_FIELDS.WEBSITE' },
    apk_types: { label: 'ENTERPRISES.APP_TYPES' },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    enterprise_icon_file_path: { label: 'ENTERPRISES.PICTURE' },
    ...inSection<EnterpriseRegistration>('COMMON_BLOCK_TITLES.ADDRESS_DETAILS', {
      ...addressFields<EnterpriseRegistration>('address'),
      ...reach('address'),
    }),
    ...person('registrant', 'ENTERPRISES.REGISTRANT'),
    'registrant.relationship': { label: 'REGISTRATION.RELATIONSHIP', section: 'ENTERPRISES.REGISTRANT' },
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
      when: ({ is_active, made_enterprise }) => is_active && !made_enterprise,
      go: ({ _id }, { menuQuery }) =>
        inject(Router).createUrlTree([enterprises.base, 'create'], {
          queryParams: { ...menuQuery, enterpriseRegId: _id },
        }),
      view: { label: 'ENTERPRISES.CREATE_ENTERPRISE' },
    },
    FIRST_ADMINISTRATOR: {
      label: 'ENTERPRISES.ADD_ADMINISTRATOR',
      icon: 'user-plus',
      only: 'view',
      primary: true,
      right: ['USERS', 'CREATE'],
      when: ({ awaits_administrator }) => !!awaits_administrator,
      go: ({ _id, made_enterprise }) =>
        inject(Router).createUrlTree(['/users/users', made_enterprise!.enterprise_id, 'create'], {
          queryParams: { role: 'ENTERPRISE_ADMIN', registration: _id },
        }),
    },
    BACK: {},
  },
  list: {
    columns: 'getEnterpriseRegistrationApprovalsColumnHeaders',
    allEnterprises: true,
    cells: {
      status: (record) => {
        const state = stateOf(enterpriseRegistration.workflow!, record);
        return stateCell(inject(TranslateService).instant(`ENTERPRISES.${state}`) as string, state);
      },
    },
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
