import { goalSetting, type GoalSetting } from '../../../domain/sports/statistics/goal-setting.ts';
import { allFieldsOf, figuresOf } from '../../../domain/sports/statistics/sport-figures.ts';
import { sport } from '../../../domain/sports/teams/sport.ts';
import { missing, notAllowed } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Present } from '../../engine/records/hooks.ts';
import { starCards } from '../teams/star-cards.ts';
import { checkedFigures } from './checked-figures.ts';
import { keepersOf } from './keepers.ts';

function checkedGoals(sent: readonly object[], sportName: string): GoalSetting['stats_values'] {
  const figures = figuresOf(sportName);
  const fields = figures ? allFieldsOf(figures) : [];
  const goals = new Map(sent.flatMap((goal) => Object.entries(checkedFigures(goal, fields, () => ({}))).slice(0, 1)));
  if (!goals.size) throw missing('stats_values');
  return [...goals].map(([field, value]) => ({ [field]: value }));
}

async function nameCoaches({ records: goals, work }: Present<GoalSetting>): Promise<void> {
  const cards = await starCards(
    work,
    goals.flatMap(({ coach_id }) => coach_id ?? []),
  );
  for (const goal of goals) {
    const coach = cards.get(goal.coach_id ?? 0);
    if (coach) goal.coach_name = `${coach.f_name} ${coach.l_name}`;
  }
}

export default collection(goalSetting, {
  access: {
    // The page asks for this right alone, for the first goals too.
    create: ({ work: { caller, server }, enterpriseId }) =>
      server.rights.can(caller, 'GOAL_SETTINGS', 'EDIT', enterpriseId),
    remove: 'nobody',
    fields: ['sport_id', 'athlete_id', 'stats_values'],
  },
  sort: '_id$1',
  // An athlete has all their goals; anybody else, administrators included, only those that they have set.
  visible: ({ work: { caller } }) => ({
    any: ['athlete_id', 'coach_id'].map((path) => ({ path, is: caller.profileId })),
  }),
  async beforeWrite({ draft, work, before, enterpriseId }) {
    const { athlete_id, sport_id } = { ...before, ...draft } as GoalSetting;
    const { sport_name } = (await work.records.get(sport, sport_id))!;
    if (athlete_id !== work.caller.profileId) {
      if (!(await keepersOf(sport_name, 'ATHLETES', 'GOAL_SETTINGS')({ work, enterpriseId }))) throw notAllowed();
      draft.coach_id = work.caller.profileId;
    }
    if (draft.stats_values) draft.stats_values = checkedGoals(draft.stats_values, sport_name);
  },
  present: nameCoaches,
});
