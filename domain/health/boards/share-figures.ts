import type { FanMetricKind } from './fan-metric.ts';

/** Where the device keeps a `ShareFigures` for the share card. */
export const SHARE_FIGURES_KEY = 'board_share_figures';

/** A fan's latest values on the board that was opened last. */
export interface ShareFigures {
  readonly event_id?: number;
  readonly event_name?: string;
  readonly team_image_path?: string;
  readonly team_image_name?: string;
  /** When a value last changed, in UTC. */
  readonly date?: string;
  readonly values: { readonly [kind in Exclude<FanMetricKind, 'CHEERS'> | 'FANMETRIC']?: number };
}
