import { type date, datetime, lines, lookup, object, reference } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { periodFault, type StampedLine, STAMPS } from './periods.ts';

export interface CrmSalesRepResourceRef {
  work_resource_id: number;
  work_resource_name: string;
  user_profile?: { user_profile_id: number };
  f_name?: string;
  l_name?: string;
  short_name?: string;
  mobile_number?: string;
  email?: string;
}

export interface CrmSalesRepProfile extends StampedLine {
  manager: CrmSalesRepResourceRef;
  effective_start_date: string;
  effective_end_date?: string;
  status: LookupRef;
}

/** An employee who sells for the enterprise. */
export interface CrmSalesRep extends TenantRecord {
  business_entity_name: LookupRef;
  work_resourse: CrmSalesRepResourceRef;
  sales_profile: CrmSalesRepProfile[];
  /** The last of them, which lists sort and filter by. */
  current_profile?: CrmSalesRepProfile;
}

/** Who works on an account, an opportunity or a quote, and when. */
export interface CrmSalesRepEntry extends StampedLine {
  sales_rep_id: number;
  sales_rep_name: string;
  from_date: string;
  to_date?: string;
}

/** A further profile can be added only when the last one is no longer active. */
export const takesFurtherProfile = (profiles: readonly CrmSalesRepProfile[] | null | undefined): boolean =>
  profiles?.at(-1)?.status?.lookup_name !== 'ACTIVE';

const employee = (required: boolean) =>
  reference('workresources', {
    id: 'work_resource_id',
    copy: ['work_resource_name', 'user_profile', 'f_name', 'l_name'],
    by: 'work_resource_name',
    required,
  });

export const MOST_PROFILES = 100;

export const crmSalesRep = core<CrmSalesRep>({
  path: 'crmsalesreps',
  page: 'CRM_SALESREPS',
  display: 'work_resourse.work_resource_name',
  search: ['work_resourse.work_resource_name', 'current_profile.manager.work_resource_name'],
  fields: {
    business_entity_name: lookup('BUSINESS_ENTITY_NAMES', { required: true, fixed: true }),
    work_resourse: { ...employee(true), fixed: true },
    sales_profile: lines<CrmSalesRepProfile>({
      required: true,
      min: 1,
      max: MOST_PROFILES,
      fields: {
        manager: employee(true),
        status: lookup('WORK_CLIENT_STATUSES', { required: true }),
        effective_start_date: datetime({ required: true }),
        effective_end_date: datetime(),
      },
      unique: ['manager.work_resource_id'],
      owned: STAMPS,
      rules: [(line) => periodFault(line.effective_start_date, line.effective_end_date, 'effective_end_date')],
      canRemove: () => false,
    }),
    current_profile: object({ owned: true }),
    'current_profile.manager': employee(false),
    'current_profile.status': lookup('WORK_CLIENT_STATUSES'),
    'current_profile.effective_start_date': datetime(),
    'current_profile.effective_end_date': datetime(),
  },
  indexed: ['work_resourse.work_resource_name'],
});

/** The table of a record's sales representatives; `moment` is the kind of its dates. */
export const salesRepLines = (moment: typeof date, min = 0) =>
  lines<CrmSalesRepEntry>({
    required: min > 0,
    min,
    max: 100,
    fields: {
      sales_rep_id: reference('crmsalesreps', {
        flat: true,
        copy: { sales_rep_name: 'work_resourse.work_resource_name' },
        by: 'sales_rep_name',
        required: true,
      }),
      from_date: moment({ required: true }),
      to_date: moment(),
    },
    unique: ['sales_rep_id'],
    owned: STAMPS,
    rules: [(line) => periodFault(line.from_date, line.to_date, 'to_date')],
  });
