/*
 * Joins three things into the list of sections that a profile shows: the fixed table here, the
 * enterprise's module pages and its entries. The modules decide whether a section is on, and the
 * entries give it its place. The default entries are derived from the same table, so an added
 * section gets a place without further work. Counts and totals are functions, because the table is
 * built once on loading and each profile is passed in later.
 */
import type { ShownProfile } from '../../admin/users/user-profile.ts';
import type { PageKind } from '../../constants/pages.ts';

/** A page that an enterprise shows on profiles, and its place there. */
export interface ProfileViewEntry {
  /**
   * This name ties an entry to a module page and to a section's `pages`; the three must match
   * exactly.
   */
  readonly page: { readonly page_name: string };
  /**
   * Can be text, so it has to be turned into a number before places are compared.
   */
  readonly display_sequence: number | string;
  readonly is_enabled: boolean;
}

export type SectionKey =
  | 'POSTS'
  | 'DRAFTS'
  | 'GROUPS'
  | 'EVENTS'
  | 'EVENT_REGISTRATIONS'
  | 'PROJECTS'
  | 'DONATIONS'
  | 'POLLS'
  | 'SURVEYS'
  | 'BILL_PAYMENTS';

/**
 * An undefined count means that the profile doesn't carry the figure, which differs from zero.
 */
type Count = readonly [label: string, count: number | undefined];

export interface ProfileSection {
  readonly key: SectionKey;
  /** The first of these that the enterprise has switches the section on and gives it its place. */
  readonly pages: readonly PageKind[];
  readonly title: string;
  /** Not shown on other people's profiles. */
  readonly isPrivate?: boolean;
  readonly counts?: (profile: ShownProfile) => readonly Count[];
  /**
   * A path can hold a placeholder such as `:enterpriseId`, to be filled in before anyone is sent
   * there.
   */
  readonly create?: { readonly path: string; readonly label?: string; readonly page?: PageKind };
  /** The signed-in person's whole list. */
  readonly more?: { readonly path: string; readonly total: (profile: ShownProfile) => number | undefined };
}

/** Above this many records, a section offers the whole list. */
export const SECTION_ROWS = 3;

/**
 * Shared by posts, drafts and donations. Without `as const`, `page` would widen to a plain string
 * and no longer fit `PageKind`.
 */
const CREATE_POST = { path: '/posts/create', label: 'MY_PROFILE.CREATE_POST', page: 'POST' } as const;

/**
 * Used by both event sections and by the total of the first, so a count added here also raises
 * that total.
 */
const eventCounts = (profile: ShownProfile): Count[] => [
  ['MY_PROFILE.ACTIVE', profile.count_events_active],
  ['MY_PROFILE.REQUESTED', profile.count_events_requested],
  ['MY_PROFILE.INVITED', profile.count_events_invited],
];

/** In the order that holds until an enterprise sets its own. */
export const PROFILE_SECTIONS: readonly ProfileSection[] = [
  {
    key: 'POSTS',
    pages: ['POST'],
    title: 'COMMON_PAGE_TITLES.POSTS',
    counts: (profile) => [
      ['POSTS.POST_SHARES', profile.count_posts_shares],
      ['POSTS.POST_COMMENTS', profile.count_posts_comments],
      ['POSTS.POST_HIFIVES', profile.count_posts_likes],
      ['POSTS.POST_PUBLISHED', profile.count_posts_published],
    ],
    create: CREATE_POST,
    more: { path: '/posts/mylist', total: (profile) => profile.count_posts_published },
  },
  {
    key: 'DRAFTS',
    pages: ['POST_DRAFTS', 'POST'],
    title: 'MY_PROFILE.DRAFTS',
    isPrivate: true,
    counts: (profile) => [['', profile.count_posts_drafts]],
    create: CREATE_POST,
    more: { path: '/posts/mydraft', total: (profile) => profile.count_posts_drafts },
  },
  {
    key: 'GROUPS',
    pages: ['GROUP'],
    title: 'COMMON_PAGE_TITLES.GROUPS',
    // A profile without groups yields undefined counts instead of failing. Once
    // `participant_groups` is there, `active` must be too, while the other two lists may be
    // missing.
    counts: ({ participant_groups: groups }) => [
      ['MY_PROFILE.ACTIVE', groups?.active.length],
      ['MY_PROFILE.REQUESTED', groups?.requested?.length],
      ['MY_PROFILE.INVITED', groups?.invited?.length],
    ],
    create: { path: '/groups/groups/:enterpriseId/create' },
    more: {
      path: '/groups/groups/mylist',
      // Only active groups count towards the whole list; requested and invited ones appear in the
      // counts alone. Events differ, where all three are added up.
      total: ({ participant_groups: groups }) => groups?.active.length,
    },
  },
  {
    key: 'EVENTS',
    pages: ['EVENTS'],
    title: 'COMMON_PAGE_TITLES.EVENTS',
    counts: eventCounts,
    create: { path: '/events/events/create' },
    more: {
      path: '/events/events/mylist',
      // The default of 0 matters, since one undefined count would turn the sum into NaN. With 2
      // active, none given for requested and 1 invited, the total is 3.
      total: (profile) => eventCounts(profile).reduce((sum, [, count = 0]) => sum + count, 0),
    },
  },
  {
    key: 'EVENT_REGISTRATIONS',
    pages: ['EVENTS'],
    title: 'COMMON_PAGE_TITLES.EVENT_REGISTRATIONS',
    isPrivate: true,
    counts: eventCounts,
  },
  {
    key: 'PROJECTS',
    pages: ['DONATE_PROJECTS'],
    title: 'COMMON_PAGE_TITLES.DONATE_PROJECTS',
    counts: (profile) => [
      ['MY_PROFILE.CREATED', profile.count_projects_created],
      ['MY_PROFILE.COORDINATED', profile.coordinatedprojects],
    ],
    create: { path: '/donateprojects/donateprojects/create' },
    more: { path: '/donateprojects/donateprojects/mylist', total: (profile) => profile.count_projects_created },
  },
  {
    key: 'DONATIONS',
    pages: ['DONATE_PROJECTS'],
    title: 'MY_PROFILE.DONATIONS',
    isPrivate: true,
    create: CREATE_POST,
  },
  {
    key: 'POLLS',
    pages: ['POLL', 'POLLS'],
    title: 'COMMON_PAGE_TITLES.POLLS',
    counts: (profile) => [
      ['MY_PROFILE.VOTED', profile.count_polls_voted],
      ['MY_PROFILE.ORGANIZED', profile.count_polls_organizer],
    ],
    create: { path: '/polls/polls/create' },
    more: { path: '/polls/polls/mylist', total: (profile) => profile.count_polls_organizer },
  },
  {
    key: 'SURVEYS',
    pages: ['SURVEYS', 'SURVEY'],
    title: 'COMMON_PAGE_TITLES.SURVEYS',
    counts: (profile) => [
      ['MY_PROFILE.RESPONDED', profile.count_surveys_responded],
      ['MY_PROFILE.ORGANIZED', profile.count_surveys_organizer],
    ],
    create: { path: '/surveys/surveys/create' },
    more: { path: '/surveys/surveys/mylist', total: (profile) => profile.count_surveys_organizer },
  },
  {
    key: 'BILL_PAYMENTS',
    pages: ['BILLS_AND_PAYMENTS'],
    title: 'COMMON_PAGE_TITLES.BILLS_AND_PAYMENTS',
    isPrivate: true,
  },
];

/**
 * A page that several sections name keeps its first place only: POST, POST_DRAFTS, POST, GROUP
 * become POST 1, POST_DRAFTS 2 and GROUP 3. Alternatives such as POLL and POLLS each get an entry,
 * so whichever of them the enterprise has finds its place.
 */
export const standardEntries = (): ProfileViewEntry[] =>
  [...new Set(PROFILE_SECTIONS.flatMap(({ pages }) => pages))].map((page_name, place) => ({
    page: { page_name },
    display_sequence: place + 1,
    is_enabled: true,
  }));

interface ModulePage {
  readonly module: { readonly page_name: string };
  readonly application: { readonly lookup_name: string };
  readonly is_enabled: boolean;
}

/** The sections whose page is both enabled in the enterprise and among the entries, in the entries' order. */
export function enabledSections(entries: readonly ProfileViewEntry[], modules: readonly ModulePage[]) {
  return PROFILE_SECTIONS.flatMap((section) => {
    // Going through the section's pages first makes their order decide, whatever the order of the
    // modules. The first page that exists wins even when it is disabled: with POST_DRAFTS off and
    // POST on, drafts stay hidden and don't fall back to POST.
    const found = section.pages.flatMap((page) => modules.filter(({ module }) => module.page_name === page))[0];
    // The entry must be for the very page that was found, not for another one of the section. No
    // module, a disabled one or no entry all give a falsy value, which drops the section.
    const entry = found?.is_enabled && entries.find(({ page }) => page.page_name === found.module.page_name);
    // Sections that share a page, like the two for EVENTS, get the same order. The sort is stable,
    // so they stay in the table's order.
    return entry ? [{ ...section, page: entry.page.page_name as PageKind, order: Number(entry.display_sequence) }] : [];
  }).sort((a, b) => a.order - b.order);
}

/** Whether any of the pages belongs to the branded sports application, with which profiles have sports. */
export const hasBrandedPage = (modules: readonly ModulePage[]) =>
  modules.some(({ application }) => application.lookup_name === 'OMBERLY');
