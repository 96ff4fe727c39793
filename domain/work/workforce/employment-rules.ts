import { dayOf, ended } from './dated-lines.ts';
import type { EmploymentProfile, WorkResource } from './work-resource.ts';

const DAY = 86_400_000;

type Reasons = Pick<EmploymentProfile, 'reason_activate' | 'reason_inactivate'>;

/** Makes room for another current profile. */
export const withoutCurrent = (profiles: readonly EmploymentProfile[], today: string): EmploymentProfile[] =>
  profiles.map((line) => (line.is_enabled ? { ...ended(line, today), is_enabled: false } : line));

/** Inactivates the profile at `place`, or makes it the current one. An activated profile keeps its dates. */
export function switchProfile(
  profiles: readonly EmploymentProfile[],
  place: number,
  { reason_activate = '', reason_inactivate = '' }: Reasons,
  today: string,
): EmploymentProfile[] {
  const line = { ...profiles[place]!, reason_activate, reason_inactivate };
  return line.is_enabled
    ? profiles.with(place, { ...ended(line, today), is_enabled: false })
    : withoutCurrent(profiles, today).with(place, { ...line, is_enabled: true });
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
