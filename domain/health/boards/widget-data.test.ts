import { expect, it } from 'vitest';
import type { StarCard } from './star-card.ts';
import { whistlesIn, withWhistles } from './whistle-totals.ts';
import { afterCheer, afterClick, afterMessage, figuresIn, withFigures } from './widget-data.ts';

const card = (totalCheerCount: number, publisedCheerCount = 0) =>
  ({ id: 7, type: 'star', cheerCount: 3, totalCheerCount, publisedCheerCount }) as StarCard;

it('keeps the figures of each event and team apart', () => {
  const one = withFigures(undefined, { eventId: 12, teamId: 3 }, { claps: 1 });
  const both = withFigures(one, { eventId: 12, teamId: 4 }, { claps: 5 });
  expect([3, 4, 5].map((teamId) => figuresIn(both, { eventId: 12, teamId })?.['claps'])).toEqual([1, 5, undefined]);
});

it("joins a star's own cheers with everybody's", () => {
  expect(afterCheer(card(0))).toMatchObject({ cheerCount: 4, cheerCountDisplayValue: 4, totalCheerCount: 0 });
  expect(afterCheer(card(20)).totalCheerCount).toBe(21);
  expect(afterMessage(card(100, 10), { 7: 40, 8: 5 })).toMatchObject({ totalCheerCount: 130, publisedCheerCount: 0 });
});

it('uses up what was earned, and nothing more', () => {
  const click = { wellness_element: 'CLAPS', updateField: 'claps' } as const;
  const earned = afterClick(undefined, { ...click, action: 'increment' })!;
  const used = afterClick(earned, { ...click, action: 'decrement' }, card(1))!;
  expect([earned, used]).toEqual([{ claps: 1 }, { claps: 0, redeemedInfo: { star_7: 1 } }]);
  expect(afterClick(used, { ...click, action: 'decrement' }, card(1))).toBeUndefined();
});

it("brings a team's whistles in line with the totals of its event", () => {
  const first = withFigures(undefined, { eventId: 12, teamId: 3 }, { whistles: 1, redeemedInfo: { star_7: 2 } });
  const data = withFigures(first, { eventId: 12, teamId: 4 }, { whistles: 4 });
  const totals = whistlesIn(data, 12, 'whistles');
  expect(totals).toEqual({ value: 7, secondary_value: 2 });
  const fitted = (value: number, secondary_value: number) => {
    const figures = withWhistles(data[12]![4], 'whistles', totals, { value, secondary_value });
    return [figures['whistles'], whistlesIn(withFigures(data, { eventId: 12, teamId: 4 }, figures), 12, 'whistles')];
  };
  expect(fitted(9, 5)).toEqual([3, { value: 9, secondary_value: 5 }]);
  expect(fitted(4, 2)).toEqual([1, { value: 4, secondary_value: 2 }]);
});
