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

/** The element that readings of a kind count for. Of several, the last one does. */
export const elementFor = <Element extends { readonly wellness_element_name: string }>(
  kind: ReadingKind,
  elements: readonly Element[],
): Element | undefined => {
  const names: readonly string[] = READING_KINDS[kind];
  return elements.findLast(({ wellness_element_name: name }) => names.includes(name));
};

/** The local-storage key of the last value that this device took for an element. */
export const lastValueKey = (elementName: string): string => `${LAST_VALUE}${elementName.replaceAll(' ', '_')}_value`;

/** The local-storage key of the record that this device made last for an element. */
export const lastSentKey = (elementName: string): string => `${LAST_VALUE}${elementName.replaceAll(' ', '_')}_sent`;
