import { expect, test } from 'vitest';
import { contentIn, type CustomScreenContent, nameIn, staticContentOf } from './custom-screen-content.ts';

const spanish = { language_id: 3, language_name: 'SPANISH', language_code: 'sp' };
const page = {
  _id: 5,
  content_page_display_name: 'Library',
  content_page_description: '<p>Books</p>',
  block_details: [
    { block_id: 1, block_name: 'Borrowing', block_description: 'Five books', display_sequence: '10' },
    { block_id: 2, block_name: 'Hours', block_description: 'All day', display_sequence: 9 },
  ],
  language_translations: [
    { language: spanish, is_enabled: true, block_id: '', display_name: 'Biblioteca' },
    { language: spanish, is_enabled: true, block_id: 2, display_name: 'Horario', description: 'Todo el día' },
    { language: spanish, is_enabled: false, block_id: 1, display_name: 'Préstamo' },
  ],
} as unknown as CustomScreenContent;

test('a page in a language: what is not translated, or not in use, stays as it was written', () => {
  expect(contentIn(page, 'sp')).toMatchObject({
    content_page_display_name: 'Biblioteca',
    content_page_description: '<p>Books</p>',
    block_details: [
      { block_name: 'Horario', block_description: 'Todo el día' },
      { block_name: 'Borrowing', block_description: 'Five books' },
    ],
  });
  expect(staticContentOf(page).display_Name).toEqual({ en: 'Library', hd: 'Library', sp: 'Biblioteca', te: 'Library' });
});

test('names per language, or one for all', () => {
  const names = { en: 'Library', sp: 'Biblioteca' };
  expect([nameIn(names, 'sp'), nameIn(names, 'hd'), nameIn('Library', 'sp')]).toEqual([
    'Biblioteca',
    'Library',
    'Library',
  ]);
});
