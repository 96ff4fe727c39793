import { lookups } from '../engine/lookups/lookups.ts';
import { words } from './lookup-words.ts';

export default lookups('HEALTH', words, {
  WELLNESS_ELEMENT_TRX_TYPES: ['Manual', 'Automated', 'Imported'],
  WELLNESS_ELEMENT_TYPES: ['Activity', 'Vital signs', 'Sleep', 'Nutrition', 'Body measurements'],
});
