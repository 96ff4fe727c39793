/** The names of the wellness elements that readings of a kind count for. */
export const READING_KINDS = {
  steps: ['Steps', 'steps'],
  distance: ['Distance Covered', 'distance'],
  calories: ['Calories', 'calories'],
  HR: ['Heart Rate'],
  BPM: ['Blood Pressure'],
} as const satisfies Record<string, readonly string[]>;

export type ReadingKind = keyof typeof READING_KINDS;

export const LAST_VALUE = 'wellness_element_';

/** The local-storage key of the last value that this device took for an element. */
export const lastValueKey = (elementName: string): string => `${LAST_VALUE}${elementName.replaceAll(' ', '_')}_value`;
