import type { FirstLookups } from './first-code.ts';

export const healthLookups: FirstLookups = {
  WELLNESS_ELEMENT_TRX_TYPES: ['Manual', 'Automated', 'Imported'],
  WELLNESS_ELEMENT_TYPES: ['Activity', 'Vital signs', 'Sleep', 'Nutrition', 'Body measurements'],
};
