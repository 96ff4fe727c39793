import { expect, test } from 'vitest';
import { TextParser } from './text-parser.ts';

test.each([
  [{ count: 1 }, '1 open seat'],
  [{ count: '1' }, '1 open seat'],
  [{ count: 0 }, '0 open seats'],
  [{ count: 21 }, '21 open seats'],
])('a word goes with its number: %j', (values, text) => {
  expect(new TextParser().interpolate('{{count}} {{ count|open seat|open seats }}', values)).toBe(text);
});
