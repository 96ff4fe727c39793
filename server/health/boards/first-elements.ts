/*
 * Seeds the CLAPS and WAVES elements for `enterprise(0)`, both enabled activities that are
 * measured by count, so that settings and readings can refer to them like other wellness elements.
 */
import { wellnessElement } from '../../../domain/health/wellness-element.ts';
import { seed } from '../../engine/seeds/seed.ts';

export default seed('claps and waves of the live boards', 15, async ({ addAll, enterprise, lookup }) => {
  await addAll(
    wellnessElement,
    ['CLAPS', 'WAVES'].map((name) => ({
      enterprise: enterprise(0),
      wellness_element_name: name,
      wellness_element_short_name: name.toLowerCase(),
      wellness_element_code: name,
      wellness_element_type: lookup('WELLNESS_ELEMENT_TYPES', 'ACTIVITY'),
      unit_of_measure: 'count',
      is_enabled: true,
    })),
  );
});
