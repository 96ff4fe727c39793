export interface StarCard {
  _id: number;
  star_id: number;
  name: string;
  image_path?: string;
  image_name?: string;
  /** The person's own cheers. */
  cheerCount: number;
  cheerCountDisplayValue: number;
  totalCheerCount: number;
}

export const FAN_COLUMNS = ['Cheers', 'Claps', 'Whistles', 'Wave', 'Heart_Rate', 'FANMETRIC_POINTS'] as const;

export type LeaderboardRow = {
  f_name: string;
  l_name: string;
  user_image_path?: string;
  user_image_name?: string;
} & { [column in (typeof FAN_COLUMNS)[number]]?: number };

/** What the live widgets show. A figure that nobody has fed yet is missing. */
export interface BoardFigures {
  latestCheersCount?: number;
  totalCheersCount?: number;
  leaderBoardData?: LeaderboardRow[];
  webTotalHeartRageBar?: { totalSum: number; targetValue: number };
  fanMetric?: number;
  averageFanMetric?: number;
  heartRate?: number;
  steps?: number;
  distance?: number;
}
