/*
 * Plays the matches that have started, stores their figures by category and adds them up into a
 * career per player and sport, then sets a few goals for one athlete. For each sport the entered
 * teams give the line-ups, the matching play makes up the figures, and these go both to the match
 * records and to the careers. Tournament matches and their participants have to exist beforehand,
 * since the line-ups are read from them.
 */
import { event } from '../../../domain/events/event.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import { careerStatsOf } from '../../../domain/sports/statistics/career-stats.ts';
import { eventStatsOf } from '../../../domain/sports/statistics/event-stats.ts';
import { figuresIn, type Figures } from '../../../domain/sports/statistics/figure-values.ts';
import { goalSetting } from '../../../domain/sports/statistics/goal-setting.ts';
import { categoriesOf, SPORT_FIGURES, type SportFigures } from '../../../domain/sports/statistics/sport-figures.ts';
import { sport } from '../../../domain/sports/teams/sport.ts';
import { isCoach, starIdOf } from '../../../domain/sports/teams/squad-member.ts';
import { eventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import { seed, type SeedWork } from '../../engine/seeds/seed.ts';
import { demoCommunity } from '../../social/index.ts';
import { americanFootball } from './figures/american-football.ts';
import { baseball } from './figures/baseball.ts';
import { basketball } from './figures/basketball.ts';
import { cricket } from './figures/cricket.ts';
import { Dice, ratio, sum, type Play } from './figures/dice.ts';
import { soccer } from './figures/soccer.ts';

/**
 * Looked up by the sport's name. A sport with figures but no play here would fail at its first
 * match that has started.
 */
const PLAYS: Readonly<Record<string, Play>> = {
  AMERICAN_FOOTBALL: americanFootball,
  BASEBALL: baseball,
  BASKETBALL: basketball,
  CRICKET: cricket,
  SOCCER: soccer,
  SOFTBALL: baseball,
};
/** How much of a running match has been played. */
const SO_FAR = 0.25;
/**
 * These are averaged over the matches; other numeric fields are added up, apart from the highest
 * score.
 */
const MEANS = ['ppg', 'rpg', 'apg', 'ft_percentage', 'rating'];

/** Each match gives one entry: the figures of all its categories, of which the first holds where names repeat. */
interface Career {
  /**
   * Taken from the team in which the player first turns up.
   */
  readonly enterprise: EnterpriseRef;
  readonly matches: Figures[];
}

/**
 * Builds the career from the fields the sport asks for. A fixed remark goes before a figure of the
 * same name, and all values end up as text.
 */
function summaryOf({ career }: SportFigures, { enterprise, matches }: Career, year: number): Figures {
  const remarks: Figures = {
    draft: 'Open trials',
    debut: year,
    last_attended: enterprise.enterprise_name,
    experience: '2 seasons',
  };
  const figure = (field: string) => {
    // A field a match doesn't have gives false or nothing here, and neither gets past the number
    // filter. Such a match therefore doesn't pull an average down as a zero would.
    const values = matches.flatMap((match) => match[field] ?? (field === 'rating' && match['rate']) ?? []);
    const numbers = values.map((value) => parseFloat(String(value))).filter((value) => !Number.isNaN(value));
    // Returns the original text so that the mark of a batter not out survives: from 12 and 34*
    // comes 34*. Without any numbers the result is 0.
    if (field === 'highest') return values.find((value) => parseFloat(String(value)) === Math.max(...numbers)) ?? 0;
    // Points of 12, 15 and 18 give 15.0; an empty list gives 0.0 instead of a division by zero.
    return MEANS.includes(field) ? ratio(sum(numbers), numbers.length) : sum(numbers);
  };
  return Object.fromEntries(career.map(({ field }) => [field, String(remarks[field] ?? figure(field))]));
}

async function playSeason(figures: SportFigures, sport_id: number, { work, add }: SeedWork) {
  const entries = await work.records.find(eventParticipant, { path: 'iot_event.sport_id', is: sport_id });
  const matches = await work.records.find(event, { path: '_id', is: entries.map((one) => one.iot_event.iot_event_id) });
  const careers = new Map<number, Career>();
  for (const match of matches) {
    // A match called off or still to come gets no figures and doesn't count in a career.
    if (match.is_canceled || new Date(match.start_datetime) > work.now) continue;
    // The order by id settles which side is first in the play, and the results are read back by
    // that same index.
    const sides = entries.filter((one) => one.iot_event.iot_event_id === match._id).sort((a, b) => a._id - b._id);
    // Coaches are taken out before positions are counted, so index 0 is the first player and the
    // weights of the plays fit.
    const lineUps = sides.map(({ stars }) => stars.filter((star) => !isCoach(star)).map(starIdOf));
    const share = new Date(match.end_datetime) > work.now ? SO_FAR : 1;
    const sizes = lineUps.map(({ length }) => length);
    // Each match has its own dice, seeded by its name: other matches can't shift its figures, and
    // the same name, line-ups and share give the same result again.
    const played = PLAYS[figures.sport]!(new Dice(match.event_name), sizes, share);
    const ofPlayers = new Map<number, Figures>();
    for (const category of categoriesOf(figures.sport)) {
      const rows = sides.flatMap((side, s) =>
        lineUps[s]!.flatMap((user_profile_id, position) => {
          const all = played[s]![category]?.[position];
          // Who has no figures in a category, such as a cricketer who didn't bowl, gets no row in
          // it.
          if (!all) return [];
          const known = Object.entries(figuresIn(all, figures.categories[category]!.fields));
          const stats = Object.fromEntries(known.map(([field, value]) => [field, String(value)]));
          // What is already known is spread last and so wins over the same field from a later
          // category.
          ofPlayers.set(user_profile_id, { ...stats, ...ofPlayers.get(user_profile_id) });
          if (!careers.has(user_profile_id))
            careers.set(user_profile_id, { enterprise: side.team.enterprise, matches: [] });
          return [{ tournament_event_team_id: side._id, user_profile_id, stats }];
        }),
      );
      await add(eventStatsOf(figures), {
        enterprise: match.enterprise,
        tournament_id: match.tournament!.tournament_id,
        tournament_event_id: match._id,
        sport_id,
        ...(category && { event_stat_type: category }),
        tournament_event_stats: rows,
      });
    }
    // Waits until all categories are merged. Adding an entry per category would count one match
    // several times and distort the averages.
    for (const [id, stats] of ofPlayers) careers.get(id)!.matches.push(stats);
  }
  return careers;
}

export default seed('match figures, careers and goals', 32.7, async (seeding) => {
  const { work, addAll } = seeding;
  const sports = new Map((await work.records.find(sport)).map(({ _id, sport_name }) => [sport_name, _id]));
  const cast = await demoCommunity(work, 1);
  for (const figures of SPORT_FIGURES) {
    // The match figures of a sport are stored before its careers, which are built from the same
    // values.
    const careers = await playSeason(figures, sports.get(figures.sport)!, seeding);
    await addAll(
      careerStatsOf(figures),
      // A career in American football is a passer's.
      [...careers]
        .filter(([, { matches }]) => figures.sport !== 'AMERICAN_FOOTBALL' || matches.some((one) => one['pass_yds']))
        .map(([user_profile_id, career]) => ({
          enterprise: career.enterprise,
          user_profile_id,
          stats: summaryOf(figures, career, work.now.getUTCFullYear() - 1),
          is_enabled: true,
        })),
    );
  }
  // The first two goals have no coach; the third names the coach who set it.
  const arjun = { enterprise: seeding.enterprise(1), athlete_id: cast.named('ridge.athlete').user_profile_id };
  await addAll(goalSetting, [
    { ...arjun, sport_id: sports.get('CRICKET'), stats_values: [{ runs_scored: '250' }, { fifties: '2' }] },
    { ...arjun, sport_id: sports.get('BASKETBALL'), stats_values: [{ ppg: '18' }, { pt_percentage: '38' }] },
    {
      ...arjun,
      sport_id: sports.get('BASKETBALL'),
      coach_id: cast.named('ridge.coach').user_profile_id,
      stats_values: [{ apg: '7' }, { ft_percentage: '80' }, { to: '3' }],
    },
  ]);
});
