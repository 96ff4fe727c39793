import { expect, it } from 'vitest';
import { filledMarkup } from './filled-markup.ts';

it('fills every placeholder, and lets no cell become markup', () => {
  const row = { sum: 1234.567, name: '"><img>', none: null, zero: 0 };
  expect(filledMarkup('{{ sum }} {{name}} {{none}} {{zero}}{{zero}} {{constructor}}', row, 'en')).toBe(
    '1,234.57 &#34;&#62;&#60;img&#62; -- 00 --',
  );
});
