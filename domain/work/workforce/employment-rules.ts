import { dayOf } from './dated-lines.ts';
import { currentProfile, type EmploymentProfile, type WorkResource } from './work-resource.ts';

const DAY = 86_400_000;

type Reasons = Pick<EmploymentProfile, 'reason_activate' | 'reason_inactivate'>;

interface Employed extends Partial<Pick<WorkResource, 'joining_date'>> {
  employment_profile: readonly EmploymentProfile[];
}

/** As a date field stores a day. */
const asDate = (day: string) => new Date(day).toISOString();
const dayBefore = (day: string) => dayOf(new Date(Date.parse(day) - DAY));
const endOf = ({ effective_end_date: end }: EmploymentProfile) => (end ? dayOf(end) : undefined);

interface Term {
  readonly line: EmploymentProfile;
  readonly start: string;
  readonly last: string | undefined;
}

/**
 * A former profile lasts until the next one starts, or until its end if that comes first. What was over when somebody came back
 * to it doesn't count, but the current one always does.
 */
function endedBy(later: readonly Term[], term: Term): Term {
  const { line, start, last } = term;
  const back = line.activated_on ? dayOf(line.activated_on) : '';
  const next = later.find((one) => one.line.is_enabled || !one.last || one.last > back);
  const until = next && dayBefore(next.start);
  if (!until || (last && last < until)) return term;
  return { line, start, last: until < start ? start : until };
}

/** The profiles in the order of their start, each with its first and last day. */
export function termsOf({ employment_profile, joining_date }: Employed): Term[] {
  const terms = employment_profile
    .map((line) => ({
      line,
      start: dayOf(line.effective_start_date || joining_date || new Date(0)),
      last: endOf(line),
    }))
    .toSorted((a, b) => a.start.localeCompare(b.start));
  const current = terms.findLast(({ line }) => line.is_enabled);
  return terms.reduceRight<Term[]>((later, term) => [term === current ? term : endedBy(later, term), ...later], []);
}

/**
 * Until the evening of the last day, also for whoever is inactivated before. Whoever has been entered without an employment
 * profile works here until they are switched off.
 */
export const isEmployed = (
  { is_enabled, joining_date, employment_profile = [] }: Partial<WorkResource>,
  now: Date | string,
): boolean =>
  is_enabled !== false &&
  (!employment_profile.length ||
    termsOf({ joining_date, employment_profile }).some(({ line, last }) =>
      last ? last >= dayOf(now) : line.is_enabled,
    ));

/** Whoever is inactivated on their last day keeps their employment until the evening. `today` is a calendar day. */
export function asEmployed(resource: WorkResource, today: string): WorkResource {
  if (currentProfile(resource)) return resource;
  const kept = termsOf(resource).findLast(({ last }) => last && last >= today)?.line;
  const employment_profile = resource.employment_profile.map((line) => ({ ...line, is_enabled: line === kept }));
  return { ...resource, employment_profile };
}

/**
 * Of several enabled profiles, the one that starts last is current. Without any it is the last one that goes on, since the one
 * that followed was removed; but whoever was inactivated and works some days more stays so.
 */
export function withOneCurrent(employed: Employed, today: string): EmploymentProfile[] {
  const terms = termsOf(employed);
  const current =
    terms.findLast(({ line }) => line.is_enabled) ??
    terms.findLast(({ line, last }) => !last || (last > dayOf(today) && !line.reason_inactivate));
  return employed.employment_profile.map((line) =>
    line.is_enabled === (line === current?.line) ? line : { ...line, is_enabled: !line.is_enabled },
  );
}

/**
 * Inactivates the profile at `place`, or makes it the current one. Whatever else would go on ends today, also what is in force
 * until a planned profile starts. The planned one never will, so it goes.
 */
export function switchProfile(
  profiles: readonly EmploymentProfile[],
  place: number,
  { reason_activate = '', reason_inactivate = '' }: Reasons,
  today: string,
): EmploymentProfile[] {
  const chosen = profiles[place]!;
  const reasons = { reason_activate, reason_inactivate };
  const terms = termsOf({ employment_profile: profiles });
  const { start: chosenStart } = terms.find(({ line }) => line === chosen)!;
  // A planned profile that is activated takes over on its first day.
  const day = !chosen.is_enabled && chosenStart > dayOf(today) ? chosenStart : dayOf(today);
  return profiles.flatMap((line) => {
    const { start, last = '' } = terms.find((term) => term.line === line)!;
    if (line === chosen && !line.is_enabled) {
      // The end of a contract is still to come. That of somebody who had left would end it again.
      const isToCome = !line.reason_inactivate && (endOf(line) ?? '') > day;
      const effective_end_date = isToCome ? line.effective_end_date : '';
      return { ...line, ...reasons, activated_on: asDate(day), effective_end_date, is_enabled: true };
    }
    if (!line.is_enabled && last < day) return line;
    if (start > day) return [];
    const end = endOf(line);
    // Whoever had left by then keeps their last day.
    const effective_end_date = asDate(end && end < day ? end : day);
    return { ...line, ...(chosen.is_enabled && reasons), effective_end_date, is_enabled: false };
  });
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
