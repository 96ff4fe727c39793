import { liveDashboardEnum } from '../../constants/vocabulary.ts';
import { LEADERBOARD, type FigureKey, type LiveEventMessage, type LiveFigure } from './board-messages.ts';

/** By key, as the last message left them. */
export type LastFigures = Readonly<Partial<Record<FigureKey, Pick<LiveFigure, 'latest_count' | 'latest_avg'>>>>;

const valueOf = (figure?: LastFigures[FigureKey]) => figure?.latest_avg || figure?.latest_count || 0;

/**
 * The figure that has risen the most since the last message, if by enough to celebrate. Those about one fan don't count:
 * the fan may have changed.
 */
export function risingFigure(
  { [LEADERBOARD]: _rows, ...message }: LiveEventMessage,
  before: LastFigures,
  shown: (key: FigureKey) => boolean,
): { rising?: FigureKey; last: LastFigures } {
  const figures = Object.entries(message) as [FigureKey, LiveFigure][];
  const compared = figures.filter(([key, figure]) => shown(key) && !figure.user_profile);
  let best: { key?: FigureKey; rise: number } = { rise: liveDashboardEnum.ANIMATION_PLAY_LIMIT_PERCENTAGE };
  for (const [key, figure] of compared) {
    const last = valueOf(before[key]);
    const rise = last ? (100 * (valueOf(figure) - last)) / last : 0;
    if (rise > best.rise) best = { key, rise };
  }
  const last = compared.map(([key, { latest_count, latest_avg }]) => [key, { latest_count, latest_avg }]);
  return { rising: best.key, last: { ...before, ...Object.fromEntries(last) } };
}
