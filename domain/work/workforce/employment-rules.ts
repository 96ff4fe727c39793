import { dayOf, ended } from './dated-lines.ts';
import type { EmploymentProfile, WorkResource } from './work-resource.ts';

const DAY = 86_400_000;

type Reasons = Pick<EmploymentProfile, 'reason_activate' | 'reason_inactivate'>;

/** A profile's last day. One that was activated again still has the end date of its first term. */
export const lastDayOf = ({ is_enabled, reason_activate, effective_end_date: end }: EmploymentProfile) =>
  end && !(is_enabled && reason_activate) ? dayOf(end) : undefined;

/** Whoever had left by then keeps their last day. */
function closed(line: EmploymentProfile, day: string): EmploymentProfile {
  const last = lastDayOf(line);
  return { ...ended(line, last && last < dayOf(day) ? last : day), is_enabled: false };
}

/** Makes room for another current profile. */
const withoutCurrent = (profiles: readonly EmploymentProfile[], lastDay: string): EmploymentProfile[] =>
  profiles.map((line) => (line.is_enabled ? closed(line, lastDay) : line));

/** The current profile lasts until the added one starts, which may be long ago or still to come. */
export const followedBy = (
  others: readonly EmploymentProfile[],
  { effective_start_date: start }: Pick<EmploymentProfile, 'effective_start_date'>,
  today: string,
) => withoutCurrent(others, new Date(Date.parse(dayOf(start || today)) - DAY).toISOString());

/** Inactivates the profile at `place`, or makes it the current one. An activated profile keeps its dates. */
export function switchProfile(
  profiles: readonly EmploymentProfile[],
  place: number,
  { reason_activate = '', reason_inactivate = '' }: Reasons,
  today: string,
): EmploymentProfile[] {
  const [line, reasons] = [profiles[place]!, { reason_activate, reason_inactivate }];
  return line.is_enabled
    ? profiles.with(place, { ...closed(line, today), ...reasons })
    : withoutCurrent(profiles, today).with(place, { ...line, ...reasons, is_enabled: true });
}

/** The joining day counts. `today` is a calendar day. */
export const daysInEnterprise = (joining_date: string | undefined, today: string): number =>
  joining_date ? Math.max(0, (Date.parse(today) - Date.parse(dayOf(joining_date))) / DAY + 1) : 0;

export function experienceOf(resource: Partial<WorkResource>, today: string) {
  const here = daysInEnterprise(resource.joining_date, today);
  const plus = (prior: unknown) => (Number.parseInt(String(prior), 10) || 0) + here;
  return {
    total_experience: plus(resource.prior_total_experience),
    relevant_experience: plus(resource.prior_relevant_experience),
  };
}
