import { review } from '../../../domain/events/public/review.ts';
import { facility } from '../../../domain/facilities/sites/facility.ts';
import { seed } from '../../engine/seeds/seed.ts';

const RATINGS: Readonly<Record<string, readonly number[]>> = {
  'Main hall': [4, 5, 4, 4, 5],
  Library: [5, 5, 4, 5, 5, 4, 5],
  Gymnasium: [4, 3, 4, 5],
  Cafeteria: [3, 4, 3, 4, 4, 5],
  Canteen: [4, 4, 5, 3],
  Auditorium: [5, 4],
};

export default seed('facility ratings', 33, async ({ work: { records }, addAll }) => {
  const places = await records.find(facility, { path: 'facility_name', is: Object.keys(RATINGS) });
  await addAll(
    review,
    places.flatMap(({ _id, enterprise, facility_name }) =>
      RATINGS[facility_name]!.map((rating, i) => ({ enterprise, facility_id: _id, rating, device_id: `demo-${i}` })),
    ),
  );
});
