import { describe, expect, test } from 'vitest';
import { faultsIn } from '../../records/rules.ts';
import { type DropdownMenuItem, menuItem, type MenuItem, type SubmenuItem } from './menu.ts';
import { matchRoute, matchRules, type MatchRule } from './menu-routes.ts';
import {
  externalUrl,
  joinedEntries,
  menuRules,
  menusOfType,
  responsibilityPath,
  visibleEntries,
  type MenuRights,
  type MenuRule,
} from './menu-rules.ts';
import { isListedBeside, itemsOf, openItem, recordEntries, recordItems } from './record-entries.ts';

type Entry = Partial<SubmenuItem> & { page: string };

const item = (page: string, navigation_path = '', more: Partial<DropdownMenuItem> = {}) =>
  ({
    dropdown_menu_name: { page_name: page },
    dropdown_menu_display_name: page,
    navigation_path,
    is_web_enabled: true,
    is_mobile_enabled: true,
    ...more,
  }) as DropdownMenuItem;

const entry = ({ page, ...more }: Entry, i: number) =>
  ({
    submenu_id: i + 1,
    submenu_display_name: page,
    submenu_page: { page_id: i + 1, page_name: page },
    navigation_path: `/${page.toLowerCase()}/${page.toLowerCase()}/list`,
    display_sequence: '1',
    is_web_enabled: true,
    is_mobile_enabled: true,
    parent_submenu_id: '',
    dropdown_menu: [],
    ...more,
  }) as unknown as SubmenuItem;

const menu = (menu_name: string, entries: readonly Entry[], more: Partial<MenuItem> = {}) =>
  ({
    _id: 7,
    menu_name,
    is_show: true,
    is_enabled: true,
    menu_type: [{ lookup_id: 1, lookup_name: 'DRAWER' }],
    submenu: entries.map(entry),
    ...more,
  }) as MenuItem;

const all: MenuRights = { path: () => true, entry: () => true };
const pages = (entries: readonly SubmenuItem[]) => entries.map((one) => one.submenu_page.page_name);

test.for<[string, MenuRule, string, string, string]>([
  [
    'names lose their underscores',
    menuRules.web,
    'CONFIG_OPTIONS',
    'LOOKUP_CODES',
    'MENUS.configoptions.SUBMENUS.lookupcodes.ENABLED',
  ],
  [
    'the phone bar knows the account menu by another key',
    menuRules.phoneBar,
    'MY_ACCOUNT',
    'POSTS',
    'MENUS.profilemenu.SUBMENUS.posts.ENABLED',
  ],
  ['the web bar does not', menuRules.web, 'MY_ACCOUNT', 'POSTS', 'MENUS.myaccount.SUBMENUS.posts.ENABLED'],
  [
    'the profile menu has a key of its own',
    menuRules.profile,
    'TOP',
    'MY_PROFILE',
    'MENUS.PROFILE_MENU.SUBMENUS.myprofile.ENABLED',
  ],
  ['tabs have no menu in their path', menuRules.footer, 'FOOTER', 'POSTS', 'MENUS.posts.ENABLED'],
  ['the account tab', menuRules.footer, 'FOOTER', 'MYACCOUNT', 'MENUS.profilemenu.ENABLED'],
  ['tabs that share a right', menuRules.footer, 'FOOTER', 'TOURNAMENT_EVENTS', 'MENUS.selvano.ENABLED'],
])('rights path: %s', ([, rule, menuName, pageName, path]) => {
  expect(responsibilityPath(menuName, pageName, rule)).toBe(path);
});

describe('visible entries', () => {
  const offered = menu('HOME', [
    { page: 'POSTS', display_sequence: '10' },
    { page: 'EVENTS', display_sequence: '9', is_web_enabled: false },
    { page: 'GROUPS', display_sequence: '2', is_mobile_enabled: false },
    { page: 'LOGIN', display_sequence: '3' },
  ]);
  const without = (page: string): MenuRights => ({ path: (_path, name) => name !== page, entry: () => true });

  test.for<[string, MenuRule, MenuRights, string[]]>([
    ['web menus leave out what is for phones', menuRules.web, all, ['POSTS', 'GROUPS', 'LOGIN']],
    ['phone menus leave out what is for the web', menuRules.phone, all, ['POSTS', 'EVENTS', 'LOGIN']],
    ['tabs are sorted by number, not as texts', menuRules.footer, all, ['LOGIN', 'EVENTS', 'POSTS']],
    ['the profile menu asks for no device', menuRules.profile, all, ['GROUPS', 'LOGIN', 'EVENTS', 'POSTS']],
    ['a page without its right is left out', menuRules.web, without('POSTS'), ['GROUPS', 'LOGIN']],
    [
      'the login page needs no right in the profile menu',
      menuRules.profile,
      without('LOGIN'),
      ['GROUPS', 'LOGIN', 'EVENTS', 'POSTS'],
    ],
    ['but everywhere else', menuRules.phone, without('LOGIN'), ['POSTS', 'EVENTS']],
    [
      'the menu settings decide on every entry',
      menuRules.profile,
      { path: () => true, entry: (id, sub) => id === 7 && sub !== 4 },
      ['GROUPS', 'EVENTS', 'POSTS'],
    ],
  ])('%s', ([, rule, rights, expected]) => {
    expect(pages(visibleEntries(offered, rule, rights))).toEqual(expected);
  });

  test('drop-down entries need their own right and device, and leave with their entry', () => {
    const dropdown_menu = [item('STATS'), item('FANS'), item('COACHES', '', { is_web_enabled: false })];
    const sports = menu('SPORTS', [{ page: 'TEAMS', dropdown_menu }]);
    const [teams] = visibleEntries(sports, menuRules.web, without('FANS'));
    expect(teams!.dropdown_menu.map((one) => one.dropdown_menu_display_name)).toEqual(['STATS']);
    expect(visibleEntries(sports, menuRules.web, without('TEAMS'))).toEqual([]);
    expect(sports.submenu[0]!.dropdown_menu).toHaveLength(3);
  });

  test('menus that are hidden or out of use are none', () => {
    const menus = [
      menu('A', []),
      menu('B', [], { is_show: false }),
      menu('C', [], { is_enabled: false }),
      menu('D', [], { menu_type: [] }),
    ];
    expect(menusOfType(menus, 'DRAWER').map((one) => one.menu_name)).toEqual(['A']);
    expect(menusOfType(menus, 'HEADER')).toEqual([]);
  });
});

test('a whole menu replaces the account menu or the tabs, and others add to them what they lack', () => {
  // Rights hide the entries in brackets.
  const shown = (...menus: [string, ...string[]][]) =>
    menus.map(([name, ...names]) => {
      const entries = names.map((caption) => ({
        page: caption === 'Deactivate' ? 'LOGIN' : caption.replace(/[()]/g, ''),
        submenu_display_name: caption,
      }));
      const one = menu(name, entries);
      return { menu: one, entries: one.submenu.filter((entry) => !entry.submenu_display_name.startsWith('(')) };
    });
  const named = (joined: ReturnType<typeof joinedEntries>) =>
    joined.map((one) => `${one.menu.menu_name} ${one.entry.submenu_display_name}`);
  const headers = shown(['HELP', 'Deactivate'], ['OWN', 'LOGIN'], ['ACCOUNT', 'MY_PROFILE', 'LOGIN']);
  expect(named(joinedEntries(headers, 'HEADER'))).toEqual(['HELP Deactivate', 'OWN LOGIN']);
  expect(named(joinedEntries(headers, 'HEADER', -1))).toEqual([
    'HELP Deactivate',
    'ACCOUNT MY_PROFILE',
    'ACCOUNT LOGIN',
  ]);
  const withoutSignOut = shown(['OWN', 'MY_PROFILE', '(LOGIN)'], ['ACCOUNT', 'FAQS', 'LOGIN']);
  expect(named(joinedEntries(withoutSignOut, 'HEADER'))).toEqual(['OWN MY_PROFILE']);
  const standard = ['TABS', 'POSTS', 'EVENTS'] as const;
  const tabs = shown(['NEWS', 'POSTS'], ['STAFF', '(JOURNAL)', '(PAY)'], [...standard], ['MORE', 'FAQS', 'GROUPS']);
  expect(named(joinedEntries(tabs, 'FOOTER'))).toEqual(['NEWS POSTS', 'TABS EVENTS']);
  expect(named(joinedEntries(shown(['OWN', 'FAQS', '(PAY)'], [...standard]), 'FOOTER'))).toEqual(['OWN FAQS']);
});

test('a shown menu has entries, but one that was stored without can be renamed and hidden', () => {
  const [empty, full] = [menu('OLD', []), menu('HELP', [{ page: 'FAQS' }])];
  const isTaken = (after: MenuItem, before?: MenuItem) =>
    !faultsIn(menuItem, after, new Date(), before).some(({ field }) => field === 'submenu');
  const hidden = { ...empty, is_show: false };
  expect([isTaken({ ...empty, menu_display_name: 'Older' }, empty), isTaken(hidden, empty)]).toEqual([true, true]);
  expect([isTaken(empty), isTaken(empty, hidden), isTaken(empty, full)]).toEqual([false, false, false]);
});

test.for([
  ['/posts/posts/list', undefined],
  ['https://example.org/a', 'https://example.org/a'],
  ['www.example.org', 'https://www.example.org'],
  ['/files/www/start', '/files/www/start'],
] as const)('%s leads to %s outside the app', ([path, url]) => {
  expect(externalUrl(path)).toBe(url);
});

describe('the entry of an address', () => {
  const menus = [
    menu('SPORTS', [
      { page: 'TEAMS', navigation_path: '/sports/teams/list' },
      { page: 'MEMBERS', navigation_path: '/sports/teams/id/members', parent_submenu_id: 1 },
      { page: 'COACHES', navigation_path: '/sports/coaches/list', is_web_enabled: false },
      { page: 'SQUAD', navigation_path: '/sports/matches/:id/squad', parent_submenu_id: 1 },
      { page: 'BILLS', navigation_path: '/sports/bills/:id', parent_submenu_id: 1 },
    ]),
    menu('PLACES', [
      { page: 'ROOMS', navigation_path: '/facilities/facilitiesui/rooms/list' },
      { page: 'HALLS', navigation_path: '/facilities/facilitiesui/halls/list' },
      { page: 'MESSAGES', navigation_path: '/messages/messages/list' },
      { page: 'MEDIA', navigation_path: '/digitalassets/home' },
      {
        page: 'STATS',
        navigation_path: '/stats/stats/all',
        dropdown_menu: [item('SCORES', '/stats/stats/all/scores/list'), item('SHORT', '/stats/x/y/short')],
      },
    ]),
  ];
  test.for<[string, string, MatchRule, string | undefined]>([
    ['a list', '/sports/teams/list?default_view=GRID_VIEW', matchRules.plain, 'TEAMS'],
    ['a record of the list', '/sports/teams/12/view', matchRules.plain, 'TEAMS'],
    ['another list of the module', '/sports/teams/archive/list', matchRules.plain, undefined],
    ['a list of one record', '/sports/matches/12/squad', matchRules.plain, 'SQUAD'],
    ['a list of one record that is named by its second step', '/sports/bills/12', matchRules.plain, 'BILLS'],
    ['a list of the module that no entry opens', '/sports/awards', matchRules.plain, undefined],
    ['a page of the record itself', '/sports/matches/12/edit', matchRules.plain, undefined],
    ['another module', '/posts/teams/list', matchRules.plain, undefined],
    ['an entry of phones, on a phone', '/sports/coaches/list', matchRules.phoneTitle, 'COACHES'],
    ['an entry of phones, on the web', '/sports/coaches/list', matchRules.webTitle, undefined],
    ['a facility page by its fourth step', '/facilities/facilitiesui/halls/9/view', matchRules.sidebar, 'HALLS'],
    ['the nearest of several pages in one place', '/facilities/facilitiesui/9/halls/edit', matchRules.plain, 'HALLS'],
    ['the first of several that are as near', '/facilities/facilitiesui/gyms/9/view', matchRules.plain, 'ROOMS'],
    ['a conversation', '/messages/chatdetails/5', matchRules.webTitle, 'MESSAGES'],
    ["the phone's list of conversations", '/messages/chatsummary', matchRules.phoneTitle, 'MESSAGES'],
    ['a conversation elsewhere', '/messages/chatdetails/5', matchRules.sidebar, undefined],
    ['a page of the media library', '/digitalassets/7/videos/digitalasset-view', matchRules.webTitle, 'MEDIA'],
    ['through a drop-down entry', '/stats/stats/7/scores/list', matchRules.phoneWindow, 'STATS'],
    ['a drop-down path that is too short', '/stats/stats/7/short', matchRules.phoneWindow, undefined],
  ])('%s', ([, address, rule, page]) => {
    expect(matchRoute(menus, address, rule)?.entry.submenu_page.page_name).toBe(page);
  });
});

describe('entries about one record', () => {
  const [teams, members, sports] = menu('SPORTS', [
    { page: 'TEAMS', navigation_path: '/sports/teams/list' },
    { page: 'MEMBERS', navigation_path: '/sports/members/id/list', parent_submenu_id: 1 },
    { page: 'SPORTS', navigation_path: '/sports/sports/list' },
  ]).submenu as [SubmenuItem, SubmenuItem, SubmenuItem];

  test.for<[string, SubmenuItem | undefined, string, '' | 'disabled', string]>([
    ['open with a record of their parent', teams, '/sports/teams/12/view', '', '/sports/members/12/list'],
    ['wait on its list', teams, '/sports/teams/list', 'disabled', '/sports/members/id/list'],
    [
      'wait while one is created for enterprise 1',
      teams,
      '/sports/teams/1/create',
      'disabled',
      '/sports/members/id/list',
    ],
    ['wait beside a record of another entry', sports, '/sports/sports/12/view', 'disabled', '/sports/members/id/list'],
    ['wait when nothing was chosen', undefined, '/sports/teams/12/view', 'disabled', '/sports/members/id/list'],
  ])('%s', ([, chosen, address, state, path]) => {
    const [first, second] = recordEntries([teams, members], chosen, address);
    expect([first!.class, first!.navigation_path]).toEqual(['', '/sports/teams/list']);
    expect([second!.class, second!.navigation_path]).toEqual([state, path]);
  });

  test('are listed beside their parent and while they are open, not beside other entries', () => {
    const listed = (chosen?: SubmenuItem) =>
      [teams, members, sports].filter((one) => isListedBeside(one, chosen)).length;
    expect([teams, members, sports, undefined].map(listed)).toEqual([3, 3, 2, 2]);
  });

  const items = [item('VIDEOS', '/sports/videos/id/list')];
  test.for([
    ['/sports/teams/12/view', '', '/sports/videos/12/list'],
    ['/teams/12/videos', '', '/sports/videos/12/list'],
    ['/sports/teams/list', 'disabled', '/sports/videos/id/list'],
    ['/config/financesettings/list', '', '/sports/videos/id/list'],
  ] as const)('drop-down entries at %s', ([address, state, path]) => {
    expect(recordItems(items, address)).toMatchObject([{ class: state, navigation_path: path }]);
  });

  test('drop-down entries wait right after their entry was chosen, except those of the finance settings', () => {
    expect(itemsOf({ ...teams, dropdown_menu: items })).toMatchObject([{ class: 'disabled' }]);
    expect(itemsOf({ ...teams, navigation_path: '/config/financesettings/list', dropdown_menu: items })).toMatchObject([
      { class: '' },
    ]);
  });

  test('a drop-down entry that is about no single record can always be opened', () => {
    const rules = [item('RULES', '/sports/rules/list')];
    const open = [{ class: '', navigation_path: '/sports/rules/list' }];
    expect(recordItems(rules, '/sports/teams/list')).toMatchObject(open);
    expect(itemsOf({ ...teams, dropdown_menu: rules })).toMatchObject(open);
  });

  test.each([
    ['/sports/teams/12/stats', 'STATS'],
    ['/sports/teams/12/fans', undefined],
    ['/events/events/list?selectedMenuId=4', 'EVENTS'],
    ['/faqs/list', 'FAQS'],
    ['/groups/groups/list', undefined],
    ['/goalsettings/12/view', 'GOALS'],
  ])('the drop-down entry of the open page: %s', (address, page) => {
    const items = [
      item('STATS', '/sports/teams/:id/stats'),
      item('EVENTS', '/events/events/list'),
      item('FAQS', '/faqs/list'),
      item('GOALS', '/goalsettings/:id/view'),
    ];
    expect(openItem(items, address)?.dropdown_menu_name.page_name).toBe(page);
  });
});
