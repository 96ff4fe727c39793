import { expect, test } from 'vitest';
import { faultOf, sizeFigure, withoutTags } from './comment-rules.ts';

const picture = (size: number, name = 'goal.png') => ({ text: '', picture: { name, size } });

test.for([
  [{ text: '  \n' }, 'empty'],
  [{ text: '', keepsPicture: true }, undefined],
  [picture(16_000 * 1024), undefined],
  [picture(20_000_000), 'size'],
  [picture(1, 'a'.repeat(50)), undefined],
  [picture(1, 'a'.repeat(51)), 'name'],
] as const)('the draft %j has the fault %s', ([draft, fault]) => expect(faultOf(draft)).toBe(fault));

test('sizes step up a unit above 900', () =>
  expect([900, 901, 1_000_000, 20_000_000].map(sizeFigure)).toEqual(['900 B', '0.88 KB', '0.95 MB', '19.07 MB']));

test('markup is removed, and signs that only look like it stay', () =>
  expect(withoutTags('<b>Yes</b> <3, a<b <img src=x>and <https://example.org>')).toBe(
    'Yes <3, a<b and <https://example.org>',
  ));
