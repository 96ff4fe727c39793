/*
 * Seeds sample readings for enterprise 1 at the matches that are running at the work's time. It
 * loads the matches, teams, fans, stars and elements first, then writes for each match and fan one
 * row of cheers for each star, and rows for whistles, claps, waves and sometimes a heart rate. The
 * values come from the positions in these lists and not from chance, so the same records give the
 * same figures.
 */
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { event } from '../../../domain/events/event.ts';
import { mostRewards } from '../../../domain/health/boards/fan-metric.ts';
import {
  CHEERS,
  CLAPS,
  HEART_RATE,
  WAVES,
  wellnessElement,
  WHISTLES,
  type WellnessElementRef,
} from '../../../domain/health/wellness-element.ts';
import { wellnessTransaction } from '../../../domain/health/wellness-transaction.ts';
import { referenceTo } from '../../../domain/records/reference-values.ts';
import { star } from '../../../domain/social/profiles/star.ts';
import { eventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import { seed } from '../../engine/seeds/seed.ts';

/** What Ridge School's fans have done so far at the matches that run at the first start. */
export default seed('cheers at the running matches', 91, async ({ addAll, enterprise, work }) => {
  const ofRidge = { path: 'enterprise.enterprise_id', is: 1 };
  const now = work.now.toISOString();
  const running = {
    all: [
      ofRidge,
      { path: 'tournament.tournament_name', contains: '' },
      { path: 'start_datetime', to: now },
      { path: 'end_datetime', from: now },
    ],
  };
  const matches = await work.records.find(event, running);
  // The order by id fixes which team a fan lands in below.
  const entered = await work.records.find(eventParticipant, ofRidge, { sort: '_id$1' });
  const enabled = { all: [ofRidge, { path: 'is_enabled', is: true }] };
  const fans = await work.records.find(userProfile, enabled, { sort: '_id$-1', limit: 7 });
  const stars = await work.records.find(star, { all: [ofRidge, { path: 'status.lookup_name', is: 'ACTIVE' }] });
  const elements = await work.records.find(wellnessElement);
  // The first `!` inside relies on elements of all five names being stored already, CLAPS and
  // WAVES among them.
  const elementCalled = (name: string): WellnessElementRef =>
    referenceTo(
      wellnessTransaction.fields!.wellness_element,
      elements.find((one) => one.wellness_element_name === name)!,
    );

  await addAll(
    wellnessTransaction,
    matches.flatMap((match, m) => {
      const teams = entered.filter(({ iot_event }) => iot_event.iot_event_id === match._id).map(({ team }) => team);
      return fans.flatMap((fan, i) => {
        // Fans go to teams in pairs: with two teams, fans 0 and 1 join the first, 2 and 3 the
        // second, 4 and 5 the first again. Without teams the remainder is NaN, `side` is undefined
        // and `object` gets no team.
        const side = teams[Math.floor(i / 2) % teams.length];
        const common = {
          enterprise: enterprise(1),
          user_profile_id: fan._id,
          f_name: fan.f_name,
          l_name: fan.l_name,
          captured_time: match.start_datetime,
        };
        const object = {
          enterprise: enterprise(1),
          iot_event: { iot_event_id: match._id, iot_event_name: match.event_name },
          tournament: match.tournament,
          ...(side && { team: { team_id: side.team_id, team_name: side.team_name } }),
        };
        // Gives 5 to 45 cheers for each star. For the first match and fan, the first star gets 5 +
        // 42 % 41 = 6 and the second 5 + 56 % 41 = 20.
        const cheers = stars.map((_, j) => 5 + (((i + 2 + m) * (j + 3) * 7) % 41));
        const total = cheers.reduce((sum, count) => sum + count, 0);
        // Rewards are derived from the fan's cheers, so the samples keep to the limit that
        // `mostRewards` sets.
        const whistles = mostRewards('WHISTLES', total);
        // Only fans at even positions share a heart rate: 88, 102, 116 and 130 for seven fans. As
        // fans join teams in pairs, each pair has one who shares. Claps never fall below 1.
        const counts = [
          { element: WHISTLES, value: whistles, secondary_value: Math.max(0, whistles - (i % 3)) },
          { element: CLAPS, value: Math.max(1, mostRewards('CLAPS', total) - i) },
          { element: WAVES, value: mostRewards('WAVES', total) },
          ...(i % 2 ? [] : [{ element: HEART_RATE, value: 88 + i * 7 }]),
        ];
        // Only the rows of cheers name a star; the other kinds count for the match as a whole.
        return [
          ...cheers.map((value, j) => ({
            ...common,
            object: { ...object, star_profile: { star_profile_id: stars[j]!._id } },
            wellness_element: elementCalled(CHEERS),
            value,
          })),
          ...counts.map(({ element, ...reading }) => ({
            ...common,
            object,
            wellness_element: elementCalled(element),
            ...reading,
          })),
        ];
      });
    }),
  );
});
