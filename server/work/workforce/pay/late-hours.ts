import { sumOf } from '../../../../domain/records/amounts.ts';
import { type AnyCore, core } from '../../../../domain/records/record-core.ts';
import type { TenantRecord } from '../../../../domain/records/references.ts';
import { dayOf } from '../../../../domain/work/workforce/dated-lines.ts';
import { daysOf, employmentIn, hoursByDay } from '../../../../domain/work/workforce/pay/pay-hours.ts';
import { CLOSED, type RunRow } from '../../../../domain/work/workforce/pay/pay-run.ts';
import { attendanceRun } from '../../../../domain/work/workforce/pay/work-attendance.ts';
import { payrollRun, workPayroll } from '../../../../domain/work/workforce/pay/work-payroll.ts';
import { midnightOf, type TimeRecord } from '../../../../domain/work/workforce/time-record.ts';
import { workResource } from '../../../../domain/work/workforce/work-resource.ts';
import type { Work } from '../../../engine/work.ts';
import { sharingDays } from './run-records.ts';
import { staffOf, type RunPeriod } from './staff-of-period.ts';

/** Hours that an answer has added to a closed day, or with a minus taken off. Runs name them; no page lists them. */
interface LateHours extends TenantRecord {
  entity_id: number;
  work_resource_id: number;
  /** Older records lack it: their hours may be of several days. */
  day?: string;
  hours: number;
  /** A payroll that names them has been closed. */
  is_settled: boolean;
}

const lateHours = core<LateHours>({ path: 'workplatehours', display: 'work_resource_id' });

type Answered = TimeRecord & { readonly from: string; readonly to: string };

/**
 * Where the employee worked on the record's days. The record itself names the business entity that was current when it was
 * made, which may be one that they moved to since, or will.
 */
async function periodsOf({ records }: Work, { enterprise, work_resource, from, to }: Answered): Promise<RunPeriod[]> {
  const employee = (await records.get(workResource, work_resource.work_resource_id))!;
  const ids = new Set(employee.employment_profile.flatMap((line) => line.business_entity_name?.lookup_id ?? []));
  return [...ids].flatMap((entityId) => {
    const { days } = employmentIn(employee, entityId, daysOf(from, to));
    const [start_date, end_date] = [days[0], days.at(-1)];
    return start_date && end_date ? { enterpriseId: enterprise.enterprise_id, entityId, start_date, end_date } : [];
  });
}

/** The closed runs in which some of the period's days have been counted. */
async function closedRuns({ records }: Work, period: RunPeriod) {
  const closed = (kind: { readonly core: AnyCore; readonly entity: string }) =>
    records.findValues<[name: string, start: string, end: string]>(
      kind.core,
      { all: [sharingDays(kind, period), { path: 'status', is: CLOSED }] },
      [kind.core.display, 'start_date', 'end_date'],
    );
  return [...(await closed(payrollRun)), ...(await closed(attendanceRun))];
}

/** The name of the closed run that has counted the record's days already. */
export async function closedRunOf(work: Work, record: Answered): Promise<string | undefined> {
  for (const period of await periodsOf(work, record)) {
    const [run] = await closedRuns(work, period);
    if (run) return run[0];
  }
  return undefined;
}

/** Writes an answer, and keeps the hours that it changes on closed days for the next run to name. */
export async function keepLateHours<T>(work: Work, record: Answered, write: () => Promise<T>): Promise<T> {
  const periods = await periodsOf(work, record);
  // Whoever moves meanwhile has hours in two business entities, which the same write changes.
  return periods.reduce((inner, period) => () => keepHoursOf(work, record, period, inner), write)();
}

async function keepHoursOf<T>(
  work: Work,
  { enterprise, work_resource: { work_resource_id } }: Answered,
  period: RunPeriod,
  write: () => Promise<T>,
): Promise<T> {
  const closed = new Set((await closedRuns(work, period)).flatMap(([, start, end]) => daysOf(start, end)));
  const days = daysOf(period.start_date, period.end_date).filter((day) => closed.has(day));
  if (!days.length) return write();
  const hoursToPay = async () => {
    const [member] = await staffOf(work, period, { only: work_resource_id });
    return member ? hoursByDay(member.time) : new Map<string, number>();
  };
  const before = await hoursToPay();
  const written = await write();
  const after = await hoursToPay();
  const changed = days
    .map((day) => ({ day, hours: sumOf([after.get(day) ?? 0, -(before.get(day) ?? 0)]) }))
    .filter(({ hours }) => hours);
  const ids = await work.records.nextIds(changed.length);
  await work.records.insertAll(
    lateHours,
    changed.map((one, i) => ({
      ...one,
      _id: ids[i]!,
      enterprise,
      entity_id: period.entityId,
      work_resource_id,
      is_settled: false,
    })),
  );
  return written;
}

/**
 * What no closed payroll has named yet of earlier days, as a run's rows hold it, by employee. It is left to the previous
 * payroll until that is closed. A run counts its own days afresh, so their answers are only noted as known.
 */
export async function lateHoursIn({ records }: Work, period: RunPeriod, { isPayroll = false } = {}) {
  const [start, end] = [dayOf(period.start_date), dayOf(period.end_date)];
  const ofEntity = (path: string) => [
    { path: 'enterprise.enterprise_id', is: period.enterpriseId },
    { path, is: period.entityId },
  ];
  const kept = await records.find(lateHours, { all: [...ofEntity('entity_id'), { path: 'is_settled', is: false }] });
  const [previous] = await records.find(
    workPayroll,
    { all: [...ofEntity(`${payrollRun.entity}.lookup_id`), { path: 'end_date', to: start }] },
    { sort: 'end_date$-1', limit: 1 },
  );
  // An attendance may be made before the previous month's payroll is.
  const isNext = previous?.status === CLOSED && (isPayroll || dayOf(midnightOf(previous.end_date, 1)) === start);
  // The days between that payroll and this run may still get one of their own.
  const until = !previous ? start : isNext ? dayOf(previous.end_date) : '';
  const due = kept.filter(({ day }) => !day || (day <= end && (day <= until || day >= start)));
  const byPerson = Map.groupBy(due, ({ work_resource_id }) => work_resource_id);
  return new Map(
    [...byPerson].map(([id, some]): [number, Pick<RunRow, 'late_hours' | 'late_ids'>] => [
      id,
      {
        late_hours: sumOf(some.filter(({ day = '' }) => day < start).map(({ hours }) => hours)),
        late_ids: some.map(({ _id }) => _id),
      },
    ]),
  );
}

export async function settleLateHours({ records }: Work, rows: readonly RunRow[]): Promise<void> {
  for (const id of rows.flatMap(({ late_ids = [] }) => late_ids))
    await records.updateQuietly(lateHours, id, { is_settled: true });
}
