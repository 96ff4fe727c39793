import { expect, test } from 'vitest';
import { slidesPerView, sliderState } from './child-slider.ts';

test('wider windows show more slides', () => {
  expect([319, 320, 480, 640, 1023, 1024].map(slidesPerView)).toEqual([undefined, 1, 2, 2, 2, 4]);
});

test.for([
  ['all slides are in view', 3, 4, 4, '-'],
  ['at the start', 8, 4, 4, '>'],
  ['in the middle', 8, 4, 6, '<>'],
  ['at the end', 8, 4, 8, '<'],
] as const)('arrows: %s', ([, slides, perView, index, arrows]) => {
  const { isImagePrv, isImageNext } = sliderState(slides, perView, index);
  expect(`${isImagePrv ? '<' : ''}${isImageNext ? '>' : ''}` || '-').toBe(arrows);
});
