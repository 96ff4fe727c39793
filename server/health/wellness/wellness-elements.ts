import { CHEERS, wellnessElement, WHISTLES } from '../../../domain/health/wellness-element.ts';
import { collection } from '../../engine/records/collection.ts';
import { seed } from '../../engine/seeds/seed.ts';

export default [
  collection(wellnessElement, {
    scope: 'platform',
    access: { read: 'external', write: 'nobody' },
    pick: { fields: ['wellness_element_short_name', 'wellness_element_type', 'unit_of_measure'] },
  }),
  seed('elements of the live boards', 15, async ({ addAll, enterprise, lookup }) => {
    await addAll(
      wellnessElement,
      [WHISTLES, CHEERS].map((name) => ({
        enterprise: enterprise(0),
        wellness_element_name: name,
        wellness_element_short_name: name.toLowerCase(),
        wellness_element_code: name,
        wellness_element_type: lookup('WELLNESS_ELEMENT_TYPES', 'ACTIVITY'),
        unit_of_measure: 'count',
        is_enabled: true,
      })),
    );
  }),
];
