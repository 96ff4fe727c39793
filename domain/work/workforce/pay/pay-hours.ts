import { sumOf } from '../../../records/amounts.ts';
import { dayOf } from '../dated-lines.ts';
import { termsOf } from '../employment-rules.ts';
import type { EmploymentProfile, WorkResource } from '../work-resource.ts';

export const HOURS_A_DAY = 8;
const DAY = 86_400_000;
const [SUNDAY, SATURDAY] = [0, 6];

/** The calendar days of a period, both ends included. */
export function daysOf(start: string, end: string): string[] {
  const first = Date.parse(dayOf(start));
  const length = (Date.parse(dayOf(end)) - first) / DAY + 1;
  return Array.from({ length }, (_, i) => dayOf(new Date(first + i * DAY)));
}

export function isWorkingDay(day: string, saturdayOff: boolean): boolean {
  const weekday = new Date(day).getUTCDay();
  return weekday !== SUNDAY && !(saturdayOff && weekday === SATURDAY);
}

/** On which of these days somebody worked for the business entity, and their last profile there. */
export function employmentIn(
  resource: WorkResource,
  entityId: number,
  days: readonly string[],
): { days: string[]; profile?: EmploymentProfile } {
  const joined = resource.joining_date ? dayOf(resource.joining_date) : '';
  const all = termsOf(resource).filter(({ line, last }) => last || line.is_enabled);
  // Whoever is only switched off has no last day.
  if (!resource.is_enabled && all.some(({ last }) => !last)) return { days: [] };
  const terms = all.map(({ line, start, last }, place) => {
    // The first profile is often entered some days after the person has joined.
    const first = place === 0 || start < joined ? joined : start;
    return { line, has: (day: string) => day >= first && (!last || day <= last) };
  });
  // A day that several profiles share belongs to the one that started last.
  const profileOn = (day: string) => terms.findLast(({ has }) => has(day))?.line;
  const employed = days.filter((day) => profileOn(day)?.business_entity_name?.lookup_id === entityId);
  return { days: employed, profile: employed.length ? profileOn(employed.at(-1)!) : undefined };
}

export interface TimeWorked {
  /** Those on which the person was employed. */
  readonly days: readonly string[];
  readonly saturdayOff: boolean;
  /** Days of approved absences with loss of pay. */
  readonly unpaid?: ReadonlySet<string>;
  /** Approved effort, by day. */
  readonly logged?: ReadonlyMap<string, number>;
}

/** A working day is paid 8 hours, an unpaid absence or a day off none; where more was logged, that is paid instead. */
export const hoursByDay = ({ days, saturdayOff, unpaid, logged }: TimeWorked): Map<string, number> =>
  new Map(
    days.map((day) => [
      day,
      Math.max(isWorkingDay(day, saturdayOff) && !unpaid?.has(day) ? HOURS_A_DAY : 0, logged?.get(day) ?? 0),
    ]),
  );

export function payHoursOf(time: TimeWorked) {
  const { days, saturdayOff, unpaid, logged } = time;
  const total_week_ends = HOURS_A_DAY * days.filter((day) => !isWorkingDay(day, saturdayOff)).length;
  const worked = days.map((day) => (unpaid?.has(day) && logged?.get(day)) || 0);
  const leave_hours_worked = sumOf(worked.filter((hours) => hours >= HOURS_A_DAY)) || undefined;
  return { pay_hours: sumOf([...hoursByDay(time).values(), total_week_ends]), total_week_ends, leave_hours_worked };
}
