import type { ClickWidgetInfo, WidgetFigures } from './board-widgets.ts';
import type { StarCard } from './star-card.ts';

/** What one widget keeps on the device: its figures by the event's id, then by the team's. */
export type BoardWidgetData = Readonly<Record<string, Readonly<Record<string, WidgetFigures>> | undefined>>;

export interface BoardChoice {
  readonly eventId?: number;
  readonly teamId?: number;
}

/** Without an event or a team, figures are kept under 0. */
const keysOf = ({ eventId = 0, teamId = 0 }: BoardChoice) => [String(eventId), String(teamId)] as const;

export function figuresIn(data: BoardWidgetData | undefined, choice: BoardChoice): WidgetFigures | undefined {
  const [event, team] = keysOf(choice);
  return data?.[event]?.[team];
}

export function withFigures(
  data: BoardWidgetData | undefined,
  choice: BoardChoice,
  change: WidgetFigures,
): BoardWidgetData {
  const [event, team] = keysOf(choice);
  return { ...data, [event]: { ...data?.[event], [team]: { ...figuresIn(data, choice), ...change } } };
}

/** One more or one less of what a widget counts; nothing when none is left to use. A use is counted for the star, too. */
export function afterClick(
  figures: WidgetFigures = {},
  { updateField = '', action }: ClickWidgetInfo,
  star?: Pick<StarCard, 'type' | 'id'>,
): WidgetFigures | undefined {
  const isUsed = action === 'decrement';
  const count = countIn(figures, updateField) + (isUsed ? -1 : 1);
  if (count < 0) return undefined;
  const used = figures['redeemedInfo'] as Readonly<Record<string, number>> | undefined;
  const key = star && `${star.type}_${star.id}`;
  return {
    ...figures,
    [updateField]: count,
    ...(isUsed && { redeemedInfo: key ? { ...used, [key]: (used?.[key] ?? 0) + 1 } : { ...used } }),
  };
}

export const countIn = (figures: WidgetFigures | undefined, field = ''): number => Number(figures?.[field]) || 0;

/** A total of 0 waits for the first count of all fans. Only what was added to the total is part of that count again. */
export function afterCheer(card: StarCard): StarCard {
  const cheerCount = card.cheerCount + 1;
  const isAdded = card.totalCheerCount > 0;
  return {
    ...card,
    cheerCount,
    cheerCountDisplayValue: cheerCount,
    totalCheerCount: card.totalCheerCount + Number(isAdded),
  };
}

/** With the cheers of all fans since the last message, of which the person's own are already counted. */
export const afterMessage = (card: StarCard, cheers: Readonly<Record<string, number>>): StarCard => ({
  ...card,
  totalCheerCount: card.totalCheerCount + (cheers[card.id] ?? 0) - (card.publisedCheerCount ?? 0),
  publisedCheerCount: 0,
});
