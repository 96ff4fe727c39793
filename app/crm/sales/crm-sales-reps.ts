import { inject } from '@angular/core';
import {
  crmSalesRep,
  type CrmSalesRep,
  type CrmSalesRepEntry,
  type CrmSalesRepProfile,
  MOST_PROFILES,
  takesFurtherProfile,
} from '../../../domain/crm/sales/crm-sales-rep.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { under } from '../../framework/kinds/mount.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { importing } from '../../framework/lists/header-actions.ts';
import { stateCell } from '../../framework/table/record-state.ts';
import { FieldTexts } from '../../framework/views/field-texts.ts';
import { endsNoEarlierDay, now, stampFields } from './sales-lines.ts';

const MANAGER = 'CRM_ACCOUNTS.CRM_SALES_REP_MANAGER';
const STORED = ['edit', 'view'] as const;
/** The create form asks for the first profile in its own fields. */
const FIRST_PROFILE = { in: ['create'], send: false } as const;

const currentCell = (field: keyof CrmSalesRepProfile, format: 'lookup' | 'date') => (rep: CrmSalesRep) =>
  inject(FieldTexts).ofValue(rep.current_profile?.[field], format).text;

export const crmSalesReps = kind(crmSalesRep, {
  title: 'CRM_ACCOUNTS.CRM_SALES_REPS',
  recordTitle: 'CRM_ACCOUNTS.CRM_SALES_REP',
  base: '/crmsalesreps/crmsalesreps',
  fields: {
    business_entity_name: { label: 'COMMON_FIELDS.BUSINESS_ENTITY', pick: 0 },
    work_resourse: { label: 'CRM_ACCOUNTS.CRM_SALES_REP' },
    'work_resourse.mobile_number': { ...shown('COMMON_FIELDS.PHONE_NUMBER'), in: STORED },
    'work_resourse.email': { ...shown('COMMON_FIELDS.EMAIL'), in: STORED },
    'current_profile.manager': { ...FIRST_PROFILE, label: MANAGER, required: true },
    'current_profile.status': { ...FIRST_PROFILE, label: 'COMMON_FIELDS.STATUS', required: true, pick: 0 },
    'current_profile.effective_start_date': {
      ...FIRST_PROFILE,
      label: 'COMMON_FIELDS.EFFECTIVE_START_DATE',
      required: true,
    },
    'current_profile.effective_end_date': { ...FIRST_PROFILE, label: 'COMMON_FIELDS.EFFECTIVE_END_DATE' },
    sales_profile: {
      in: STORED,
      ...lineTable<CrmSalesRepProfile, CrmSalesRep>({
        label: 'CRM_ACCOUNTS.SALES_PROFILES',
        name: 'CRM_ACCOUNTS.SALES_PROFILE',
        fields: {
          manager: { label: MANAGER, fixed: ['edit'] },
          effective_start_date: { label: 'COMMON_FIELDS.START_DATE' },
          effective_end_date: { label: 'COMMON_FIELDS.END_DATE' },
          status: { label: 'COMMON_FIELDS.STATUS' },
          ...stampFields<CrmSalesRepProfile>(),
        },
        columns: ['manager', 'effective_start_date', 'effective_end_date', 'status'],
        order: ['manager', 'status'],
        ids: { VIEW: { dialog: 'salesProfileDetailsModal' } },
        start: () => ({ effective_start_date: now() }),
        most: ({ values }) => (takesFurtherProfile(values.sales_profile) ? MOST_PROFILES : 0),
        rules: [endsNoEarlierDay('effective_start_date', 'effective_end_date')],
      }),
    },
  },
  actions: { EDIT: {}, VIEW: {} },
  list: {
    columns: 'getCrmSalesRepsColumnHeaders',
    cells: {
      'sales_profile.manager': (rep) => rep.current_profile?.manager.work_resource_name ?? '',
      'sales_profile.status': (rep) =>
        stateCell(currentCell('status', 'lookup')(rep), rep.current_profile?.status.lookup_name),
      'sales_profile.effective_start_date': currentCell('effective_start_date', 'date'),
      'sales_profile.effective_end_date': currentCell('effective_end_date', 'date'),
    },
    lines: [
      'work_resourse.work_resource_name',
      'work_resourse.email',
      ['sales_profile.status', 'sales_profile.manager'],
    ],
    links: ['work_resourse.work_resource_name'],
    picture: () => undefined,
    header: { IMPORT: importing('crmSalesReps', { hint: 'CRM_ACCOUNTS.IMPORT_SALES_REPS' }) },
  },
  create: {
    start: () => ({ current_profile: { effective_start_date: now() } }),
    order: ['business_entity_name', 'work_resourse', 'current_profile.manager', 'current_profile.status'],
    rules: [endsNoEarlierDay('current_profile.effective_start_date', 'current_profile.effective_end_date')],
    body: ({ values }) => ({ sales_profile: [values.current_profile] }),
  },
  edit: { title: ({ work_resourse }) => work_resourse.work_resource_name },
  view: {},
});

export const underSalesRep = under(crmSalesRep, { key: 'sales_rep.sales_rep_id' });

/** A record that is made below a sales representative starts with that one in its table. */
export function servedBy(parent: StoredRecord | undefined, from_date: string): { sales_rep: CrmSalesRepEntry[] } {
  const { _id, work_resourse, current_profile } = parent as CrmSalesRep;
  const line = { sales_rep_id: _id, sales_rep_name: work_resourse.work_resource_name, from_date };
  return { sales_rep: current_profile?.status.lookup_name === 'ACTIVE' ? [line] : [] };
}
