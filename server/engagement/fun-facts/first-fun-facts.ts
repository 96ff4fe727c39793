import { minutesBetween } from '../../../domain/dates/time-window.ts';
import { durationFields, funFact } from '../../../domain/engagement/fun-facts/fun-fact.ts';
import { seed } from '../../engine/seeds/seed.ts';

const FACTS = [
  [
    1,
    -3,
    27,
    'The school bell came from a river steamer',
    'It was cast in 1911 and is still rung by hand on leavers’ day.',
  ],
  [
    1,
    -10,
    20,
    'Our library lends 11,000 books a year',
    'Laid end to end they would reach from the gate to the station.',
  ],
  [
    1,
    14,
    28,
    'The oak on the playing field is older than the school',
    'The Science Club measured it: about 180 years.',
  ],
  [1, -45, -15, 'The first basketball team played in a barn', 'The sports hall was built eleven years later.'],
  [2, -5, 25, 'Herons nest behind the boathouse', 'Three pairs came back this spring.'],
  [3, -5, 25, 'Our largest gear unit weighs as much as six elephants', 'It left Hall 3 through the roof.'],
  [4, -5, 25, 'Every class has planted a maple', 'The oldest now shades the whole sandpit.'],
] as const;

export default seed('fun facts', 32, async ({ addAll, enterprise, daysFromNow }) => {
  await addAll(
    funFact,
    FACTS.map(([id, from, to, funfact, description]) => {
      const [display_start_datetime, display_end_datetime] = [daysFromNow(from, 8), daysFromNow(to, 18)];
      return {
        enterprise: enterprise(id),
        funfact,
        description,
        is_enabled: true,
        display_start_datetime,
        display_end_datetime,
        ...durationFields(minutesBetween(display_start_datetime, display_end_datetime)!),
      };
    }),
  );
});
