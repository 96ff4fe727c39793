import { expect, it } from 'vitest';
import type { Dashboard } from '../../../domain/reports/dashboards/dashboard.ts';
import type { WidgetDefinition, WidgetResult } from '../../../domain/reports/dashboards/widget-definition.ts';
import { liveKindOf } from '../../../domain/reports/dashboards/widget-markers.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const [admin, member, harbour] = await Promise.all([
  server.signIn('ridge.admin'),
  server.signIn('ridge.member'),
  server.signIn('harbour.admin'),
]);
const widgets = (await admin.list<WidgetDefinition>('widgetdefinitions?type=list')).rows;
const named = (name: string) => widgets.find(({ widget_name }) => widget_name === name)!;
const resultPath = ({ _id }: WidgetDefinition, more = '') => `widgetdefinitions?type=result&widget_id=${_id}${more}`;
const types = named('Groups').widget_html.map(({ device_type }) => device_type);
const place = (name: string, x = 0) => ({ widget_id: named(name)._id, x, y: 0, cols: 2, rows: 1 });
const draft = (...groups: object[][]) => ({
  dashboard_name: 'Library',
  description: 'At the desk',
  dashboard_type: types.slice(0, 2),
  widgets: groups.map((placed, i) => ({ device_type: types[i], widgets: placed })),
});

it('has figures for every sample widget', async () => {
  for (const person of [admin, harbour])
    for (const widget of (await person.list<WidgetDefinition>('widgetdefinitions?type=list')).rows) {
      const [result] = await person.get<WidgetResult[]>(resultPath(widget));
      if (!liveKindOf(result!.widget_html)) expect(result!.value, widget.widget_name).not.toEqual([]);
    }
});

it("lets the platform change its boards' widgets, some of which have the same name", async () => {
  const platform = await server.signIn('super.admin');
  for (const { _id, widget_name } of (await platform.list<WidgetDefinition>('widgetdefinitions?type=list')).rows) {
    const address = `widgetdefinitions/${_id}`;
    expect((await platform.ask('PUT', address, await platform.get(address))).status, widget_name).toBe(200);
  }
});

it('runs a widget with its parameters, as the caller and within the enterprise', async () => {
  const since = (day: string) =>
    resultPath(named('Events by month'), `&parameters=${encodeURIComponent(`&since=${day}`)}`);
  expect((await member.get<WidgetResult[]>(since('01-Jan-2000')))[0]!.value).not.toEqual([]);
  expect((await member.get<WidgetResult[]>(since('01-Jan-2999')))[0]!.value).toEqual([]);
  expect((await harbour.ask('GET', resultPath(named('Groups')))).status).toBe(404);

  const { widget_theme } = named('Groups');
  const ledger = await admin.post<WidgetDefinition>('widgetdefinitions', {
    widget_name: 'Ledger',
    description: 'Entries',
    widget_theme,
    widget_query: '{ "tablename": "financejournalentries", "columns": { "value": { "count": true } } }',
    widget_html: types.map((device_type, i) => ({
      device_type,
      widget_html: ['<b>{{value}}</b>', '', '', 'Small'][i],
    })),
  });
  expect(ledger.widget_html.map(({ widget_html }) => widget_html.length)).toEqual([16, 16, 16, 5]);
  expect(await admin.get(resultPath(ledger, '&device=mobile'))).toMatchObject([{ widget_html: 'Small' }]);
  expect((await member.ask('GET', resultPath(ledger))).status).toBe(403);
  await admin.ask('PATCH', `widgetdefinitions/${ledger._id}`, { is_enabled: false });
  expect((await admin.ask('GET', resultPath(ledger))).status).toBe(410);
});

it.each([
  [
    'an unknown column',
    { widget_query: `const dynamicParams = ['since'];{"tablename":"events","columns":["titel"]}` },
    409,
  ],
  ['a parameter that is no longer declared', { widget_query: '{"tablename":"events","columns":["event_name"]}' }, 400],
  ['no HTML for the first device type', { widget_html: [{ device_type: types[0], widget_html: '' }] }, 400],
])('refuses a widget with %s', async (_what, change, status) => {
  expect((await admin.ask('PUT', `widgetdefinitions/${named('Events by month')._id}`, change)).status).toBe(status);
});

it.each([
  ['widgets on the second device type only', [[], [place('Groups')]]],
  ['a widget beyond the grid', [[place('Groups', 99)]]],
  ['a broken parameter', [[{ ...place('Groups'), widget_params: [{}] }]]],
])('refuses a dashboard with %s', async (_what, groups) => {
  expect((await admin.ask('POST', 'dashboards', draft(...groups))).status).toBe(400);
});

it('refuses a widget that is placed twice on one device type', async () => {
  expect((await admin.ask('POST', 'dashboards', draft([place('Groups'), place('Groups', 2)]))).status).toBe(409);
});

it('fills empty device types from the first, and arranges one without touching anything else', async () => {
  const made = await admin.post<Dashboard>('dashboards', draft([place('Groups')]));
  const entry = { widget_name: 'Groups', x: 0, widget_enabled: true, createdAt: made.createdAt };
  expect(made.widgets).toMatchObject([{ widgets: [entry] }, { widgets: [entry] }]);

  const path = `dashboards/${made._id}`;
  const moved = (x: number) => draft([{ ...place('Groups', x), widget_enabled: false }, place('Posts')]);
  expect((await member.ask('PATCH', `${path}?action=arrange`, moved(4))).status).toBe(403);
  expect((await admin.ask('PATCH', `${path}?action=arrange`, moved(-1))).status).toBe(400);
  await admin.ask('PATCH', `${path}?action=arrange`, moved(4));
  expect((await member.get<Dashboard>(path)).widgets).toMatchObject([
    { widgets: [{ ...entry, x: 4 }] },
    made.widgets[1],
  ]);

  await admin.put(path, { is_enabled: false });
  expect((await member.ask('GET', path)).status).toBe(404);
});
