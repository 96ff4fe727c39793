import { flag, number, object } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { TenantRecord } from '../records/references.ts';
import { measuredElement, type WellnessElement, type WellnessElementRef } from './wellness-element.ts';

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
    settings: object(),
    'settings.data_sync_frequency_in_sec': number({ min: 1, max: A_DAY }),
    is_enabled: flag(true),
  },
  unique: [['wellness_element.wellness_element_id']],
});

type Element = Pick<WellnessElement, '_id' | 'is_enabled'>;
type Setting = Pick<WellnessElementSetting, 'wellness_element' | 'settings' | 'is_enabled'>;

const settingOf = ({ _id }: Element, settings: readonly Setting[]) =>
  settings.find(({ wellness_element }) => wellness_element.wellness_element_id === _id);

/** An enterprise measures each element that it hasn't switched off, be it the element or its setting. */
export const isMeasured = (element: Element, settings: readonly Setting[]): boolean =>
  element.is_enabled !== false && settingOf(element, settings)?.is_enabled !== false;

/** In milliseconds; none when the enterprise has set none. */
export const intervalOf = (element: Element, settings: readonly Setting[]): number =>
  1000 * (settingOf(element, settings)?.settings?.data_sync_frequency_in_sec ?? 0);
