import { playedChain, type TreasureHuntClue, type ValidationKind } from './treasure-hunt-clue.ts';
import type { TextTranslation, TreasureHunt } from './treasure-hunt.ts';

export interface ScreenImage {
  image_path?: string;
  image_name?: string;
}

type ClueContent = Pick<
  TreasureHuntClue,
  '_id' | 'display_name' | 'title' | 'description' | 'hint_countdown_seconds' | 'visibility' | ValidationKind
> &
  ScreenImage;

export interface PlayedClue extends ClueContent {
  next_clue_id?: number;
  next_clue_details?: ClueContent;
}

export interface TreasureHuntPlayEntry {
  tresureHuntObj: Pick<
    TreasureHunt,
    | '_id'
    | 'display_name'
    | 'description'
    | 'leaderboard_user_count'
    | 'initial_clue_id'
    | 'start_datetime'
    | 'end_datetime'
  > &
    Record<'welcome_screen' | 'success_screen' | 'failure_screen', ScreenImage>;
  /** By their ids. */
  clues: Record<string, PlayedClue>;
}

/** The published file of one language, by hunt id. Anyone can read it, so it holds no keys and no people. */
export type TreasureHuntsPlayFile = Record<string, TreasureHuntPlayEntry>;

/** A renamed record can have been translated again. */
const translationIn = <T extends TextTranslation>(entries: readonly T[] | undefined, language: string) =>
  entries?.findLast((one) => one.is_enabled && one.language.language_code === language);

function contentOf(clue: TreasureHuntClue, language: string): ClueContent {
  const texts = translationIn(clue.language_translations, language);
  return {
    _id: clue._id,
    display_name: texts?.display_name ?? clue.display_name,
    title: texts?.title ?? clue.title,
    description: texts?.description || clue.description,
    hint_countdown_seconds: clue.hint_countdown_seconds,
    visibility: clue.visibility,
    is_gps_enabled: clue.is_gps_enabled,
    is_text_enabled: clue.is_text_enabled,
    is_qr_enabled: clue.is_qr_enabled,
    is_spotlight_enabled: clue.is_spotlight_enabled,
    image_path: clue.image_path,
    image_name: clue.image_name,
  };
}

/** Disabled clues are left out, and the links lead past them. */
export function playEntryOf(
  hunt: TreasureHunt,
  clues: readonly TreasureHuntClue[],
  language: string,
): TreasureHuntPlayEntry {
  const texts = translationIn(hunt.language_translations, language);
  const chain = playedChain(hunt.initial_clue_id, clues).map((clue) => contentOf(clue, language));
  return {
    tresureHuntObj: {
      _id: hunt._id,
      display_name: texts?.display_name ?? hunt.display_name,
      description: texts?.description || hunt.description,
      leaderboard_user_count: hunt.leaderboard_user_count,
      initial_clue_id: chain[0]?._id,
      start_datetime: hunt.start_datetime,
      end_datetime: hunt.end_datetime,
      welcome_screen: { image_path: hunt.image_path, image_name: hunt.image_name },
      success_screen: {},
      failure_screen: {},
    },
    clues: Object.fromEntries(
      chain.map((clue, i) => [clue._id, { ...clue, next_clue_id: chain[i + 1]?._id, next_clue_details: chain[i + 1] }]),
    ),
  };
}
