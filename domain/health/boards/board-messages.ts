import type { DashboardSettings } from '../board-settings.ts';
import type { FanMetricEntry, FanMetricKind, Points } from './fan-metric.ts';
import type { StarCard } from './star-card.ts';

/** Where fans meet. Without an event it is the enterprise's own board. */
export interface BoardPlace {
  readonly enterprise_id: number;
  readonly event_id?: number;
  /** Whose fans the averages are about; without one, all of them. */
  readonly team_id?: number;
}

/** Events that the app sends on its socket. */
export const boardEvents = {
  /** With a room's name: its messages arrive as the event of that name, the first one at once. Again after a reconnect. */
  JOIN: 'board$join',
  LEAVE: 'board$leave',
  /** With a `FanMetricReport`, every `PUBLISH_FREQUENCY`. */
  REPORT: 'board$report',
} as const;

/** What a fan has done since the last report. Who the fan is follows from the connection. */
export interface FanMetricReport extends BoardPlace {
  entries: FanMetricEntry[];
}

type Room = 'fanboard' | 'eventboard';

const roomOf =
  (kind: Room) =>
  ({ enterprise_id, event_id = 0, team_id = 0 }: BoardPlace) =>
    [kind, enterprise_id, event_id, team_id].join(',');

/** Carries a `BoardSocketMessage` to the boards on fans' phones. */
export const fanRoomOf = roomOf('fanboard');
/** Carries a `LiveEventMessage` to the screen in the hall. */
export const hallRoomOf = roomOf('eventboard');

export function roomNamed(name: unknown): (Required<BoardPlace> & { kind: Room }) | undefined {
  const [, kind, ...ids] = /^(fanboard|eventboard),(\d{1,15}),(\d{1,15}),(\d{1,15})$/.exec(String(name)) ?? [];
  const [enterprise_id, event_id, team_id] = ids.map(Number);
  return kind
    ? { kind: kind as Room, enterprise_id: enterprise_id!, event_id: event_id!, team_id: team_id! }
    : undefined;
}

export interface BoardSocketMessage {
  Heart_Rate?: { hrAvg: number };
  Fanmetric?: { fmAvg: number };
  /** By the card's `id`: the cheers of all fans since the last message. */
  Cheers?: Record<string, number>;
  /** Only in the first message after joining: all star cards, with the totals that `Cheers` then adds to. */
  cards?: StarCard[];
  /** Only in the first message, too: what each kind counts in the fan metric. */
  points?: Points;
  /** Only in the first message, too: whether what fans do counts now. Before and after the event it doesn't. */
  isOpen?: boolean;
  /** Only in the first message, too: what the enterprise doesn't measure. */
  off?: readonly FanMetricKind[];
  /** Only in the first message, too: what the enterprise calls the figures. */
  labels?: Partial<DashboardSettings['dashboard_lables']>;
}

export interface FanProfile {
  user_profile_id?: number;
  f_name: string;
  l_name: string;
  user_image_path?: string;
  user_image_name?: string;
}

/** "Latest" is the last minute. Only heart rate and fan metric have averages; those of the others are 0. */
export interface LiveFigure {
  latest_count: number;
  latest_avg: number;
  total_count: number;
  total_avg: number;
  /** Of a figure about one fan. */
  user_profile?: FanProfile;
}

export const FAN_COLUMNS = ['Cheers', 'Claps', 'Whistles', 'Wave', 'Heart_Rate', 'FANMETRIC_POINTS'] as const;

/** Counts, also of the heart rates: how often one was shared, never what it was. */
export type LeaderboardEntry = { user_profile: FanProfile } & Record<(typeof FAN_COLUMNS)[number], number>;

export const LEADERBOARD = 'eventLeaderBoardList';
/** Beside the kinds: the cheers of the last half minute, and the fans with the most points and with the most of each kind. */
export type FigureKey =
  | FanMetricKind
  | 'LATEST_CHEERS'
  | 'FANMETRIC'
  | `TOP_${'FANMETRIC' | Exclude<FanMetricKind, 'HEART_RATE'>}`;

export type LiveEventMessage = Partial<Record<FigureKey, LiveFigure>> & { [LEADERBOARD]?: LeaderboardEntry[] };
