import { expect, test } from 'vitest';
import { TextParser } from './text-parser.ts';

test('a word goes with the type of the enterprise', () => {
  const text = 'Your {{enterprise|SCHOOLS=school|CLUBS=club|organisation}}';
  const shown = ['CLUBS', 'NON_PROFITS', undefined].map((enterprise) =>
    new TextParser().interpolate(text, { enterprise }),
  );
  expect(shown).toEqual(['Your club', 'Your organisation', 'Your organisation']);
});

test.each([
  [{ count: 1 }, '1 open seat'],
  [{ count: '1' }, '1 open seat'],
  [{ count: 0 }, '0 open seats'],
  [{ count: 21 }, '21 open seats'],
])('a word goes with its number: %j', (values, text) => {
  expect(new TextParser().interpolate('{{count}} {{ count|open seat|open seats }}', values)).toBe(text);
});
