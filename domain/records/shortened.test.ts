import { expect, it } from 'vitest';
import { excerpt, shortened } from './shortened.ts';

it('shows a text of exactly the limit whole', () => {
  expect([60, 61].map((length) => shortened('a'.repeat(length), 60)?.length)).toEqual([undefined, 59]);
});

it.each([
  ['Short', undefined],
  ['word '.repeat(56), undefined],
  [`${'word '.repeat(54)}https://ridge.example/a/long/address`, 'word '.repeat(54).trim()],
  ['1\n2\n3\n4\n5\n6\n7', '1\n2\n3\n4\n5\n6'],
  ['🏀'.repeat(300), '🏀'.repeat(280)],
])('cuts %j between its words or lines', (text, start) => expect(excerpt(text)).toBe(start));
