import { flag, group, number } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { TenantRecord } from '../records/references.ts';
import { measuredElement, type WellnessElementRef } from './wellness-element.ts';

/** Whether an enterprise measures an element, and how often devices send its readings. */
export interface WellnessElementSetting extends TenantRecord {
  wellness_element: WellnessElementRef;
  settings: { data_sync_frequency_in_sec?: number };
  is_enabled: boolean;
}

const A_DAY = 86_400;

export const wellnessElementSetting = core<WellnessElementSetting>({
  path: 'wellnesselementconfigurations',
  display: 'wellness_element.wellness_element_name',
  search: ['wellness_element.wellness_element_name', 'wellness_element.wellness_element_short_name'],
  page: 'WELLNESS_ELEMENT_SETTINGS',
  fields: {
    wellness_element: measuredElement,
    settings: group(),
    'settings.data_sync_frequency_in_sec': number({ min: 1, max: A_DAY }),
    is_enabled: flag(true),
  },
  unique: [['wellness_element.wellness_element_id']],
});
