/** One tile above a list: a count that can be chosen to see only what it counts. */
export interface ListStatTile {
  /** The key of the tile's count, and what choosing it asks for; a tile without one can't be chosen. */
  readonly field?: string;
  readonly value?: string;
  /** A translation key, or a text. */
  readonly title: string;
  readonly class: string;
}

/** Each entry names the field of a tile whose count is not zero, or is empty. */
export type ListStatComparison = readonly Readonly<Record<string, string>>[];

const fields = (stem: string, ...endings: readonly string[]) => [stem, ...endings.map((ending) => `${stem}_${ending}`)];
const periods = (...days: readonly number[]) => days.map((count) => `IN_LAST_${count}_DAYS`);
const STATES = ['ACTIVE', 'INACTIVE'] as const;
const OWNERS = ['ENABLED', 'DISABLED', 'SYSTEM_OWNED', 'ENTERPRISE_OWNED'] as const;
const RECENT = periods(7, 30, 60, 120, 365);
const PHASES = ['CLOSED', 'ONGOING', 'FUTURE'] as const;

const contracts = fields('TOTAL_CONTRACTS', 'ACTIVE', 'CLOSED', ...periods(60, 120, 365));
const bills = fields('TOTAL_BILLS_AND_PAYMENTS', 'ACTIVE', 'CLOSED', '60_DAYS', '120_DAYS', '365_DAYS');

/** The fields of each list's tiles, in their order. */
const sets = {
  Attributedefns: fields('TOTAL_ATTRIBUTES', 'ENABLED', 'DISABLED', 'MANDATORY', 'NONMANDATORY'),
  BillsAndPayments: bills,
  BuildManager: fields('TOTAL_BUILDS', 'ENABLED', 'DISABLED'),
  Chats: fields('TOTAL_MESSAGES', ...RECENT),
  ClientBillsAndPayments: bills,
  ClientContracts: contracts,
  Contracts: contracts,
  DistAlumni: fields('TOTAL_DIST_ALUMNI', ...STATES),
  Enterprises: fields('TOTAL_ENTERPRISES', ...STATES, 'FREE', 'PRIVATE'),
  FlaggedPosts: ['TOTAL_POSTS_FLAGGED', ...[1, 2, 3, 4].map((status) => `TOTAL_POSTS_STATUS${status}_FLAGGED`)],
  FlaggedUsers: ['TOTAL_USERS_FLAGGED', 'TOTAL_USERS_ACTIVE_FLAGGED', 'TOTAL_USERS_INACTIVE_FLAGGED'],
  IotEvents: fields('TOTAL_IOTEVENTS', ...PHASES),
  LanguageTraslations: [
    'TOTAL_LANGUAGE_TRANSLATIONS',
    'TOTAL_APPLICATIONS_COUNT',
    'TOTAL_PAGE_COUNT',
    'TOTAL_LABEL_GROUPS',
  ],
  LoginHistory: ['ACTIVITY7', 'ACTIVITY30', 'ACTIVITY90', 'ACTIVITY150', 'ACTIVITY365', 'USER_COUNT'],
  Lookupcodes: fields('TOTAL_LOOKUP_CODES', ...OWNERS),
  Memo: fields('TOTAL_ACTIVITIES', ...RECENT),
  Post: fields('TOTAL_POSTS', ...RECENT),
  Projects: fields('TOTAL_DONATE_PROJECTS', 'CLOSED', 'ACTIVE', ...periods(60, 120, 365)),
  Rankers: fields('TOTAL_RANKERS', ...STATES),
  SponsorBillsAndPayments: bills,
  Stars: fields('TOTAL_STARS', ...STATES),
  Teachers: fields('TOTAL_TEACHERS', ...STATES),
  Teams: fields('TOTAL_TEAMS', ...STATES),
  Tournaments: fields('TOTAL_TOURNAMENTS', ...PHASES),
  Users: fields('TOTAL_USERS', ...STATES, 'ADMIN'),
  Usertypes: fields('TOTAL_USER_TYPES', ...OWNERS),
} as const satisfies Readonly<Record<string, readonly string[]>>;

type TileSet = keyof typeof sets;

const COLOURS = ['bg-primary', 'bg-success', 'bg-warning', 'bg-danger', 'bg-info', 'bg-danger-dark'] as const;
const LIT_COLOURS = COLOURS.map((colour) => (colour === 'bg-danger' ? 'badge-danger' : colour));
export const GREY = 'badge-secondary disabled';

const tiles = (fields: readonly string[], colour: (field: string, place: number) => string): ListStatTile[] =>
  fields.map((field, i) => ({ field, title: `COMMON_TOTALS.${field}`, class: colour(field, i % COLOURS.length) }));

const plain = (fields: readonly string[]) => tiles(fields, (_field, place) => COLOURS[place]!);

/** A comparison decides which tiles keep their colour; without one, only the chosen tile does. */
function greyed(fields: readonly string[], chosen: string, comparison: ListStatComparison | '' = ''): ListStatTile[] {
  const lit = new Set(comparison ? comparison.flatMap((entry) => Object.values(entry)) : [chosen]);
  return tiles(fields, (field, place) => (lit.has(field) ? LIT_COLOURS[place]! : GREY));
}

/** The tiles of a list as it stands: only the chosen one is lit, or else those that count something. */
export function tilesNow(
  fields: readonly string[],
  counts: Readonly<Record<string, number>> | undefined,
  chosen = '',
): ListStatTile[] {
  if (chosen) return greyed(fields, chosen);
  if (!counts) return plain(fields);
  return greyed(
    fields,
    '',
    fields.map((field) => ({ field: counts[field] ? field : '' })),
  );
}

const fixed = (...entries: readonly (readonly [value: string, title: string, colour: string])[]): ListStatTile[] =>
  entries.map(([value, title, colour]) => ({ value, title, class: colour }));
const unknown = (...numbers: readonly number[]) =>
  numbers.map((number) => ['xxxx', `Statistic ${number}`, 'badge-secondary'] as const);

const samples = {
  getTaskViewStats: () =>
    fixed(
      ['5,000', 'TASKS.YTD_TASKS', 'bg-primary'],
      ['3,000', 'TASKS.QTD_TASKS', 'bg-success'],
      ['2,000', 'TASKS.MTD_TASKS', 'badge-warning'],
      ['50', 'TASKS.MY_TASKS', 'badge-danger'],
      ['3,000', 'TASKS.QTD_TASKS', 'badge-secondary'],
      ['2,000', 'TASKS.MTD_TASKS', 'badge-secondary'],
    ),
  getPSRViewStats: () =>
    fixed(['10', 'Total Lines', 'bg-primary'], ['5770.47', 'Ordered Amount', 'bg-success'], ...unknown(3, 4, 5, 6)),
  getReportsListStats: () => fixed(...unknown(1, 2, 3, 4, 5, 6)),
};

type GreyedArguments = [isFilterClicked: boolean, chosen: string, comparison?: ListStatComparison | ''];
type Sets = {
  readonly [set in TileSet as `get${set}ListStats`]: (isFilterClicked?: boolean, chosen?: string) => ListStatTile[];
} & {
  readonly [set in TileSet as `get${set}ListStatsDisabled`]: (...given: GreyedArguments) => ListStatTile[];
};

/** The tiles of every list, by name: coloured, or greyed where a tile counts nothing or another one is chosen. */
export const ListStats = Object.freeze({
  ...samples,
  ...Object.fromEntries(
    (Object.keys(sets) as TileSet[]).flatMap((set): [string, unknown][] => [
      [`get${set}ListStats`, () => plain(sets[set])],
      [
        `get${set}ListStatsDisabled`,
        (...[, chosen, comparison]: GreyedArguments) => greyed(sets[set], chosen, comparison),
      ],
    ]),
  ),
}) as typeof samples & Sets;
