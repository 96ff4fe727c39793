/*
 * Checks which sections an enterprise gets and in which order, and where followed people and teams
 * lead. Small builders make rows with just the fields that the tested functions read.
 */
import { expect, it } from 'vitest';
import type { FollowRow } from '../../sports/teams/follow.ts';
import { pagesOf, sportChoices } from './followed-entries.ts';
import { enabledSections, standardEntries } from './profile-sections.ts';

const modules = (pages: Record<string, boolean>) =>
  Object.entries(pages).map(([page_name, is_enabled]) => ({
    module: { page_name },
    application: { lookup_name: 'SOCIAL' },
    is_enabled,
  }));
/**
 * The places are text on purpose: '9' must come before '10', which a comparison as text would
 * reverse.
 */
const entries = (pages: Record<string, string>) =>
  Object.entries(pages).map(([page_name, display_sequence]) => ({
    page: { page_name },
    display_sequence,
    is_enabled: true,
  }));

it.each([
  [
    'the standard order',
    standardEntries(),
    { GROUP: true, POST: true, POST_DRAFTS: true },
    ['POSTS', 'DRAFTS', 'GROUPS'],
  ],
  ['a disabled page', standardEntries(), { GROUP: false, POST: true, POST_DRAFTS: false }, ['POSTS']],
  [
    'an order of its own',
    entries({ POST: '10', GROUP: '9' }),
    { GROUP: true, POST: true, POST_DRAFTS: true },
    ['GROUPS', 'POSTS'],
  ],
  ['an entry without a page', entries({ POLL: '1' }), { POST: true }, []],
])('the sections of an enterprise with %s', (_name, configured, pages, expected) => {
  // Only the keys are compared, so titles and paths can change without touching these cases.
  expect(enabledSections(configured, modules(pages)).map(({ key }) => key)).toEqual(expected);
});

/**
 * The lower-case "golf" shows that sorting goes by character code, where capitals come first.
 */
const SPORTS = {
  1: { NAME: 'golf', sport: { sport_name: 'GOLF' } },
  2: { NAME: 'Soccer', sport: { sport_name: 'SOCCER' } },
};
/**
 * The cast allows a row without `team_id`, which sends `pagesOf` down the branch for people.
 */
const player = (...ids: number[]) =>
  ({ user_profile_id: { _id: 7, sports: ids.map((sport_id) => ({ sport_id })) } }) as FollowRow;
const team = (sport_id: number) => ({ team_id: { _id: 8, sport_id } }) as FollowRow;

it.each([
  [player(2, 1), '/playerview/view/7/SOCCER'],
  [player(9, 1), '/users/users/7/view'],
  [player(), '/users/users/7/view'],
  [team(1), '/teamview/view/8/GOLF'],
  [team(9), '/teams/teams/8/view'],
])('%j opens %s', (row, path) => expect(pagesOf(row, SPORTS)[0]).toBe(path));

it('offers known sports in plain text order', () => {
  // Sport 9 is unknown and drops out without leaving a gap.
  expect(sportChoices(player(1, 9, 2), SPORTS).map(({ title }) => title)).toEqual(['Soccer', 'golf']);
});
