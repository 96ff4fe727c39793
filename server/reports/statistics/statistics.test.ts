import { expect, it } from 'vitest';
import type { PageStat, StatDefinition } from '../../../domain/reports/statistics/stat-definition.ts';
import type { StatSetting } from '../../../domain/reports/statistics/stat-setting.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const [admin, member, harbour] = await Promise.all([
  server.signIn('ridge.admin'),
  server.signIn('ridge.member'),
  server.signIn('harbour.admin'),
]);
const shown = (person = admin, more = '') =>
  person.get<PageStat[]>(`statdefinations?type=pagelevelstats&page=FACILITIES&enterprise.enterprise_id=1${more}`);
const names = async (person = admin) => (await shown(person)).map(({ stat_display_name }) => stat_display_name);
const [setting] = (await admin.list<StatSetting>('statsettings?type=list&page.page_name=FACILITIES')).rows;
const open = await admin.get<StatDefinition>(`statdefinations/${setting!.enabled_stats[0]!.ID}`);
const settingPath = `statsettings/${setting!._id}`;

it('gives each tile the figure of the records that it selects', async () => {
  const [count, share] = await shown();
  const condition = ({ whereCond }: PageStat) => `type=list&condition=${encodeURIComponent(JSON.stringify(whereCond))}`;
  const total = async (query: string) => (await admin.list(`facilities?${query}`)).totalCount;
  const [all, planned] = [await total('type=list'), await total(condition(share!))];
  expect(planned).toBeLessThan(all);
  expect(count!.stat_html).toBe(`<span class=&#34;bg-success&#34;>${await total(condition(count!))}</span>`);
  expect(share!.stat_html).toContain(`>${Math.round((planned / all) * 100)}%<`);
  expect((await shown(admin, '&search=nowhere'))[0]!.stat_html).toContain('>0<');
  expect((await admin.ask('GET', `events?${condition(count!)}`)).status).toBe(400);
  expect((await harbour.ask('GET', `facilities?${condition(count!)}`)).status).toBe(400);
  expect(await shown(harbour)).toEqual([]);
});

it('refuses a faulty query, a second setting of a page and statistics of another page', async () => {
  const faulty = await admin.ask('PUT', `statdefinations/${open._id}`, { stats_query: '{"tablename":"nothing"}' });
  expect(faulty.status).toBe(409);
  expect((await admin.ask('POST', 'statsettings', setting)).status).toBe(409);
  const [other] = (await admin.list<StatDefinition>('statdefinations?type=list&page.page_name=POST')).rows;
  expect((await admin.ask('PUT', settingPath, { enabled_stats: [{ ID: other!._id }] })).status).toBe(400);
});

it('shows what is set and enabled, to those who could list its records', async () => {
  const ledger = await admin.post<StatDefinition>('statdefinations', {
    ...open,
    stat_name: 'Ledger',
    seq_number: 0,
    stats_query: '{ "tablename": "financejournalentries", "columns": { "value": { "count": true } } }',
  });
  expect(await names()).not.toContain('Ledger');
  await admin.put(settingPath, { enabled_stats: [{ ID: open._id }, { ID: ledger._id }] });
  expect(await names()).toEqual(['Ledger', 'Open facilities']);
  expect((await shown())[0]!.whereCond).toBeUndefined();
  expect(await names(member)).not.toContain('Ledger');

  await admin.ask('PATCH', `statdefinations/${open._id}`, { is_enabled: false });
  expect(await names()).toEqual(['Ledger']);
  expect((await harbour.ask('POST', 'statsettings?action=remove', { ids: [setting!._id] })).status).toBe(403);
  await admin.post('statsettings?action=remove', { ids: [setting!._id] });
  expect(await names()).toEqual([]);
});
