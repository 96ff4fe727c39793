import { dayOf, ended } from './dated-lines.ts';
import type { EmploymentProfile, WorkResource } from './work-resource.ts';

const DAY = 86_400_000;

type Reasons = Pick<EmploymentProfile, 'reason_activate' | 'reason_inactivate'>;

type Employed = Pick<WorkResource, 'employment_profile'> & Partial<Pick<WorkResource, 'joining_date'>>;

/** When a profile ended. One that was activated again still has the end date of its first term. */
const endOf = ({ is_enabled, reason_activate, effective_end_date: end }: EmploymentProfile) =>
  end && !(is_enabled && reason_activate) ? dayOf(end) : undefined;

/** Whoever had left by then keeps their last day. */
function closed(line: EmploymentProfile, today: string): EmploymentProfile {
  const end = endOf(line);
  return { ...ended(line, end && end < dayOf(today) ? end : today), is_enabled: false };
}

const dayBefore = (day: string) => new Date(Date.parse(day) - DAY).toISOString();

/**
 * The profiles in the order of their start, each with its first and last day. A former one without an end lasts until the
 * next one starts.
 */
export function termsOf({ employment_profile, joining_date }: Employed) {
  const terms = employment_profile
    .map((line) => ({ line, start: dayOf(line.effective_start_date || joining_date || new Date(0)) }))
    .toSorted((a, b) => a.start.localeCompare(b.start));
  const current = terms.findLast(({ line }) => line.is_enabled);
  return terms.map((term, place) => {
    const next = term === current ? undefined : terms[place + 1];
    const until = next && dayOf(dayBefore(next.start));
    return { ...term, last: endOf(term.line) ?? (until && until < term.start ? term.start : until) };
  });
}

/**
 * Of several enabled profiles, the one that starts last is current. Without any it is the last of all, unless that has ended:
 * the one that followed was removed.
 */
export function withOneCurrent(employed: Employed): EmploymentProfile[] {
  const terms = termsOf(employed);
  const last = terms.at(-1);
  const current = terms.findLast(({ line }) => line.is_enabled) ?? (last?.line.effective_end_date ? undefined : last);
  return employed.employment_profile.map((line) => {
    if (line.is_enabled === (line === current?.line)) return line;
    // What has followed an activated one already doesn't end it again.
    const followed = line.is_enabled && line.reason_activate ? ended(line, dayBefore(current!.start)) : line;
    return { ...followed, is_enabled: !line.is_enabled };
  });
}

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
    : profiles
        .map((one) => (one.is_enabled ? closed(one, today) : one))
        .with(place, { ...line, ...reasons, is_enabled: true });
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
