import { expect, test } from 'vitest';
import { cleanMarkup } from './clean-markup.ts';

test.for([
  ['Fish & chips', 'Fish & chips'],
  ['<p>One<br />two</p><UL><li>three</li></UL>', '<p>One<br />two</p><UL><li>three</li></UL>'],
  ['<p>a<script>steal()</script></p>', '<p>a</p>'],
  ['<p>a</p><script', '<p>a</p>'],
  ['<img src=x onerror=steal()>', '<img src="x">'],
  ['<b/onclick=steal()>a</b>', '<b>a</b>'],
  ['<a href="javascript:steal()">a</a>', '<a>a</a>'],
  ['<a href="https://example.org">a</a>', '<a href="https://example.org">a</a>'],
  ['<svg><style><b>a</b></style></svg>', '<b>a</b>'],
  ['<p\n>a<iframe src=x></iframe>', '<p>a</p>'],
])('%s becomes %s', async ([markup, expected]) => {
  expect(await cleanMarkup(markup)).toBe(expected);
});

test('markup that would take hours is refused, and the next one is cleaned', async () => {
  const [crafted, next] = [cleanMarkup('<x>a</x>'.repeat(200_000)), cleanMarkup('<x>a</x>')];
  await expect(crafted).rejects.toThrow('too complex');
  expect(await next).toBe('a');
});
