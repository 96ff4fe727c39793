import { seed } from '../../../engine/seeds/seed.ts';
import { type HiddenEntries, hideEntries, SCHOOL_PAGES } from './hidden-entries.ts';

interface Unused extends HiddenEntries {
  readonly enterprises: readonly number[];
}

/** A school's members keep no working hours, and a shipyard has no teams. */
const UNUSED: readonly Unused[] = [
  { enterprises: [1, 2, 4], roles: ['ENTERPRISE_END_USER'], menus: ['WORK'] },
  {
    enterprises: [3],
    roles: SCHOOL_PAGES.roles,
    menus: ['SPORTS'],
    pages: [...SCHOOL_PAGES.pages!, 'PUBLIC_EVENTS', 'ANIMAL_SPOTLIGHT', 'LUMORA', 'VANTRO'],
  },
];

export default seed('menus that fit', 25, async ({ enterprise, work }) => {
  for (const { enterprises, ...entries } of UNUSED)
    for (const id of enterprises) await hideEntries(work, enterprise(id), entries);
});
