import { expect, test } from 'vitest';
import { linkedMarkup, linkedParts } from './linked-text.ts';

const linksOf = (text: string) => linkedParts(text).flatMap(({ text: shown, href }) => (href ? [[shown, href]] : []));

test.for<[text: string, ...links: [string, string][]]>([
  [
    'See www.ridge.example or mail office@ridge.example.',
    ['www.ridge.example', 'http://www.ridge.example'],
    ['office@ridge.example', 'mailto:office@ridge.example'],
  ],
  [
    'http://www.ridge.example/a?b=1&c=2, and more',
    ['http://www.ridge.example/a?b=1&c=2', 'http://www.ridge.example/a?b=1&c=2'],
  ],
  [
    'https://ridge.example/?to=office@ridge.example',
    ['https://ridge.example/?to=office@ridge.example', 'https://ridge.example/?to=office@ridge.example'],
  ],
  ['Call us:\n+49 4055 5501\nfrom nine', ['+49 4055 5501', 'tel:+4940555501']],
  ['(040) 555-0107', ['(040) 555-0107', 'tel:0405550107']],
  ['Call +49 4055 5501 today'],
  ['12345'],
  ['https://ridge.example(040)5550107', ['https://ridge.example', 'https://ridge.example']],
  [`${'1'.repeat(5000)}x`],
  [''],
])('links in %j', ([text, ...links]) => {
  expect(linksOf(text)).toEqual(links);
  expect(
    linkedParts(text)
      .map((part) => part.text)
      .join(''),
  ).toBe(text);
});

test('what people write stays a text', () => {
  expect(linkedMarkup('<img src=x> & "www.a.org"')).toBe(
    '&lt;img src=x&gt; &amp; &quot;<a href="http://www.a.org" target="_blank" rel="noopener">www.a.org</a>&quot;',
  );
});
