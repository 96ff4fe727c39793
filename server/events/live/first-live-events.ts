import { event } from '../../../domain/events/event.ts';
import { sport } from '../../../domain/sports/teams/sport.ts';
import { DEMO_ENTERPRISES } from '../../admin/tenants/demo-enterprises.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { demoCommunity } from '../../social/index.ts';
import type { EventStory } from '../event-stories.ts';
import { eventOf } from '../first-events.ts';

const match = { hour: 11, hours: 2, seats: 180, by: 'ridge.coach', scene: 'match', people: {} } as const;
const MATCHES: EventStory[] = [
  { ...match, name: 'Ridge v Northgate', about: 'The opening game of the league.', days: -6, place: 'Gymnasium' },
  {
    ...match,
    name: 'Ridge v Lakeside',
    about: 'The derby. Doors open half an hour before tip-off.',
    days: 4,
    place: 'Gymnasium',
  },
  {
    ...match,
    name: 'Westfield v Ridge',
    about: 'Our first away game. The supporters’ bus leaves from the main gate.',
    days: 15,
    venue: 'Westfield Sports Centre',
    street: '8 Stadium Road',
  },
];

export default seed('league games', 32, async (seeding) => {
  const { work, addAll } = seeding;
  const ridge = DEMO_ENTERPRISES.find(({ id }) => id === 1)!;
  const cast = await demoCommunity(work, ridge.id);
  const basketball = (await work.records.first(sport, { path: 'display_name', is: 'Basketball' }))!;
  const tournament = { tournament_id: await work.records.nextId(), tournament_name: 'Inter-school league' };
  const games = [];
  for (const story of MATCHES)
    games.push({
      ...(await eventOf(story, ridge, cast, seeding)),
      tournament,
      iot_event_name: story.name,
      sport_id: basketball._id,
      sport_name: basketball.display_name,
    });
  await addAll(event, games);
});
