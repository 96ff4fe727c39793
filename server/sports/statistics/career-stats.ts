import { careerStatsOf } from '../../../domain/sports/statistics/career-stats.ts';
import { SPORT_FIGURES } from '../../../domain/sports/statistics/sport-figures.ts';
import { collection } from '../../engine/records/collection.ts';
import { checkedFigures } from './checked-figures.ts';
import { keepersOf } from './keepers.ts';

export default SPORT_FIGURES.map((figures) => {
  const lengths = new Map(figures.career.map(({ field, maxLength }) => [field, maxLength]));
  return collection(careerStatsOf(figures), {
    access: {
      read: 'guests',
      // A child's athletes play in its parent's tournaments.
      fromParent: 'read',
      write: keepersOf(figures.sport, 'ATHLETES', 'CAREER_STATS'),
      remove: 'nobody',
      fields: ['user_profile_id', 'stats', 'is_enabled'],
    },
    upsertBy: ['user_profile_id'],
    beforeWrite({ draft, before }) {
      if (!before || 'stats' in draft)
        draft.stats = checkedFigures(
          draft.stats,
          [...lengths.keys()],
          (field) => ({ maxLength: lengths.get(field), countsOf: 'career' }),
          before?.stats,
        );
    },
  });
});
