import type { WidgetFigures } from './board-widgets.ts';
import { countIn, type BoardWidgetData } from './widget-data.ts';

/** As the server keeps them for a person and an event. */
export interface WhistleTotals {
  /** Earned. */
  readonly value: number;
  /** Used. */
  readonly secondary_value: number;
}

type Uses = Readonly<Record<string, number>>;

const each = (a: WhistleTotals, b: WhistleTotals, join: (a: number, b: number) => number): WhistleTotals => ({
  value: join(a.value, b.value),
  secondary_value: join(a.secondary_value, b.secondary_value),
});

/** Neither side forgets what the other knows. */
export const joined = (a: WhistleTotals, b: WhistleTotals) => each(a, b, Math.max);
export const isSame = (a: WhistleTotals, b: WhistleTotals) =>
  a.value === b.value && a.secondary_value === b.secondary_value;

function totalsOf(figures: WidgetFigures | undefined, field: string): WhistleTotals {
  const used = Object.values((figures?.['redeemedInfo'] ?? {}) as Uses).reduce((sum, count) => sum + count, 0);
  return { value: countIn(figures, field) + used, secondary_value: used };
}

/** Of all teams: a person cheers for several, and has one record. */
export const whistlesIn = (data: BoardWidgetData | undefined, eventId: number, field: string): WhistleTotals =>
  Object.values(data?.[eventId] ?? {})
    .map((figures) => totalsOf(figures, field))
    .reduce((sum, one) => each(sum, one, (a, b) => a + b), { value: 0, secondary_value: 0 });

/** One team's figures, such that the event's totals go from one to the other. */
export function withWhistles(
  figures: WidgetFigures | undefined,
  field: string,
  from: WhistleTotals,
  to: WhistleTotals,
): WidgetFigures {
  const uses = (figures?.['redeemedInfo'] ?? {}) as Uses;
  const [earned, used] = [to.value - from.value, to.secondary_value - from.secondary_value];
  return {
    ...figures,
    [field]: Math.max(0, countIn(figures, field) + earned - used),
    // Whom they were for, only the device that used them knows.
    redeemedInfo: used ? { ...uses, elsewhere: (uses['elsewhere'] ?? 0) + used } : uses,
  };
}
