import type { sportStatCategoriesEnum } from '../../constants/statistics.ts';

/** The empty text is the one table of a sport without categories. */
export type StatCategory = keyof typeof sportStatCategoriesEnum | '';

export interface CategoryFigures {
  /** The name of its column set. */
  readonly set: string;
  readonly fields: readonly string[];
  /** The fields that a closed player card shows. */
  readonly leading: readonly string[];
}

export interface CareerFigure {
  readonly field: string;
  /** A translation key, or an abbreviation that all languages share. */
  readonly label: string;
  readonly maxLength: number;
}

/** All that is particular to a sport's statistics. Grids, tabs, goals and the server's checks follow from it. */
export interface SportFigures {
  readonly sport: string;
  readonly eventCollection: string;
  readonly careerCollection: string;
  readonly entryPage: string;
  /** The text group of its column titles. */
  readonly texts: string;
  readonly isSortable: boolean;
  /** The entry grid lists the whole line-up, coaches included. */
  readonly listsCoaches?: boolean;
  /** In the order of the tabs. A field can stand in several, with another meaning in each. */
  readonly categories: Readonly<Partial<Record<StatCategory, CategoryFigures>>>;
  readonly career: readonly CareerFigure[];
}

export const FIGURE_LENGTH = 10;
const REMARK_LENGTH = 40;

const words = (text: string) => text.trim().split(/\s+/);
const set = (name: string, fields: string, leading: string): CategoryFigures => ({
  set: name,
  fields: words(fields),
  leading: words(leading),
});

const BASEBALL_TEXTS = 'BASEBALL_STATS';
const BASKETBALL_TEXTS = 'BASKETBALL_STATS';
const CRICKET_TEXTS = 'CRICKET_STATS';
const FOOTBALL_TEXTS = 'AMERCICAN_FOOTBALL_STATS';
const SOCCER_TEXTS = 'SOCCER_STATS';

/** Titles whose key is not the field's name in capitals. */
const ODD_TITLES: Readonly<Record<string, string>> = {
  fifties: 'FIFITIES',
  batting_average_against: 'BATTING_AVERAGE',
  walks_and_hits_per_inning_pitched: 'WALKS_HITS_INNING_PITCHED',
  ps_percentage: 'PS_PERCENTAGE',
};

export const titleOf = (texts: string, field: string): string =>
  `${texts}.${ODD_TITLES[field] ?? (texts === SOCCER_TEXTS ? field.replaceAll('_', '') : field).toUpperCase()}`;

const career = (texts: string, fields: string, maxLength = FIGURE_LENGTH): CareerFigure[] =>
  words(fields).map((field) => ({ field, label: titleOf(texts, field), maxLength }));
const abbreviated = (field: string, label: string): CareerFigure => ({ field, label, maxLength: FIGURE_LENGTH });

function sport(name: string, figures: Omit<SportFigures, 'sport' | `${string}Collection` | 'entryPage'>): SportFigures {
  const word = name.replaceAll('_', '').toLowerCase();
  return {
    sport: name,
    eventCollection: `${name.toLowerCase()}_event_stats`,
    careerCollection: `${word}athletesummarystats`,
    entryPage: `/sports/${word}stat`,
    ...figures,
  };
}

const diamond = {
  texts: BASEBALL_TEXTS,
  isSortable: false,
  listsCoaches: true,
  categories: {
    HITTING: set(
      'baseBallStatsHittingTab',
      `games_played at_bats runs hits doubles triples home_runs runs_batted_in walks strikeouts stolen_bases
       caught_stealing batting_average on_base_percentage slugging_percentage on_base_plus_slugging`,
      'at_bats runs hits',
    ),
    PITCHING: set(
      'baseBallStatsPitchingTab',
      `wins losses earned_run_average games games_started complete_games shutouts saves save_opportunities
       innings_pitched hits runs earned_runs home_runs hit_batsmen walks strikeouts walks_and_hits_per_inning_pitched
       batting_average_against`,
      'innings_pitched runs strikeouts',
    ),
  },
  career: [
    ...career(BASEBALL_TEXTS, 'games_played at_bats runs hits home_runs'),
    ...career(BASEBALL_TEXTS, 'draft debut', REMARK_LENGTH),
  ],
};

export const SPORT_FIGURES: readonly SportFigures[] = [
  sport('BASKETBALL', {
    texts: BASKETBALL_TEXTS,
    isSortable: true,
    categories: {
      '': set(
        'basketballStatsTab1',
        'ppg rpg apg mpg eff fg_percentage pt_percentage ft_percentage off def spg bpg to pf',
        'ppg rpg apg',
      ),
    },
    career: [
      abbreviated('ppg', 'PPG'),
      abbreviated('rpg', 'RPG'),
      ...career(BASKETBALL_TEXTS, 'apg'),
      abbreviated('ft_percentage', 'FT%'),
      ...career(BASKETBALL_TEXTS, 'last_attended', REMARK_LENGTH),
      ...career(BASEBALL_TEXTS, 'draft', REMARK_LENGTH),
      ...career(BASKETBALL_TEXTS, 'experience', REMARK_LENGTH),
    ],
  }),
  sport('BASEBALL', diamond),
  sport('SOFTBALL', diamond),
  sport('CRICKET', {
    texts: CRICKET_TEXTS,
    isSortable: true,
    categories: {
      BATTING: set(
        'cricketStatsBattingTab',
        `matches innings runs_scored balls_faced highest batting_average batting_strike_rate not_outs fours sixes ducks
         fifties hundreds two_hundreds`,
        'runs_scored balls_faced fours',
      ),
      BOWLING: set(
        'cricketStatsBowlingTab',
        `matches innings wickets balls_bowled runs_conceded maidens bowling_average economy bowling_strike_rate bbi bbm
         five_wicket_haul ten_wicket_haul`,
        'wickets runs_conceded economy',
      ),
      FIELDING: set(
        'cricketStatsFieldingTab',
        'matches innings dismissals catches stumpings run_outs',
        'catches stumpings run_outs',
      ),
    },
    career: [
      ...career(CRICKET_TEXTS, 'matches runs_scored wickets highest'),
      ...career(BASEBALL_TEXTS, 'draft', REMARK_LENGTH),
      ...career(BASKETBALL_TEXTS, 'last_attended experience', REMARK_LENGTH),
    ],
  }),
  sport('SOCCER', {
    texts: SOCCER_TEXTS,
    isSortable: true,
    categories: {
      SUMMARY: set(
        'soccerStatsSummaryTab',
        'apps mins goals assists yel red sp_g ps_percentage aerials_won mot_m rating',
        'goals assists rating',
      ),
      DEFENSIVE: set(
        'soccerStatsDefenceTab',
        'apps mins tackles inter fouls offsides clear drb blocks own_g rating',
        'tackles inter clear',
      ),
      OFFENSIVE: set(
        'soccerStatsOffenceTab',
        'apps mins goals assists sp_g key_p drb fouled off disp uns_tch rating',
        'goals sp_g drb',
      ),
      PASSING: set(
        'soccerStatsPassingTab',
        'apps mins assists key_p avg_p ps_percentage crosses long_b thr_b rating',
        'avg_p ps_percentage assists',
      ),
      DETAILED: set(
        'soccerStatsDetailedTab',
        'apps mins total out_of_box six_yard_box penalty_area rating',
        'total penalty_area rating',
      ),
    },
    career: [
      ...career(SOCCER_TEXTS, 'apps mins goals assists mot_m'),
      ...career(FOOTBALL_TEXTS, 'rating'),
      ...career(SOCCER_TEXTS, 'total'),
    ],
  }),
  sport('AMERICAN_FOOTBALL', {
    texts: FOOTBALL_TEXTS,
    isSortable: false,
    categories: {
      PASSING: set(
        'americanFootballStatsPassingTab',
        'pass_yds yds_att att cmp cmp_percentage td int rate first first_percentage twenty_plus forty_plus lng sck scky',
        'pass_yds cmp td',
      ),
      RUSHING: set(
        'americanFootballStatsRushingTab',
        'rush_yds att td twenty_plus forty_plus lng rush_first rush_first_percentage rush_fum',
        'rush_yds att td',
      ),
      RECEIVING: set(
        'americanFootballStatsReceivingTab',
        'rec yds td twenty_plus forty_plus lng rec_first first_percentage rec_fum rec_yac_r tgts',
        'rec yds td',
      ),
      FUMBLES: set('americanFootballStatsFumblesTab', 'ff fr fr_td', 'ff fr'),
      TACKLES: set('americanFootballStatsTacklesTab', 'comb asst solo sck', 'comb solo sck'),
      INTERCEPTIONS: set('americanFootballStatsInterceptionsTab', 'int int_td int_yds lng', 'int int_yds'),
      FIELD_GOALS: set(
        'americanFootballStatsFieldGoalsTab',
        `fgm att fg_percentage one_nineteen_am twenty_twentynine_am thirty_thirtynine_am forty_fortynine_am
         fifty_fiftynine_am sixty_plus_am lng fg_blk`,
        'fgm att lng',
      ),
      KICKOFFS: set(
        'americanFootballStatsKickOffsTab',
        'ko yds ret_yds tb tb_percentage ret ret_avg osk osk_rec oob td',
        'ko yds tb',
      ),
      KICKOFF_RETURNS: set(
        'americanFootballStatsKickOffreturnsTab',
        'avg ret yds k_ret_td twenty_plus forty_plus lng fc fum',
        'ret yds lng',
      ),
      PUNTING: set(
        'americanFootballStatsPuntingTab',
        'avg net_avg net_yds punts lng yds in_twenty oob dn tb fc ret ret_y td p_blk',
        'punts yds avg',
      ),
      PUNT_RETURNS: set(
        'americanFootballStatsPuntReturnsTab',
        'avg ret yds p_ret_t twenty_plus forty_plus lng fc fum',
        'ret yds lng',
      ),
    },
    career: career(FOOTBALL_TEXTS, 'pass_yds yds_att att cmp cmp_percentage td rating'),
  }),
];

export const figuresOf = (sportName: string | undefined): SportFigures | undefined =>
  SPORT_FIGURES.find((one) => one.sport === sportName);

/** None for a sport that keeps no statistics. */
export const categoriesOf = (sportName: string | undefined): StatCategory[] =>
  Object.keys(figuresOf(sportName)?.categories ?? {}) as StatCategory[];

/** A sport with one table has it under any category. */
export function categoryOf({ categories }: SportFigures, category: unknown): CategoryFigures | undefined {
  const name = String(category) as StatCategory;
  return categories[''] ?? (Object.hasOwn(categories, name) ? categories[name] : undefined);
}

/** Each field once, in a stable order. */
export const allFieldsOf = ({ categories }: SportFigures): string[] => [
  ...new Set(Object.values(categories).flatMap(({ fields }) => fields)),
];

/** Takes the query parameters `eventId` and `eventName`. */
export const statsPageOf = (sportName: string | undefined): string =>
  figuresOf(sportName)?.entryPage ?? '/sports/tournamenteventstat';

/** Yards can be lost, and ratings and differences go below zero; nothing that is counted does. */
export const mayBeNegative = (field: string): boolean =>
  /^(eff|lng|scky|(net_|ret_)?avg|ret_y|rec_yac_r)$|yds/.test(field);

/** Parts of a whole, means, ratings, distances, times and innings; a sack or a tackle of two is a half for each. */
const MEASURED =
  /percentage|average|slugging|innings?_pitched|economy|strike_rate|yds|^(mins|mpg|eff|rate|rating|lng|sck|scky|comb|avg|net_avg|ret_avg|ret_y|rec_yac_r)$/;
/** Counts of one match, which careers have as means of several. */
const PER_GAME = /^([prabs]pg|sp_g|avg_p)$/;

export type Counted = 'match' | 'career';

/** Whether a figure can only be a whole number. */
export const isCount = (field: string, of: Counted): boolean =>
  !MEASURED.test(field) && (of === 'match' || !PER_GAME.test(field));

/** Figures such as "3/24", "2-1", "54*" or "-6", which a phone's number pad can't type. */
export const needsSigns = (field: string): boolean => /^(bb[im]|highest|eff|lng)$|_am$|yds/.test(field);
