import type { ListReply } from '../../../../domain/records/list-reply.ts';
import { periodName } from '../../../../domain/work/workforce/pay/period-name.ts';
import { payslip, type Payslip } from '../../../../domain/work/workforce/pay/payslip.ts';
import { payrollRun, workPayroll, type WorkPayroll } from '../../../../domain/work/workforce/pay/work-payroll.ts';
import { badRequest, given } from '../../../engine/http/refusal.ts';
import { FileReply } from '../../../engine/http/route.ts';
import { collection } from '../../../engine/records/collection.ts';
import type { Condition } from '../../../engine/records/conditions.ts';
import type { Visible } from '../../../engine/records/hooks.ts';
import type { Query } from '../../../engine/records/list-request.ts';
import { lookupNames } from '../../../engine/records/lookup-names.ts';
import { listRecords } from '../../../engine/records/read-records.ts';
import { isPlatform } from '../../../engine/session/caller.ts';
import type { Work } from '../../../engine/work.ts';
import { viewable } from './pay-runs.ts';
import { payslipPdf } from './payslip-pdf.ts';

/** For everybody who has a pay profile or is paid something. Lists show the last first, so they come in reverse. */
export async function payslipsOf(payroll: WorkPayroll, work: Work): Promise<Partial<Payslip>[]> {
  const { _id, enterprise, business_entity, start_date, end_date, payroll_editable_details } = payroll;
  const nameOf = await lookupNames([business_entity], enterprise, 'en', work);
  return payroll_editable_details
    .toReversed()
    .filter(({ pay_type, net_pay }) => pay_type || net_pay)
    .map((figures) => ({
      enterprise,
      payroll_id: _id,
      payslip_name: `${figures.work_resource.work_resource_name}, ${periodName(payroll)}`,
      business_entity: nameOf(business_entity),
      business_entity_name: business_entity,
      resource: figures.work_resource.work_resource_name,
      work_resource_id: figures.work_resource.work_resource_id,
      user_profile_id: figures.user_profile_id,
      start_date,
      end_date,
      net_pay: figures.net_pay,
      figures,
    }));
}

/** The rows name their enterprise by a text. */
export async function listPayslips(query: Query, work: Work): Promise<ListReply<object>> {
  const reply = await listRecords(work.server.collection(payslip.path)!, query, work);
  const rows = (reply.rows as Payslip[]).map((row) => ({ ...row, enterprise: row.enterprise.short_name }));
  return { ...reply, rows };
}

function dayIn(text: string, daysLater = 0): string {
  const time = Date.parse(text.slice(0, 10));
  if (Number.isNaN(time)) throw badRequest('Not a date');
  return new Date(time + daysLater * 86_400_000).toISOString().slice(0, 10);
}

/** One's own, and all those of the payrolls that one may read. */
async function visible({ work }: Visible): Promise<Condition | undefined> {
  const { caller, server } = work;
  if (isPlatform(caller)) return undefined;
  const open: number[] = [];
  for (const id of await viewable(payrollRun.chain, work))
    if (await server.rights.can(caller, workPayroll.page!, 'VIEW', id)) open.push(id);
  return {
    any: [
      { path: 'user_profile_id', is: caller.profileId },
      { path: 'enterprise.enterprise_id', is: open },
    ],
  };
}

export default collection(payslip, {
  access: { write: 'nobody' },
  visible,
  unsearchable: ['figures'],
  sort: 'start_date$-1',
  sortAs: { enterprise: 'enterprise.short_name' },
  filters: {
    // Periods that overlap: the list starts on the last day of the month that was paid last.
    start_date: ({ value: day }) => ({ path: 'end_date', from: dayIn(day) }),
    end_date: ({ value: day }) => ({ path: 'start_date', to: dayIn(day, 1) }),
    'employment_details.work_resource.work_resource_id': ({ value: id }) => ({ path: 'work_resource_id', is: id }),
  },
  present({ records: payslips, request }) {
    if (request) for (const one of payslips as Partial<Payslip>[]) delete one.figures;
  },
  reads: {
    pdf: {
      right: 'VIEW',
      async run({ work, record, query }) {
        const slip = given(record);
        const language = query['language'] ?? 'en';
        return new FileReply(await payslipPdf(slip, language, work), 'application/pdf', `${slip.payslip_name}.pdf`);
      },
    },
  },
});
