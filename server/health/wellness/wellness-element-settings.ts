import { wellnessElementSetting } from '../../../domain/health/wellness-element-setting.ts';
import { collection } from '../../engine/records/collection.ts';

export default collection(wellnessElementSetting, {
  // Everybody's devices follow them.
  access: { read: 'external', remove: 'nobody' },
  sort: 'wellness_element.wellness_element_name$1',
});
