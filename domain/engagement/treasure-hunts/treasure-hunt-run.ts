import { list, reference, text, flag, datetime, number } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { PersonRef, TenantRecord } from '../../records/references.ts';

export interface TreasureHuntNavigatedClue {
  clue_id: number;
  /** The player's own to know. */
  reached_datetime?: string;
}

export type Player = Pick<PersonRef, '_id' | 'f_name' | 'l_name' | 'user_image_path' | 'user_image_name'> & {
  nick_name?: string;
};

/** One player's run of one hunt. All its times are the server's. */
export interface TreasureHuntUserNavigation extends TenantRecord {
  treasure_hunt_id: number;
  /** Expanded in lists. Others don't learn who is still on the way. */
  user_profile_id?: number | Player;
  player_name: string;
  duuId: string;
  is_guest_user_enabled: boolean;
  start_datetime: string;
  end_datetime?: string;
  /** Whole seconds from the start to the last clue. */
  duration?: number;
  user_navigated_clues: TreasureHuntNavigatedClue[];
}

export const treasureHuntRun = core<TreasureHuntUserNavigation>({
  path: 'treasurehuntruns',
  display: 'player_name',
  owners: ['user_profile_id'],
  fields: {
    treasure_hunt_id: reference('treasurehunts', { flat: true, required: true }),
    player_name: text({ max: 80 }),
    duuId: text({ max: 200 }),
    user_navigated_clues: list(),
    user_profile_id: number({ owned: true }),
    is_guest_user_enabled: flag(false, { owned: true }),
    start_datetime: datetime({ owned: true }),
    end_datetime: datetime({ owned: true }),
    duration: number({ owned: true }),
  },
  unique: [['treasure_hunt_id', 'user_profile_id']],
});

/** The fastest finished runs; equal durations keep their order. */
export const leaderboardOf = <Run extends Pick<TreasureHuntUserNavigation, 'end_datetime' | 'duration'>>(
  runs: readonly Run[],
  count?: number | null,
): Run[] =>
  runs
    .filter(({ end_datetime }) => end_datetime)
    .toSorted((a, b) => a.duration! - b.duration!)
    .slice(0, count ?? undefined);

/** Seconds as minutes and seconds: "75:03". */
export const formatTime = (seconds: number): string =>
  `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
