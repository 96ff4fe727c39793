/*
 * Pins down which rows placesOf turns into positions, and which HTML framedAddress accepts as a
 * lone frame.
 */
import { expect, it } from 'vitest';
import { placesOf } from './places.ts';
import { framedAddress } from './widget-markers.ts';

it('finds places in one column or two, and leaves out rows without a position', () => {
  // Pool shows that 0 is a coordinate and not a gap. Turned begins with -122.25, which can't be a
  // latitude, so the row is dropped rather than swapped round.
  const rows = [
    { name: 'Hall', a: '37.5, -122.25', b: null },
    { name: 'Pool', a: 0, b: 8 },
    { name: 'Online', a: null, b: 8 },
    { name: 'Turned', a: '-122.25, 37.5', b: null },
  ];
  expect(placesOf(['name', 'a', 'b'], rows)).toEqual([
    { label: 'Hall', position: [37.5, -122.25] },
    { label: 'Pool', position: [0, 8] },
  ]);
});

it.each([
  [
    '<iframe width="560" src="https://example.org/a?b=1&amp;c=2" allowfullscreen></iframe>',
    'https://example.org/a?b=1&c=2',
  ],
  ['<iframe src="javascript:alert(1)"></iframe>', undefined],
  ['<iframe src="/admin"></iframe>', undefined],
  ['<p>Look</p><iframe src="https://example.org/"></iframe>', undefined],
])('frames %s as %s', (html, address) => {
  expect(framedAddress(html)).toBe(address);
});
