import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { fanMetricPointsEnum as points } from '../../../domain/constants/figures.ts';
import { CHEERS, WHISTLES } from '../../../domain/health/wellness-element.ts';
import { wellnessTransaction } from '../../../domain/health/wellness-transaction.ts';
import type { BoardFigures, LeaderboardRow, StarCard } from '../../../domain/reports/dashboards/board-figures.ts';
import { star } from '../../../domain/social/profiles/star.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Work } from '../../engine/work.ts';

const [LEADERS, STARS, LATEST_SECONDS] = [10, 12, 30];

type Reading = [fan: number, value: number, used: number | null, starId: number | null, time: string];

const sumOf = (readings: readonly Reading[] = [], part: 1 | 2 = 1) =>
  readings.reduce((sum, reading) => sum + Number(reading[part]), 0);
const byFan = (readings: readonly Reading[]) => Map.groupBy(readings, ([fan]) => Number(fan));

async function leaderboard(work: Work, cheers: Reading[], whistles: Reading[]): Promise<LeaderboardRow[]> {
  const whistlesOf = byFan(whistles);
  const leaders = [...byFan(cheers)]
    .map(([id, given]) => {
      const [Cheers, Whistles] = [sumOf(given), sumOf(whistlesOf.get(id), 2)];
      const earned = Cheers * points.CHEER_FANMETRIC_POINTS + Whistles * points.REDEEM_WHISTLE_FANMETRIC_POINTS;
      return { id, Cheers, Whistles, FANMETRIC_POINTS: earned };
    })
    .sort((a, b) => b.FANMETRIC_POINTS - a.FANMETRIC_POINTS || a.id - b.id)
    .slice(0, LEADERS);
  const people = await work.records.find(userProfile, { path: '_id', is: leaders.map(({ id }) => id) });
  return leaders.flatMap(({ id, ...counts }) =>
    people
      .filter(({ _id }) => _id === id)
      .map((person) => ({
        f_name: person.f_name,
        l_name: person.l_name,
        user_image_path: person.alternative_user_image_path,
        user_image_name: person.alternative_user_image_name,
        ...counts,
      })),
  );
}

/** The cheers and whistles of one event, or of the whole enterprise, and the stars that can be cheered. */
export async function boardFigures(
  work: Work,
  enterpriseId: number,
  eventId?: string,
): Promise<BoardFigures & { cards: StarCard[] }> {
  const own: Condition = { path: 'enterprise.enterprise_id', is: enterpriseId };
  const ofEvent: Condition[] = eventId ? [{ path: 'object.iot_event.iot_event_id', is: eventId }] : [];
  const readings = (element: string) =>
    work.records.findValues<Reading>(
      wellnessTransaction,
      { all: [own, ...ofEvent, { path: 'wellness_element.wellness_element_name', is: element }] },
      ['user_profile_id', 'value', 'secondary_value', 'object.star_profile.star_profile_id', 'captured_time'],
    );
  const [cheers, whistles] = [await readings(CHEERS), await readings(WHISTLES)];
  const within = (seconds: number) => cheers.filter((one) => work.now.getTime() - Date.parse(one[4]) <= seconds * 1000);
  const recent = within(points.FANMETRIC_FREQUENCY_IN_SEC);
  const mine = (some: readonly Reading[]) => sumOf(byFan(some).get(work.caller.profileId));
  const ofStar = Map.groupBy(cheers, (one) => Number(one[3]));
  const active: Condition = { all: [own, { path: 'status.lookup_name', is: 'ACTIVE' }] };
  const stars = await work.records.find(star, active, { sort: 'full_name$1', limit: STARS });
  return {
    latestCheersCount: sumOf(within(LATEST_SECONDS)),
    totalCheersCount: sumOf(cheers),
    fanMetric: mine(recent),
    averageFanMetric: Math.round(sumOf(recent) / (byFan(recent).size || 1)),
    leaderBoardData: await leaderboard(work, cheers, whistles),
    cards: stars.map(({ _id, full_name, star_image_path, star_image_name }) => {
      const given = ofStar.get(_id) ?? [];
      const cheerCount = mine(given);
      const image = { image_path: star_image_path, image_name: star_image_name };
      const counts = { cheerCount, cheerCountDisplayValue: cheerCount, totalCheerCount: sumOf(given) };
      return { _id, star_id: _id, name: full_name, ...image, ...counts };
    }),
  };
}
