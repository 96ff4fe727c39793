import { event } from '../../../domain/events/event.ts';
import { promotion } from '../../../domain/events/public/promotion.ts';
import { review } from '../../../domain/events/public/review.ts';
import { facility } from '../../../domain/facilities/sites/facility.ts';
import { seed } from '../../engine/seeds/seed.ts';

const OFFERS: Readonly<Record<string, Readonly<Record<string, string>>>> = {
  'Main hall': {
    'Free tea and coffee': 'The Parents’ Circle serves both in the foyer before every event.',
    'Second-hand uniforms': 'Blazers and sports kit at half price, at the stall by the stage.',
    'Family seats': 'The first three rows are kept for families with small children.',
    'Drama season ticket': 'See all three plays of the year for the price of two.',
  },
  Library: { 'Three books for two': 'At the second-hand table. The takings buy new books.' },
  Gymnasium: { 'Supporters’ scarf': 'A third off on match days.' },
  'Main gate': { 'Lunch for visitors': 'Your visitor’s badge gets you the staff price in the canteen.' },
};
const RATINGS: Readonly<Record<string, readonly number[]>> = {
  'Book week': [5, 4, 5, 4],
  'Reading night': [5, 5, 4, 5, 3, 5],
  'Ridge v Northgate': [4, 5, 4],
};

export default seed('promotions and ratings', 33, async ({ work: { records }, addAll }) => {
  const facilities = await records.find(facility, { path: 'facility_name', is: Object.keys(OFFERS) });
  const events = await records.find(event, { path: 'event_name', is: Object.keys(RATINGS) });
  await addAll(
    promotion,
    facilities.flatMap(({ _id, enterprise, facility_name }) =>
      Object.entries(OFFERS[facility_name]!).map(([promotion_name, description]) => ({
        enterprise,
        facility_id: _id,
        promotion_name,
        description,
        is_enabled: true,
      })),
    ),
  );
  await addAll(
    review,
    events.flatMap(({ _id, enterprise, event_name }) =>
      RATINGS[event_name]!.map((rating, i) => ({ enterprise, event_id: _id, rating, device_id: `demo-${i}` })),
    ),
  );
});
