import type { LeaderboardEntry } from '../../health/boards/board-messages.ts';

/** What the live widgets show. A figure that nobody has fed yet is missing. */
export interface BoardFigures {
  latestCheersCount?: number;
  totalCheersCount?: number;
  leaderBoardData?: LeaderboardEntry[];
  webTotalHeartRageBar?: { totalSum: number; targetValue: number };
  fanMetric?: number;
  averageFanMetric?: number;
  heartRate?: number;
  steps?: number;
  distance?: number;
}
