import { dayOf } from '../../../domain/work/workforce/dated-lines.ts';
import { termsOf } from '../../../domain/work/workforce/employment-rules.ts';
import { workResource } from '../../../domain/work/workforce/work-resource.ts';
import { seed } from '../../engine/seeds/seed.ts';

/**
 * Earlier versions didn't note when somebody came back to a profile, and left it the end of its first term, which meant
 * nothing. No former profile has ended it, not even one that was planned and cancelled, which ends on its first day.
 */
export default seed(
  'days on which employment profiles were activated',
  40,
  async ({ work: { records, now } }) => {
    for (const resource of await records.find(workResource)) {
      const { _id, employment_profile: lines } = resource;
      const terms = termsOf(resource);
      const ends = terms.flatMap(({ line, last }) => (line.is_enabled || !last ? [] : last));
      const activated_on = ends.length ? new Date(ends.toSorted().at(-1)!).toISOString() : '';
      const employment_profile = lines.map((line) => {
        if (!line.reason_activate && !line.reason_inactivate) return line;
        const { start, last = '' } = terms.find((term) => term.line === line)!;
        // An end that is still to come was entered since.
        const isOver = line.is_enabled && (last <= dayOf(now) || last <= start);
        return { ...line, activated_on, ...(isOver && { effective_end_date: '' }) };
      });
      if (employment_profile.some((line, i) => line !== lines[i]))
        await records.updateQuietly(workResource, _id, { employment_profile });
    }
  },
  false,
);
