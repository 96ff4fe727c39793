import { expect, test } from 'vitest';
import { bannerAddress, currentBanners, eachOnce, placedCampaigns, type RunningCampaign } from './banner-choice.ts';
import { bannerLogging } from './banner-logging.ts';
import { completedRule } from './delivery-rule.ts';
import { shownBanner } from './sponsor-banner.ts';

const day = (date: string) => `${date}T00:00:00.000Z`;
const TODAY = day('2031-01-01');
const published = [1, 2, 3].map((_id) =>
  shownBanner({ _id, banner_name: `B${_id}`, banner_media_file_path: 'a', banner_media_file_name: 'b' }),
);
const slot = (banner_id: number, from = '2030-12-28', to = '2031-01-03', more = {}) => ({
  banner_id,
  start_date: day(from),
  end_date: day(to),
  ...more,
});
const of = (...banner_details: ReturnType<typeof slot>[]): RunningCampaign => ({ banner_details });

test.each<[string, RunningCampaign[], (number | undefined)[]]>([
  ['a slot across the new year', [of(slot(1))], [1]],
  ['slots that begin or end today', [of(slot(1, '2031-01-01'), slot(2, '2030-01-01', '2031-01-01'))], [1, 2]],
  ['slots of yesterday and tomorrow', [of(slot(1, '2030-12-01', '2030-12-31'), slot(2, '2031-01-02'))], []],
  ['a banner twice, at its later place', [of(slot(1), slot(2)), of(slot(1))], [2, 1]],
  ['weights, which do not count', [of(slot(3, undefined, undefined, { banner_weight: 0 }), slot(1))], [3, 1]],
  ['an expanded banner', [of(slot(0, undefined, undefined, { banner_id: published[1] }))], [2]],
  ['banners of other devices, as one empty entry', [of(slot(8), slot(1), slot(9))], [1, undefined]],
  [
    'what is switched off',
    [{ ...of(slot(1)), is_enabled: false }, of(slot(2, undefined, undefined, { is_enabled: false }))],
    [],
  ],
  ['a campaign without banners', [{}], []],
  [
    'campaigns that end today, are over and have not begun',
    [
      { ...of(slot(1)), start_date: day('2030-12-01'), end_date: TODAY },
      { ...of(slot(2)), start_date: day('2030-12-01'), end_date: day('2030-12-31') },
      { ...of(slot(3)), start_date: day('2031-01-02'), end_date: day('2031-02-01') },
    ],
    [1],
  ],
])('chooses from %s', (_what, campaigns, ids) => {
  expect(eachOnce(currentBanners(campaigns, published, TODAY)).map(({ banner_id }) => banner_id)).toEqual(ids);
});

test.each([
  ['GROUPS', 'TOP', [4, 2]],
  ['GROUPS', 'LIST', []],
  ['GROUPS', 'GRID', undefined],
  ['EVENTS', 'TOP', undefined],
])('%s has in %s the campaigns %j', (page, position, ids) => {
  const place = (key: string, ...placed: number[]) => ({
    position: key,
    campaigns: placed.map((campaign_id) => ({ campaign_id })),
  });
  const groups = { page_id: 1, page_name: 'GROUPS' };
  const configurations = [
    { page: groups, positions: [place('TOP', 4, 2), place('LIST'), place('TOP', 7)] },
    { page: groups, positions: [place('GRID', 9)] },
  ];
  expect(placedCampaigns(configurations, { page, position })).toEqual(ids);
});

test.each([
  ['example.org/a', 'http://example.org/a'],
  ['example.org:8080/a', 'http://example.org:8080/a'],
  [' https://example.org ', 'https://example.org'],
  ['javascript:alert(1)//http://', undefined],
  ['javascript:1/alert(1)//http://', undefined],
  ['java\tscript:alert(1)//https://', undefined],
  ['mailto:a@example.org', undefined],
  ['', undefined],
])('the destination %j opens %s', (url, address) => expect(bannerAddress(url)).toBe(address));

const ADDRESSES = 'Dont_log_any_statistics_for_viewers_using_any_of_the_following_IP_addresses';
const AGENTS = 'Dont_log_statistics_from_clients_with_any_of_the_following_strings_in_their_user-agent_(one-per-line)';
const ONLY = 'Only_log_statistics_from_clients_with_any_of_the_following_strings_in_their_user-agent_(one-per-line)';

test.each([
  [{}, true],
  [{ Log_a_click_every_time_a_viewer_clicks_on_a_banner: false }, false],
  [{ [ADDRESSES]: '10.0.0.9, 10.0.0.1' }, false],
  [{ [ADDRESSES]: '10.0.0.10' }, true],
  [{ [AGENTS]: 'spider\nkiosk\n' }, false],
  [{ [ONLY]: 'Tablet' }, false],
  [{ [ONLY]: 'Kiosk', [ADDRESSES]: '10.0.0.1' }, true],
])('with %j a click is logged: %s', (settings, isLogged) => {
  const all = { Log_a_click_every_time_a_viewer_clicks_on_a_banner: true, ...settings };
  expect(bannerLogging(all, { ip: '::ffff:10.0.0.1', agent: 'Lobby Kiosk/2' }).Clicks).toBe(isLogged);
});

test('a rule keeps its interval in seconds and in parts, and names its languages', () => {
  const rule = completedRule({
    delivery_rule_variable: { lookup_id: 1, lookup_name: 'CLIENT_LANGUAGE' },
    ipaddress: 'left over',
    languages: [{ language_id: 3 }, { language_id: 1 }],
    limit_banner_views_total: 9,
    limit_banner_views_per_session: 2,
    reset_hour_counters_after: 1,
    reset_min_counters_after: 63,
    reset_sec_counters_after: 4,
  });
  expect(rule).toMatchObject({
    delivery_rule_value_display: 'Español:English',
    reset_hour_counters_after: 2,
    reset_min_counters_after: 3,
    delivery_capping_per_visitor: { limit_banner_views_total: 9, reset_view_counters_after: 7384 },
  });
});
