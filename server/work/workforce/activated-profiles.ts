import { termsOf } from '../../../domain/work/workforce/employment-rules.ts';
import { midnightOf } from '../../../domain/work/workforce/time-record.ts';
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
      const ends = termsOf(resource).flatMap(({ line, last }) => (line.is_enabled || !last ? [] : last));
      const activated_on = ends.length ? new Date(ends.toSorted().at(-1)!).toISOString() : '';
      const employment_profile = lines.map((line) => {
        const { is_enabled, effective_end_date: end = '', last_updatedAt: changed = now.toISOString() } = line;
        // Inactivating a profile has removed its reason to activate, so it may have had one.
        const mayBeBack = line.reason_activate || (line.reason_inactivate && !is_enabled && end);
        if (!mayBeBack) return line;
        // An end after the profile's last change was entered with that, and counts. The stamp may be of the day before.
        const isOver = is_enabled && (end <= midnightOf(changed, 1) || end === line.effective_start_date);
        return { ...line, activated_on, ...(isOver && { effective_end_date: '' }) };
      });
      if (employment_profile.some((line, i) => line !== lines[i]))
        await records.updateQuietly(workResource, _id, { employment_profile });
    }
  },
  false,
);
