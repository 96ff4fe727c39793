import { flag, lookup, reference, text } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../records/references.ts';

/** One kind of measurement, such as a heart rate or a count of whistles. */
export interface WellnessElement extends TenantRecord {
  /** Devices and boards find an element by its name, so it never changes. */
  wellness_element_name: string;
  wellness_element_short_name: string;
  wellness_element_code: string;
  wellness_element_type: LookupRef;
  unit_of_measure: string;
  description?: string;
  is_enabled: boolean;
}

/** The elements that live boards count and devices measure, by name. */
export const [CHEERS, WHISTLES, CLAPS, WAVES] = ['CHEERS', 'WHISTLES', 'CLAPS', 'WAVES'];
export const HEART_RATE = 'Heart Rate';
/** Everybody sees them on the boards, so only the boards' server counts them. */
export const COUNTED_BY_SERVER: readonly string[] = [CHEERS!, CLAPS!, WAVES!];
/** Nobody enters or corrects these by hand: fans' apps keep the whistles. */
export const COUNTED_BY_BOARDS: readonly string[] = [...COUNTED_BY_SERVER, WHISTLES!];

/** "Heart Rate" becomes "HEART_RATE". */
export const elementCodeOf = (name: string): string => name.toUpperCase().replace(/\s/g, '_');

/** The group of the app's texts that has what the platform's own elements say. */
export const ELEMENT_TEXTS = 'WELLNESS';
const own = { texts: ELEMENT_TEXTS } as const;

export const wellnessElement = core<WellnessElement>({
  path: 'wellnesselements',
  display: 'wellness_element_name',
  search: ['wellness_element_name', 'wellness_element_short_name'],
  page: 'WELLNESS_ELEMENTS',
  fields: {
    wellness_element_name: text({ ...own, required: true, fixed: 'kept', max: 80 }),
    wellness_element_short_name: text({ ...own, required: true, max: 40 }),
    unit_of_measure: text({ ...own, required: true, max: 40 }),
    wellness_element_type: lookup('WELLNESS_ELEMENT_TYPES', { required: true }),
    wellness_element_code: text({ owned: true }),
    description: text({ ...own, max: 1000 }),
    is_enabled: flag(true),
  },
  unique: [['wellness_element_name']],
  perEnterprise: ['is_enabled'],
});

const COPIED = [
  'wellness_element_name',
  'wellness_element_short_name',
  'wellness_element_type',
  'unit_of_measure',
] as const;

export type WellnessElementRef = { wellness_element_id: number } & Pick<WellnessElement, (typeof COPIED)[number]>;

/** An element, as readings and settings name it. */
export const measuredElement = reference('wellnesselements', {
  ...own,
  id: 'wellness_element_id',
  copy: COPIED,
  required: true,
});
