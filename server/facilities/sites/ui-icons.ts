import { uiIcon } from '../../../domain/facilities/sites/ui-icon.ts';
import { badRequest } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import { seed } from '../../engine/seeds/seed.ts';
import type { Work } from '../../engine/work.ts';

export const ICONS: Readonly<Record<string, string>> = {
  'fa-wheelchair': 'Accessible',
  'fa-paw': 'Animals',
  'fa-palette': 'Art',
  'fa-basketball': 'Basketball',
  'fa-bed': 'Bedroom',
  'fa-bicycle': 'Bicycles',
  'fa-building': 'Building',
  'fa-bus': 'Bus stop',
  'fa-mug-saucer': 'Café',
  'fa-chalkboard-user': 'Classroom',
  'fa-computer': 'Computers',
  'fa-chair': 'Desk',
  'fa-utensils': 'Dining',
  'fa-glass-water': 'Drinking water',
  'fa-door-open': 'Entrance',
  'fa-landmark': 'Exhibition',
  'fa-fire-extinguisher': 'Fire safety',
  'fa-kit-medical': 'First aid',
  'fa-layer-group': 'Floor',
  'fa-futbol': 'Football',
  'fa-tree': 'Garden',
  'fa-torii-gate': 'Gate',
  'fa-dumbbell': 'Gym',
  'fa-masks-theater': 'Hall',
  'fa-circle-info': 'Information',
  'fa-tablet-screen-button': 'Kiosk',
  'fa-flask': 'Laboratory',
  'fa-book': 'Library',
  'fa-elevator': 'Lift',
  'fa-couch': 'Lounge',
  'fa-people-group': 'Meeting',
  'fa-music': 'Music',
  'fa-briefcase': 'Office',
  'fa-square-parking': 'Parking',
  'fa-print': 'Printer',
  'fa-restroom': 'Restroom',
  'fa-person-running': 'Running',
  'fa-store': 'Shop',
  'fa-stairs': 'Stairs',
  'fa-person-swimming': 'Swimming',
  'fa-ticket': 'Tickets',
  'fa-warehouse': 'Warehouse',
  'fa-screwdriver-wrench': 'Workshop',
};

/** An icon's name ends up among style classes, so it must be one of the catalogue. */
export async function iconNamed(work: Work, name: string) {
  const icon = await work.records.first(uiIcon, { path: 'icon_name', is: name });
  if (icon?.icon_name !== name) throw badRequest('Not an icon');
  return icon;
}

export default [
  collection(uiIcon, {
    scope: 'platform',
    access: { pick: 'members', write: 'nobody' },
    pick: { fields: ['icon_name'] },
  }),
  seed('icons', 15, async ({ addAll, enterprise }) => {
    await addAll(
      uiIcon,
      Object.entries(ICONS).map(([icon_name, icon_display_name]) => ({
        enterprise: enterprise(0),
        icon_name,
        icon_display_name,
      })),
    );
  }),
];
