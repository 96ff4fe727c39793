/*
 * Checks that filledMarkup fills placeholders in the text between tags, escaped, and leaves those
 * within a tag as they were written.
 */
import { expect, it } from 'vitest';
import { filledMarkup, type WriteFigure } from './filled-markup.ts';

const write: WriteFigure = (figure, maximumFractionDigits) => figure.toLocaleString('en', { maximumFractionDigits });

it('fills every placeholder, and lets no cell become markup', () => {
  // "constructor" is not a key of the row itself, so it reads as "--" like a null, while 0 is
  // written as a figure.
  const row = { sum: 1234.567, name: '"><img>', none: null, zero: 0 };
  expect(filledMarkup('{{ sum }} {{name}} {{none}} {{zero}}{{zero}} {{constructor}}', row, write)).toBe(
    '1,234.57 &#34;&#62;&#60;img&#62; -- 00 --',
  );
});

it.each([
  '<img src="//far.example/{{pay}}">',
  '<img title=">" src=//far.example/{{pay}}>',
  '<img a=b=" src=">//far.example/{{pay}}">',
  "<p style='background: url(//far.example/{{pay}})'>",
  '<{{tag}}{{pay}}>',
])('puts no cell into an address: %s', (markup) => {
  // Both placeholders here stand in plain text and get filled. The tag added after it is kept
  // whole or stops the matching.
  const before = '<b class=big id="a">{{pay}}</b> < 5<br/><!-- note -->{{pay}}';
  expect(filledMarkup(before + markup, { pay: 77, tag: 'img src=//far.example/' }, write)).toBe(
    before.replaceAll('{{pay}}', '77') + markup,
  );
});
