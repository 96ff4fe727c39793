import { wellnessElementSetting } from '../../../domain/health/wellness-element-setting.ts';
import { collection } from '../../engine/records/collection.ts';

export default collection(wellnessElementSetting, {
  // Everybody's devices follow them.
  access: { read: 'external', remove: 'nobody' },
  // An element has one setting: adding it again changes that.
  upsertBy: ['wellness_element.wellness_element_id'],
  sort: 'wellness_element.wellness_element_name$1',
});
