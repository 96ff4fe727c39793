import { amount, date, text } from '../../../records/fields.ts';
import { core } from '../../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../../records/references.ts';
import type { PayrollDetail } from './work-payroll.ts';

/** One employee's share of a closed payroll. It never changes. */
export interface Payslip extends TenantRecord {
  payroll_id: number;
  payslip_name: string;
  business_entity: string;
  business_entity_name: LookupRef;
  resource: string;
  work_resource_id: number;
  user_profile_id: number;
  start_date: string;
  end_date: string;
  net_pay: number;
  /** Left out of lists. */
  figures: PayrollDetail;
}

export const payslip = core<Payslip>({
  path: 'workpayslips',
  display: 'payslip_name',
  search: ['payslip_name', 'resource'],
  page: 'WORK_PAYSLIPS',
  owners: ['user_profile_id'],
  fields: {
    payslip_name: text(),
    business_entity: text(),
    resource: text(),
    start_date: date(),
    end_date: date(),
    net_pay: amount(),
  },
  indexed: ['user_profile_id', 'work_resource_id', 'start_date', 'end_date', 'resource'],
});
