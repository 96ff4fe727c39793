import { flag, lookup, text } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../records/references.ts';

/** One kind of measurement, such as a heart rate or a count of whistles. */
export interface WellnessElement extends TenantRecord {
  wellness_element_name: string;
  wellness_element_short_name: string;
  wellness_element_code: string;
  wellness_element_type: LookupRef;
  unit_of_measure: string;
  is_enabled: boolean;
}

export const [CHEERS, WHISTLES] = ['CHEERS', 'WHISTLES'];

export const wellnessElement = core<WellnessElement>({
  path: 'wellnesselements',
  display: 'wellness_element_name',
  fields: {
    wellness_element_name: text({ required: true, max: 80 }),
    wellness_element_short_name: text({ required: true, max: 40 }),
    wellness_element_type: lookup('WELLNESS_ELEMENT_TYPES', { required: true }),
    unit_of_measure: text({ required: true, max: 40 }),
    is_enabled: flag(true),
  },
});
