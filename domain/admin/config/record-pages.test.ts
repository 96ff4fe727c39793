import { expect, test } from 'vitest';
import type { MenuItem } from './menu.ts';
import { entryOfPage, recordPath } from './record-pages.ts';

test.each([
  ['/facilities/id/reservations', '/facilities/42/reservations'],
  ['/videos/id/id', '/videos/42/id'],
  ['/grids/:id/list', '/grids/42/list'],
  ['/videos/guides', '/videos/guides'],
])('the record takes the place of its placeholder: %s', (path, expected) => {
  expect(recordPath(path, 42)).toBe(expected);
});

test('a page finds its menu entry, also when it was opened by a link', () => {
  const menu = (_id: number, ...pages: string[]) =>
    ({
      _id,
      submenu: pages.map((page_name, i) => ({ submenu_id: i + 1, submenu_page: { page_name } })),
    }) as unknown as MenuItem;
  const menus = [menu(1, 'EVENTS', 'FACILITIES'), menu(2, 'TEAMS', 'FACILITIES')];
  const found = (...place: [string | number, string | number, string]) => {
    const { menu: in_, entry } = entryOfPage(menus, ...place) ?? {};
    return [in_?._id, entry?.submenu_id];
  };
  expect(found('2', '2', 'FACILITIES')).toEqual([2, 2]);
  expect(found('', '', 'FACILITIES')).toEqual([1, 2]);
  // A link from the events' entry must not offer an event's pages for a team.
  expect(found('1', '1', 'TEAMS')).toEqual([2, 1]);
  expect(found('', '', 'STARS')).toEqual([undefined, undefined]);
});
