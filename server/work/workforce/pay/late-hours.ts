import { sumOf } from '../../../../domain/records/amounts.ts';
import { core } from '../../../../domain/records/record-core.ts';
import type { TenantRecord } from '../../../../domain/records/references.ts';
import { dayOf } from '../../../../domain/work/workforce/dated-lines.ts';
import { CLOSED, type PayRun, type RunRow } from '../../../../domain/work/workforce/pay/pay-run.ts';
import { attendanceRun, workAttendance } from '../../../../domain/work/workforce/pay/work-attendance.ts';
import { payrollRun, workPayroll } from '../../../../domain/work/workforce/pay/work-payroll.ts';
import type { TimeRecord } from '../../../../domain/work/workforce/time-record.ts';
import { enterpriseIdOf } from '../../../engine/records/records.ts';
import type { Work } from '../../../engine/work.ts';
import { sharingDays } from './run-records.ts';
import { staffOf, type RunPeriod } from './staff-of-period.ts';

/** Hours that an answer has added to closed days, or with a minus taken off. Runs name them; no page lists them. */
interface LateHours extends TenantRecord {
  entity_id: number;
  work_resource_id: number;
  hours: number;
  /** A payroll that names them has been closed. */
  is_settled: boolean;
}

const lateHours = core<LateHours>({ path: 'workplatehours', display: 'work_resource_id' });

type Answered = TimeRecord & { readonly from: string; readonly to: string };

/** The closed runs in which the record's days have been counted. */
async function closedRuns({ records }: Work, record: Answered): Promise<(PayRun & { name: string })[]> {
  const entityId = record.business_entity_name?.lookup_id;
  if (!entityId) return [];
  const period = { enterpriseId: enterpriseIdOf(record), entityId, start_date: record.from, end_date: record.to };
  const closed = (kind: { readonly entity: string }) => ({
    all: [sharingDays(kind, period), { path: 'status', is: CLOSED }],
  });
  const attendances = await records.find(workAttendance, closed(attendanceRun));
  const payrolls = await records.find(workPayroll, closed(payrollRun));
  return [
    ...payrolls.map((run) => ({ ...run, name: run.payroll_name })),
    ...attendances.map((run) => ({ ...run, name: run.attendance_name })),
  ];
}

/** The name of the closed run that has counted the record's days already. */
export const closedRunOf = async (work: Work, record: Answered): Promise<string | undefined> =>
  (await closedRuns(work, record))[0]?.name;

/** Writes an answer, and keeps the hours that it changes on closed days for the next run to name. */
export async function keepLateHours<T>(work: Work, record: Answered, write: () => Promise<T>): Promise<T> {
  const runs = await closedRuns(work, record);
  if (!runs.length) return write();
  const { enterprise, business_entity_name, work_resource } = record;
  const days = (field: 'start_date' | 'end_date') => runs.map((run) => dayOf(run[field])).toSorted();
  const period: RunPeriod = {
    enterpriseId: enterprise.enterprise_id,
    entityId: business_entity_name!.lookup_id,
    start_date: [dayOf(record.from), days('start_date')[0]!].toSorted().at(-1)!,
    end_date: [dayOf(record.to), days('end_date').at(-1)!].toSorted()[0]!,
  };
  const hoursToPay = async () => {
    const [member] = await staffOf(work, period, { only: work_resource.work_resource_id });
    return member ? sumOf([member.hours.pay_hours, -member.hours.total_week_ends]) : 0;
  };
  const before = await hoursToPay();
  const written = await write();
  const hours = sumOf([await hoursToPay(), -before]);
  if (hours)
    await work.records.insert(lateHours, {
      enterprise,
      entity_id: period.entityId,
      work_resource_id: work_resource.work_resource_id,
      hours,
      is_settled: false,
    });
  return written;
}

/** What no closed payroll has named yet, as a run's rows hold it, by employee. */
export async function lateHoursIn({ records }: Work, { enterpriseId, entityId }: RunPeriod) {
  const kept = await records.find(lateHours, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseId },
      { path: 'entity_id', is: entityId },
      { path: 'is_settled', is: false },
    ],
  });
  const byPerson = Map.groupBy(kept, ({ work_resource_id }) => work_resource_id);
  return new Map(
    [...byPerson].map(([id, some]): [number, Pick<RunRow, 'late_hours' | 'late_ids'>] => [
      id,
      { late_hours: sumOf(some.map(({ hours }) => hours)), late_ids: some.map(({ _id }) => _id) },
    ]),
  );
}

export async function settleLateHours({ records }: Work, rows: readonly RunRow[]): Promise<void> {
  for (const id of rows.flatMap(({ late_ids = [] }) => late_ids))
    await records.updateQuietly(lateHours, id, { is_settled: true });
}
