import { sumOf } from '../../../domain/records/amounts.ts';
import { totalsOf } from '../../../domain/work/projects/work-figures.ts';
import { itemCores, type ItemWord } from '../../../domain/work/projects/work-item.ts';
import { workProject } from '../../../domain/work/projects/work-project.ts';
import type { Work } from '../../engine/work.ts';

/** The hours of one day on one task or ticket. */
export interface Booking {
  readonly kind: ItemWord;
  readonly id: number;
  readonly billable: number;
  readonly nonBillable: number;
  readonly day: string;
}

const hoursOf = (bookings: readonly Booking[]) =>
  [sumOf(bookings.map((one) => one.billable)), sumOf(bookings.map((one) => one.nonBillable))] as const;

/** In the order of their ids, so that two writes lock their records in the same order. */
const inOrder = <V>(byId: ReadonlyMap<number, V>) => [...byId].toSorted(([a], [b]) => a - b);

/** Moves the totals of tasks, tickets and their projects from the hours that counted before to those that count now. */
export async function bookHours(work: Work, before: readonly Booking[], after: readonly Booking[]): Promise<void> {
  const undone = before.map((one) => ({ ...one, billable: -one.billable, nonBillable: -one.nonBillable }));
  const byProject = new Map<number, Booking[]>();
  for (const [id, bookings] of inOrder(Map.groupBy([...undone, ...after], (one) => one.id))) {
    const core = itemCores[bookings[0]!.kind];
    const item = await work.records.hold(core, id);
    if (!item) continue;
    const totals = totalsOf(item, ...hoursOf(bookings));
    const days = bookings
      .filter((one) => one.billable + one.nonBillable > 0)
      .map(({ day }) => new Date(day).toISOString());
    const last_worked_date = totals.total_logged_hours
      ? [item.last_worked_date ?? '', ...days].toSorted().at(-1)
      : null;
    await work.records.recount(core, id, { ...totals, last_worked_date });
    byProject.set(item.project.project_id, [...(byProject.get(item.project.project_id) ?? []), ...bookings]);
  }
  for (const [id, bookings] of inOrder(byProject)) {
    const project = await work.records.hold(workProject, id);
    if (project) await work.records.recount(workProject, id, totalsOf(project, ...hoursOf(bookings)));
  }
}
