import { expect, test } from 'vitest';
import { isSameTranslation, nextSubmenuId, possibleParents } from './menu-editing.ts';
import type { MenuTranslationEntry, SubmenuItem } from './menu.ts';

test.for<[number[], number]>([
  [[], 1],
  [[9, 4], 5],
  [[8, 7], 9],
])('after the ids %j comes %i', ([ids, next]) => {
  expect(nextSubmenuId(ids.map((submenu_id) => ({ submenu_id })))).toBe(next);
});

test('an entry hangs neither below itself nor below its children', () => {
  const entries = [[1], [2, 1], [3, 2], [4]].map(([submenu_id, parent]) => ({
    submenu_id,
    parent_submenu_id: parent ?? '',
  }));
  expect(possibleParents(entries as SubmenuItem[], 1).map(({ submenu_id }) => submenu_id)).toEqual([3, 4]);
});

const language = (language_id: number) => ({ language_id, language_name: '', language_code: '' });

test.for<[string, Partial<MenuTranslationEntry>, Partial<MenuTranslationEntry>, boolean]>([
  ['the menu twice', {}, { submenu_page_id: '', dropdown_menu_id: null }, true],
  ['the menu after it was renamed', {}, { main_menu: 'Games' }, false],
  [
    'a sub-menu twice, whatever the menu was called',
    { submenu_page_id: 7 },
    { submenu_page_id: 7, main_menu: 'Games' },
    true,
  ],
  ['a sub-menu in two languages', { submenu_page_id: 7 }, { submenu_page_id: 7, language: language(3) }, false],
  ['a sub-menu and its drop-down', { submenu_page_id: 7 }, { submenu_page_id: 7, dropdown_menu_id: 8 }, false],
  ['the menu and a sub-menu', {}, { submenu_page_id: 7 }, false],
])('translations of %s', ([, a, b, isSame]) => {
  const common = { language: language(2), main_menu: 'Sports' };
  expect(isSameTranslation({ ...common, ...a }, { ...common, ...b })).toBe(isSame);
});
