import { expect, it } from 'vitest';
import type { FigureKey, LiveEventMessage, LiveFigure } from './board-messages.ts';
import { risingFigure } from './rising-figure.ts';

const figure = (latest_count: number, latest_avg = 0, more: Partial<LiveFigure> = {}): LiveFigure => ({
  latest_count,
  latest_avg,
  total_count: 0,
  total_avg: 0,
  ...more,
});
const fan = { user_profile: { f_name: 'Maya', l_name: 'Iyer' } };

it.each<[string, LiveEventMessage, LiveEventMessage, FigureKey | undefined]>([
  ['a first figure', {}, { CHEERS: figure(500) }, undefined],
  ['a rise from 0', { CHEERS: figure(0) }, { CHEERS: figure(500) }, undefined],
  ['a rise of the limit', { CHEERS: figure(10) }, { CHEERS: figure(18) }, undefined],
  ['a rise above it', { CHEERS: figure(10) }, { CHEERS: figure(19) }, 'CHEERS'],
  ['a fall', { CHEERS: figure(10) }, { CHEERS: figure(8) }, undefined],
  ['an average before a count', { HEART_RATE: figure(1, 80) }, { HEART_RATE: figure(9, 90) }, undefined],
  [
    'the larger of two rises',
    { CLAPS: figure(10), CHEERS: figure(10) },
    { CLAPS: figure(20), CHEERS: figure(30) },
    'CHEERS',
  ],
  [
    'the first of equal ones',
    { CLAPS: figure(1), CHEERS: figure(2) },
    { CLAPS: figure(2), CHEERS: figure(4) },
    'CLAPS',
  ],
  ['a figure that no widget shows', { WAVES: figure(1) }, { WAVES: figure(9) }, undefined],
  ['a fan', { TOP_CHEERS: figure(1, 0, fan) }, { TOP_CHEERS: figure(9, 0, fan) }, undefined],
])('celebrates, or not: %s', (_what, first, second, rising) => {
  const isShown = (key: FigureKey) => key !== 'WAVES';
  const { last } = risingFigure(first, {}, isShown);
  expect(risingFigure(second, last, isShown).rising).toBe(rising);
});
