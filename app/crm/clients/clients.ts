import { inject } from '@angular/core';
import type { ContactLine } from '../../../domain/admin/tenants/enterprise.ts';
import { workClient, type WorkClient } from '../../../domain/crm/clients/work-client.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { storedAttributes } from '../../framework/blocks/attributes-part.ts';
import { addressPart, contactPart } from '../../framework/blocks/record-parts.ts';
import { addressFields } from '../../framework/field-groups/address-fields.ts';
import { enterpriseLookups } from '../../framework/field-groups/field-group.ts';
import { phoneFields } from '../../framework/field-groups/phone-fields.ts';
import { attachments } from '../../framework/files/attachments.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { kind } from '../../framework/kinds/kind.ts';

type Context = FormContext<WorkClient>;

/** A new client starts at the enterprise's own address, if the first one is its primary, and with its preferences. */
async function likeTheEnterprise({ enterprise: { enterprise_id } }: Context) {
  const { address = [], preferences } = await inject(RecordLookups).getEnterprisesViewData(enterprise_id);
  const { primary, ...first } = address[0] ?? { primary: false };
  return { preferences, address: { ...(primary && first), enterprise_id } };
}

const contactOf = ({ values }: Context) => (values['$contact'] ?? {}) as ContactLine;

export const clients = kind(workClient, {
  title: 'COMMON_PAGE_TITLES.WORK_CLIENT',
  base: '/workclients/clients',
  module: 'workclients',
  fields: {
    client_name: { label: 'WORK_CLIENTS.CLIENT_NAME' },
    client_short_name: { label: 'ENTERPRISES.SHORT_NAME' },
    client_type: { label: 'COMMON_FIELDS.TYPE', pick: 0 },
    client_sub_type: { label: 'COMMON_FIELDS.SUB_TYPE' },
    enterprise_contact: { label: 'WORK_CLIENTS.ENTERPRISE_CONTACT' },
    status: { label: 'COMMON_FIELDS.STATUS', pick: 0, in: ['create', 'view'] },
    reason_activate: {
      label: 'COMMON_FIELDS.REASON_ACTIVATE',
      in: ['view'],
      when: ({ values }) => !!values.reason_activate,
    },
    reason_inactivate: {
      label: 'COMMON_FIELDS.REASON_INACTIVATE',
      in: ['view'],
      when: ({ values }) => !!values.reason_inactivate,
    },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    ...inSection<WorkClient>('COMMON_BLOCK_TITLES.ADDRESS_DETAILS', {
      'address.address_label': { label: 'ENTERPRISES.LABEL' },
      ...addressFields<WorkClient>('address'),
      'address.email': { label: 'COMMON_FIELDS.EMAIL' },
      ...phoneFields<WorkClient>('address'),
    }),
    addresses: {
      in: ['create', 'view'],
      when: ({ mode, values }) => mode === 'create' || !!values.addresses?.length,
      ...addressPart({ title: 'WORK_CLIENTS.FURTHER_ADDRESSES', optional: true }),
    },
    // The first contact is asked for in the form itself; later they are kept in a table.
    ...inSection<WorkClient>('COMMON_BLOCK_TITLES.CONTACT_DETAILS', {
      '$contact.contact_type': {
        label: 'COMMON_ADDRESS_BLOCK.CONTACT_TYPE',
        in: ['create'],
        control: 'select',
        options: enterpriseLookups('CONTACT_TYPES'),
        pick: 0,
      },
      '$contact.fname': { label: 'COMMON_FIELDS.FIRST_NAME', in: ['create'], required: true, max: 80 },
      '$contact.lname': { label: 'COMMON_FIELDS.LAST_NAME', in: ['create'], required: true, max: 80 },
      ...phoneFields<WorkClient>('$contact', {
        fields: {
          '$contact.phone_country_code': { in: ['create'], required: (context) => !!contactOf(context).phone },
          '$contact.phone': { in: ['create'] },
        },
      }),
      '$contact.email': { label: 'COMMON_FIELDS.EMAIL', in: ['create'], control: 'email', required: true, max: 200 },
    }),
    contacts: { ...contactPart('workclients'), in: ['edit', 'view'] },
    attributes: { ...storedAttributes('CLIENT'), in: ['create', 'view'] },
    preferences: {
      title: 'WORK_CLIENTS.PREFERENCES',
      in: ['create', 'edit'],
      part: () => import('../../framework/blocks/preferences.component.ts').then((file) => file.PreferencesComponent),
    },
    $attachments: attachments({ objectType: 'CLIENT' }),
  },
  actions: { ACTIVATE: {}, EDIT: {}, INACTIVATE: {}, VIEW: {} },
  list: {
    columns: 'getClientsColumnHeaders',
    lines: ['client_name', ['client_type', 'address.city']],
  },
  create: {
    start: likeTheEnterprise,
    body: (context) => ({ contacts: [{ ...contactOf(context), primary: true, is_enabled: true }] }),
  },
  edit: { title: ({ client_name }) => client_name },
  view: {},
  status: { statuses: 'WORK_CLIENT_STATUSES', reasons: 'REASONS_ENTERPRISE' },
});
