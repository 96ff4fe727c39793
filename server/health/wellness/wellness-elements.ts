import {
  CHEERS,
  COUNTED_BY_BOARDS,
  elementCodeOf,
  wellnessElement,
  WHISTLES,
} from '../../../domain/health/wellness-element.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Filter } from '../../engine/records/hooks.ts';
import { seed } from '../../engine/seeds/seed.ts';
import type { SeedWork } from '../../engine/seeds/seed.ts';
import { elementsOff } from './elements-off.ts';

/** Name, short name, type, unit and what it says. */
type FirstElement = readonly [name: string, short: string, type: string, unit: string, description: string];

const MEASURED: readonly FirstElement[] = [
  ['Heart Rate', 'HR', 'VITAL_SIGNS', 'bpm', 'Heartbeats per minute, from a wearable or the camera.'],
  ['Blood Pressure', 'BP', 'VITAL_SIGNS', 'mmHg', 'Systolic and diastolic pressure, from a cuff.'],
  ['Steps', 'Steps', 'ACTIVITY', 'steps', 'Steps walked or run in a day.'],
  ['Distance Covered', 'Distance', 'ACTIVITY', 'km', 'The way covered on foot in a day.'],
  ['Calories', 'Calories', 'ACTIVITY', 'kcal', 'Energy burned in a day.'],
];

const addElements = ({ addAll, enterprise, lookup }: SeedWork, elements: readonly FirstElement[]) =>
  addAll(
    wellnessElement,
    elements.map(([name, short, type, unit_of_measure, description]) => ({
      enterprise: enterprise(0),
      wellness_element_name: name,
      wellness_element_short_name: short,
      wellness_element_code: elementCodeOf(name),
      wellness_element_type: lookup('WELLNESS_ELEMENT_TYPES', type),
      unit_of_measure,
      description,
      is_enabled: true,
    })),
  );

/** Without those that the enterprise has switched off. */
async function measured({ work, request: { query } }: Filter) {
  const off = await elementsOff(
    work,
    Number(query['enterprise.enterprise_id'] ?? work.caller.enterprise.enterprise_id),
  );
  return { not: { path: '_id', is: off.map(({ _id }) => _id) } };
}

export default [
  collection(wellnessElement, {
    scope: 'shared',
    // Devices and boards look up what they record.
    access: { read: 'external', remove: 'nobody' },
    pick: { fields: ['wellness_element_short_name', 'wellness_element_type', 'unit_of_measure'] },
    sort: '_id$1',
    filters: {
      measured,
      byHand: async (asked) => ({
        all: [await measured(asked), { not: { path: 'wellness_element_name', is: COUNTED_BY_BOARDS } }],
      }),
    },
    beforeWrite({ draft, before }) {
      if (!before) draft.wellness_element_code = elementCodeOf(draft.wellness_element_name!);
    },
  }),
  seed('elements of the live boards', 15, async (seeding) => {
    await addElements(seeding, [
      [WHISTLES, 'whistles', 'ACTIVITY', 'count', 'Whistles that fans earn and blow at an event.'],
      [CHEERS, 'cheers', 'ACTIVITY', 'count', 'Cheers for the stars of an event.'],
    ]);
  }),
  seed('elements of wearables', 15, async (seeding) => {
    await addElements(seeding, MEASURED);
  }),
];
