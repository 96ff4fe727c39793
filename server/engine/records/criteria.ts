import { dayIn } from '../../../domain/dates/utc-offset.ts';
import type { AnyCriteria, AnyCriterion, Wanted } from '../../../domain/records/criteria.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { Work } from '../work.ts';
import type { Condition } from './conditions.ts';

type Asking = Pick<Work, 'caller' | 'now'>;

const DAY_MS = 86_400_000;
/** Every text sorts behind this, so that only a missing or empty value fails. */
const BEFORE_ALL = ' ';

/**
 * The first value at or after a moment some days from now, and the first one behind it. Dates count as whole days in
 * the caller's time zone.
 */
function bounds({ now, caller }: Asking, days: number, isDate: boolean): { start: string; end: string } {
  const at = (offset: number) => new Date(now.getTime() + days * DAY_MS + offset);
  if (isDate) return { start: dayIn(at(0), caller.utcOffset), end: dayIn(at(DAY_MS), caller.utcOffset) };
  return { start: at(0).toISOString(), end: at(1).toISOString() };
}

function holds(path: string, wanted: Wanted, core: AnyCore, work: Asking): Condition {
  if (typeof wanted !== 'object' || Array.isArray(wanted)) return { path, is: wanted as string };
  const after = (days: number) => bounds(work, days, core.fields?.[path]?.kind === 'date');
  if ('not' in wanted) return { not: holds(path, wanted.not, core, work) };
  if ('mine' in wanted) return { path, is: work.caller.profileId };
  if ('days' in wanted) return { path, from: after(wanted.days[0]).start, to: after(wanted.days[1]).end };
  if ('time' in wanted)
    return wanted.time === 'past' ? { path, from: BEFORE_ALL, to: after(0).start } : { path, from: after(0).end };
  return { path, from: BEFORE_ALL };
}

/** The condition that declared criteria stand for, for this caller at this moment. */
export function meets(criteria: AnyCriteria, core: AnyCore, work: Asking): Condition {
  if (Array.isArray(criteria)) return { any: criteria.map((one: AnyCriterion) => meets(one, core, work)) };
  return {
    all: Object.entries(criteria as AnyCriterion).flatMap(([path, wanted]) =>
      wanted === undefined ? [] : [holds(path, wanted, core, work)],
    ),
  };
}
