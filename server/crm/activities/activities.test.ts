import { expect, test } from 'vitest';
import { activityHost } from '../../../domain/crm/activities/activity-hosts.ts';
import type { ActivityMemo } from '../../../domain/crm/activities/activity.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { setRights } from '../../engine/testing/set-rights.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const [admin, stranger] = await Promise.all([server.signIn('ridge.admin'), server.signIn('harbour.admin')]);

const firstOf = async <T = StoredRecord>(path: string, who = admin) =>
  (await who.list<T>(`${path}?type=list`)).rows[0]!;
const { call_type, script, assigned_to } = await firstOf<ActivityMemo>('activities');
const about = (page_name: string, object_id: number) => ({ object_type: { page_name }, object_id, object_name: '?' });
const write = (page: string, id: number, more = {}) =>
  admin.ask('POST', 'activities', {
    enterpriseData: { enterprise_id: 1 },
    object: about(page, id),
    description: 'Rang back.',
    call_type,
    script,
    assigned_to,
    ...more,
  });

test.each([
  ['EVENTS', 'events'],
  ['POLLS', 'polls'],
  ['SURVEYS', 'surveys'],
  ['RESERVATIONS', 'facilityreservations'],
  ['FACILITIES', 'facilities'],
  ['GROUP', 'groups'],
  ['DONATE_PROJECTS', 'donateprojects'],
  ['ENTERPRISES', 'enterprises'],
  ['USERS', 'userprofiles'],
  ['STAR', 'stars'],
  ['TEAM', 'teams'],
  ['TOURNAMENTS', 'tournaments'],
  ['TOURNAMENT_EVENTS', 'tournamentevents'],
  ['REPORTS', 'reports'],
  ['DASHBOARD', 'dashboards'],
  ['CLIENT', 'clients'],
  ['WORK_RESOURCES', 'workresources'],
  ['CRM_ACCOUNTS', 'crmaccounts'],
  ['CRM_SALESREPS', 'crmsalesreps'],
  ['CRM_OPPORTUNITIES', 'crmopportunities'],
  ['CRM_QUOTES', 'crmquotes'],
])('a record of %s takes an activity, under its own name', async (page, path) => {
  const { _id } = await firstOf(path);
  const { body } = await write(page, _id);
  expect(body).toMatchObject({
    enterprise: { enterprise_id: 1 },
    object: { object_id: _id, object_name: expect.not.stringMatching(/^(\?|undefined|)$/) },
    createdBy: { FULL_NAME: 'Rita Vance' },
  });
  const ofRecord = `activities?type=list&object.object_id=${_id}&object.object_type.page_name=${page}`;
  expect((await admin.list<ActivityMemo>(ofRecord)).rows[0]?._id).toBe((body as ActivityMemo)._id);
});

test("none is written on a page that has them off, or on another enterprise's record", async () => {
  const foreign = await firstOf('crmaccounts', stranger);
  expect((await write('BRANCHES', (await firstOf('branches'))._id)).status).toBe(400);
  expect((await write('CRM_ACCOUNTS', foreign._id)).status).toBe(400);
  const subject = `activities?type=subject&object_type=CRM_ACCOUNTS&object_id=${foreign._id}`;
  expect([(await admin.ask('GET', subject)).status, (await stranger.ask('GET', subject)).status]).toEqual([404, 200]);
});

test('an edit changes neither what an activity is about nor its enterprise', async () => {
  const stored = await firstOf<ActivityMemo>('activities');
  const change = { description: 'Changed', enterpriseData: { enterprise_id: 2 }, object: about('EVENTS', 1) };
  expect((await admin.ask('PUT', `activities/${stored._id}`, change)).body).toMatchObject({
    description: 'Changed',
    object: stored.object,
    enterprise: stored.enterprise,
  });
});

test('notes are for those who may open the page of their record, and for whom they are assigned to', async () => {
  const office = await server.signIn('ridge.office');
  const { _id: user_profile_id } = await firstOf('userprofiles', office);
  const [employee, account] = [await firstOf('workresources'), await firstOf('crmaccounts')];
  const notes = [
    await write('WORK_RESOURCES', employee._id),
    await write('CRM_ACCOUNTS', account._id),
    await write('WORK_RESOURCES', employee._id, { assigned_to: { user_profile_id } }),
  ].map(({ body }) => (body as ActivityMemo)._id);
  const seen = async () => {
    const { rows } = await office.list<ActivityMemo>('activities?type=list');
    return notes.map((id) => rows.some(({ _id }) => _id === id));
  };
  expect(await seen()).toEqual([true, true, true]);

  await setRights(admin, 'ADMIN', { 'WORK_RESOURCES/actions/view': false });
  expect(await seen()).toEqual([false, true, true]);
  expect((await office.ask('GET', `activities/${notes[0]}`)).status).toBe(404);
});

test('activities take the new name of their record', async () => {
  const { _id } = await firstOf('crmaccounts');
  const { body } = await write('CRM_ACCOUNTS', _id);
  await admin.put(`crmaccounts/${_id}`, { account_name: 'Larch & Sons' });
  const { object, updated_by } = await admin.get<ActivityMemo>(`activities/${(body as ActivityMemo)._id}`);
  expect([object.object_name, updated_by]).toEqual(['Larch & Sons', (body as ActivityMemo).updated_by]);
});

test('activities are deleted with their record', async () => {
  const { _id } = await firstOf('polls');
  const { body } = await write('POLLS', _id);
  expect((await admin.ask('DELETE', `polls/${_id}`)).status).toBeLessThan(300);
  expect((await admin.ask('GET', `activities/${(body as ActivityMemo)._id}`)).status).toBe(404);
});

test.each([
  ['TASKS', false, 'TASKS'],
  ['PROJECT_TASKS', true, 'TASKS'],
  ['PROJECT_TASKS', false, undefined],
  ['BOOKS', true, undefined],
])('the activities of %s (below a record: %s) are kept under %s', (name, isBelow, host) => {
  const page = (page_name: string, table: string, is_activity_enabled: unknown) => ({
    module: { page_name, underlying_tables: [{ name: table }] },
    module_settings: { is_activity_enabled },
  });
  const pages = [page('PROJECT_TASKS', 'tasks', false), page('TASKS', 'tasks', true), page('BOOKS', 'books', 'true')];
  expect(activityHost(pages, name, isBelow)).toBe(host);
});
