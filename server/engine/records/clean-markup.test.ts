import { expect, test } from 'vitest';
import { cleanMarkup, MarkupOfTransaction } from './clean-markup.ts';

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

const inAddress = (drawing: string) => `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="">${drawing}</svg>`)}`;
const [star, endless] = [inAddress('<path/>'), inAddress('<g id="a"><use href="#a"/></g>')];

test.for<[name: string, markup: (address: string) => string]>([
  ['a picture', (address) => `<img src="${address}">`],
  ['a background', (address) => `<p style="background: url('${address}')">a</p>`],
])('%s in the markup itself may be a drawing, unless it would hang the page', async ([, markup]) => {
  expect(await cleanMarkup(markup(star))).toBe(markup(star));
  await expect(cleanMarkup(markup(endless))).rejects.toMatchObject({ body: { text: 'REFUSALS.PICTURE_TOO_LARGE' } });
});

test('a transaction that meets markup runs again with the clean texts, and no longer waits for them', async () => {
  const markup = new MarkupOfTransaction();
  const runs: string[][] = [];
  const run = () =>
    markup.within(async () => {
      runs.push(await Promise.all(['<x>a</x>', '<b>b</b>', '<i id=1>c</i>'].map(cleanMarkup)));
    });
  await expect(run()).rejects.toThrow('not clean yet');
  expect(await markup.clean()).toBe(true);
  await run();
  expect(runs).toEqual([
    ['', '<b>b</b>', ''],
    ['a', '<b>b</b>', '<i id="1">c</i>'],
  ]);
  expect(await markup.clean()).toBe(false);
});
