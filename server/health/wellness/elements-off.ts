import { isMeasured, wellnessElementSetting } from '../../../domain/health/wellness-element-setting.ts';
import { wellnessElement } from '../../../domain/health/wellness-element.ts';
import { sharedWithDisabled } from '../../engine/records/shared-records.ts';
import type { Work } from '../../engine/work.ts';

/** The elements that an enterprise doesn't measure. */
export async function elementsOff({ records }: Work, enterpriseId: number) {
  const own = { path: 'enterprise.enterprise_id', is: enterpriseId };
  const settings = await records.find(wellnessElementSetting, own);
  return (await sharedWithDisabled(records, wellnessElement, enterpriseId)).filter((one) => !isMeasured(one, settings));
}
