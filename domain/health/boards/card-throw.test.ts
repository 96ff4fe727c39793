/*
 * Checks from what distance a dragged card flies out, and the exact CSS transforms of dragged and
 * thrown cards.
 */
import { expect, it } from 'vitest';
import { draggedTransform, thrown } from './card-throw.ts';

const pan = (deltaX: number, deltaY = 0, velocityX = 0, velocityY = 0) => ({ deltaX, deltaY, velocityX, velocityY });

it.each([
  ['springs back before 80 pixels', pan(79), 3, undefined],
  ['flies out from 80 pixels', pan(80), 3, [true, 'translate(500px, 0px) rotate(0deg)']],
  ['flies further the faster it is', pan(-100, 80, -2, 0.5), 3, [false, 'translate(-1000px, 330px) rotate(-3deg)']],
  ['flies up when thrown up', pan(100, -40, 0.2, -1), 3, [true, 'translate(500px, -540px) rotate(-1.5deg)']],
  ['always springs back alone', pan(400, 0, 5), 1, undefined],
])('a card %s', (_what, drag, cards, expected) => {
  // With a width of 500, speeds of -2 and 0.5 give 2 * 500 = 1000 across and 0.5 * 500 + 80 = 330
  // down. Across, a speed below 1 counts as 1.
  const result = thrown(drag, 500, cards);
  expect(result && [result.isLiked, result.transform]).toEqual(expected);
});

it('turns a dragged card by both its ways', () => {
  expect(draggedTransform(pan(100, 80))).toBe('translate(100px, 80px) rotate(3deg)');
  // The turn is a product of both ways, so it is zero without a vertical one.
  expect(draggedTransform(pan(100))).toBe('translate(100px, 0px) rotate(0deg)');
});
