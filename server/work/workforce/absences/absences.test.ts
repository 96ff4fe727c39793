import { expect, it } from 'vitest';
import type { ConfigOption } from '../../../../domain/admin/config/config-option.ts';
import { laidOver } from '../../../../domain/admin/users/rights-matrix.ts';
import type { RoleRights } from '../../../../domain/admin/users/role-rights.ts';
import type { Notification } from '../../../../domain/notifications/notification.ts';
import type { WorkAbsenceSetting } from '../../../../domain/work/workforce/absences/absence-setting.ts';
import { durationOf, type WorkAbsence } from '../../../../domain/work/workforce/absences/work-absence.ts';
import type { ApprovalSettingsRow } from '../../../../domain/work/workforce/approval-settings.ts';
import type { WorkResource } from '../../../../domain/work/workforce/work-resource.ts';
import { dayAtHarbour as day } from '../../../engine/testing/day-at-harbour.ts';
import { startTestServer } from '../../../engine/testing/test-server.ts';
import type { Visitor } from '../../../engine/testing/visitor.ts';

const server = await startTestServer();
const [dev, supervisor, head, colleague, admin] = await Promise.all([
  server.signIn('demo.user', 3),
  server.signIn('harbour.supervisor'),
  server.signIn('harbour.head'),
  server.signIn('harbour.employee'),
  server.signIn('harbour.admin'),
]);
const id = (await dev.get<{ ID: number }[]>('workabsences?type=resources'))[0]!.ID;
const samples = (await admin.list<WorkAbsence>('workabsences?type=list')).rows;
const [yes, no] = ['YES', 'NO'].map((name) =>
  samples.flatMap((one) => one.absence_log_actions).find((entry) => entry.action_taken?.lookup_name === name)!,
);
const settings = async (query: string) =>
  (await admin.list<WorkAbsenceSetting>(`workabsencesettings?type=list&${query}`)).rows;
const annual = (await settings('level=enterprise')).find((one) => one.absence_type.lookup_name === 'ANNUAL_LEAVE')!;

const ask = (who: Visitor, from: number, to: number, more = {}) =>
  who.ask('POST', 'workabsences', {
    work_resource: { work_resource_id: id },
    absence_type: annual.absence_type,
    from_date: day(from),
    to_date: day(to),
    ...more,
  });
const asked = async (from: number, to: number) => (await ask(dev, from, to)).body as WorkAbsence;
const answer = (who: Visitor, absence: WorkAbsence, given = yes) =>
  who.ask('PATCH', `workabsences/${absence._id}?action=respond`, {
    absence_log_actions: absence.absence_log_actions.with(-1, given!),
  });
const BALANCE = `workabsences?type=availablesettings&work_resource_id=${id}&absence_type=ANNUAL_LEAVE`;
const balance = async () => (await dev.get<WorkAbsenceSetting[]>(BALANCE))[0]!;

it.each([
  ['2027-03-30T23:00:00Z', '2027-04-02', 4],
  ['2026-12-28', '2026-12-30', 3],
  ['2026-12-28', '2026-12-29', 2],
  ['2026-12-28', '2026-12-28', 1],
])('counts the days from %s to %s, both included', (from, to, days) => {
  expect(durationOf(from, to)).toBe(days);
});

it('charges the allowance once on approval, and gives the days back on a change, a rejection or a removal', async () => {
  const forged = { duration: 0, status: { lookup_id: 1, lookup_name: 'APPROVED' }, absence_log_actions: [yes] };
  const absence = (await ask(dev, 100, 104, forged)).body as WorkAbsence;
  const told = async (who: Visitor) =>
    (await who.list<Notification>('notifications?type=list')).rows
      .filter(({ object }) => object?.object_id === absence._id)
      .map((one) => one.notification_message.replace(/ from .*\d{4}/, ''));
  expect(await told(supervisor)).toEqual(['The absence of Dev Anand awaits your answer']);
  expect(absence).toMatchObject({
    duration: 5,
    available_pre: 28,
    available_post: 23,
    approver: 'Stefan Vogel',
    status: { lookup_name: 'SUBMITTED' },
    absence_log_actions: [{ acted_by: { work_resource_name: 'Dev Anand' } }],
  });
  expect((await answer(dev, absence)).status).toBe(403);
  const both = await Promise.all([answer(supervisor, absence), answer(head, absence)]);
  expect(both.map(({ status }) => status).toSorted((a, b) => a - b)).toEqual([200, 409]);
  expect((await balance()).used).toBe(5);
  expect([await told(supervisor), await told(dev)]).toEqual([[], ['Your absence was approved']]);

  const path = `workabsences/${absence._id}`;
  expect(await dev.put(path, { reason: 'Sailing' })).toMatchObject({ status: { lookup_name: 'APPROVED' } });
  const shorter = await dev.put<WorkAbsence>(path, { to_date: day(102) });
  expect(shorter).toMatchObject({ status: { lookup_name: 'SUBMITTED' }, available_pre: 28, available_post: 25 });
  expect([(await told(supervisor)).length, await told(dev)]).toEqual([1, []]);
  const [opened] = (await settings(`work_resource.work_resource_id=${id}`)).filter(({ used }) => used === 0);
  const approved = (await answer(head, shorter)).body as WorkAbsence;
  expect([approved.approver, (await balance()).used]).toEqual(['Nadia Brandt', 3]);
  // The allowance's form sends the days used, too.
  const { _id, updatedAt } = opened!;
  const late = { used: 0, maximum_permitted: 30 };
  expect((await admin.ask('PUT', `workabsencesettings/${_id}`, late, { 'if-match': updatedAt })).status).toBe(409);
  const rejected = (await answer(supervisor, approved, no)).body as WorkAbsence;
  expect([rejected.absence_log_actions.length, (await balance()).used]).toEqual([5, 0]);
  expect(await told(dev)).toEqual(['Your absence was rejected']);
  await answer(supervisor, rejected);
  await dev.remove(path);
  expect((await balance()).used).toBe(0);
});

it('waits for the head once the supervisor has left', async () => {
  const absence = (await ask(dev, 200, 201)).body as WorkAbsence;
  const told = async () => {
    const inboxes = [supervisor, head].map((one) => one.list<Notification>('notifications?type=list'));
    return (await Promise.all(inboxes)).map(
      ({ rows }) => rows.filter(({ object }) => object.object_id === absence._id).length,
    );
  };
  const counts = [await told()];
  const path = `workresources/${absence.supervisor!.work_resource_id}`;
  const { employment_profile } = await admin.get<WorkResource>(path);
  // Who is told goes by UTC's day, which may be one behind.
  const ended = employment_profile.map((line) => ({ ...line, effective_end_date: day(-2), is_enabled: false }));
  const changes = [{ is_enabled: false }, { is_enabled: true }, { employment_profile: ended }, { employment_profile }];
  for (const change of changes) {
    await admin.ask('PATCH', path, change);
    counts.push(await told());
  }
  // A supervisor who is an external user by now can't open it.
  const [{ _id: profile }] = (await supervisor.list<{ _id: number }>('userprofiles')).rows as [{ _id: number }];
  for (const lookup_name of ['ENTERPRISE_EXTERNAL_USER', 'ENTERPRISE_END_USER']) {
    await admin.put(`userprofiles/${profile}`, { user_role: { lookup_id: -1, lookup_name } });
    counts.push([(await told())[1]!]);
  }
  // Nor can one whose user type lacks the page.
  const [member] = (await admin.list<RoleRights>('rolerightsbypage?type=list&limit=100')).rows.filter(
    ({ user_role, user_type_id }) => user_role.lookup_name === 'ENTERPRISE_END_USER' && !user_type_id,
  );
  const { user_role, role_rights } = await admin.get<RoleRights>(`rolerightsbypage/${member!._id}`);
  const { _id: user_type_id } = await admin.post('usertypes', {
    user_role,
    user_type_display_name: 'Porters',
    description: '-',
  });
  const closed = laidOver(role_rights, new Map([['WORK_ABSENCES', false]]));
  await admin.post('rolerightsbypage', { user_role, user_type_id, role_rights: closed });
  for (const user_types of [[{ user_type_id }], []]) {
    await admin.put(`userprofiles/${profile}`, { user_types });
    counts.push([(await told())[1]!]);
  }
  expect(counts).toEqual([[1, 0], [0, 1], [1, 0], [0, 1], [1, 0], [1], [0], [1], [0]]);
  await dev.remove(`workabsences/${absence._id}`);
});

it('refuses reversed dates, overlaps, changes after the start, and colleagues', async () => {
  const [ahead, begun] = [await asked(110, 112), await asked(-100, -99)];
  const refusals = [
    await ask(dev, 121, 120),
    await ask(dev, 112, 114),
    await ask(dev, 120, 120, { replacement: id }),
    await dev.ask('PUT', `workabsences/${begun._id}`, { to_date: day(-100) }),
    await dev.ask('DELETE', `workabsences/${begun._id}`),
    await ask(colleague, 120, 120),
    await colleague.ask('GET', `workabsences/${ahead._id}`),
    await colleague.ask('GET', BALANCE),
  ];
  expect(refusals.map(({ status }) => status)).toEqual([400, 409, 409, 403, 403, 403, 404, 403]);
  expect(refusals[5]!.body).toMatchObject({ text: 'WORK_ABSENCES.NOT_THEIR_APPROVER' });
  await admin.remove(`workabsences/${begun._id}`);
});

it("passes the entity's allowance on to people, except to those who have their own", async () => {
  await admin.post('workabsencesettings?action=derive', { work_resource_id: id });
  const own = await settings(`work_resource.work_resource_id=${id}`);
  expect(own).toHaveLength(4);
  await admin.put(`workabsencesettings/${annual._id}`, { maximum_permitted: 30 });
  expect((await balance()).maximum_permitted).toBe(30);
  const mine = own.find((one) => one.absence_type.lookup_name === 'ANNUAL_LEAVE')!;
  await admin.put(`workabsencesettings/${mine._id}`, { maximum_permitted: 12 });
  await admin.put(`workabsencesettings/${annual._id}`, { maximum_permitted: 28 });
  expect((await balance()).maximum_permitted).toBe(12);
  expect((await admin.ask('POST', 'workabsencesettings', annual)).status).toBe(409);
  const twice = ['T00:00:00.000Z', 'T10:00:00.000Z'].map((time) => ({ date: `2027-05-01${time}` }));
  expect((await admin.ask('PUT', `workabsencesettings/${annual._id}`, { listing: twice })).status).toBe(409);
});

it('offers the one person who is asked for, to those who may ask for their absence', async () => {
  const offered = (who: Visitor) => who.get<{ ID: number }[]>(`workabsences?type=resources&work_resource_id=${id}`);
  expect([await offered(supervisor), await offered(colleague)]).toMatchObject([[{ ID: id }], []]);

  // Somebody inactivates the profile on the last day, and the work goes on until the evening.
  const path = `workresources/${id}`;
  const { employment_profile } = await admin.get<WorkResource>(path);
  const ended = employment_profile.map((line) => ({ ...line, effective_end_date: day(0), is_enabled: false }));
  await admin.put(path, { employment_profile: ended });
  expect(await offered(supervisor)).toMatchObject([{ ID: id }]);
  await admin.put(path, { employment_profile });
});

it('obeys the approval matrix', async () => {
  const absence = await asked(130, 130);
  const options = (await admin.list<ConfigOption>('configoptions?type=list')).rows;
  const option = options.find((one) => one.configoption_name === 'approvalSettings')!;
  const { approversjson } = option.configoption_json as { approversjson: ApprovalSettingsRow[] };
  Object.assign(
    approversjson.find((row) => row.page_name === 'W-Absence')!,
    {
      supervisor: { view: true, create_edit_approve: false },
      financeexecutive: { view: false, create_edit_approve: false },
      buhead: { view: false, create_edit_approve: false },
    },
  );
  await admin.put(`configoptions/${option._id}`, { configoption_json: { approversjson } });
  const sees = async (account: string) =>
    (await (await server.signIn(account)).ask('GET', `workabsences/${absence._id}`)).status;
  expect([await sees('harbour.hr'), await sees('harbour.finance')]).toEqual([200, 404]);
  const statuses = [await answer(supervisor, absence), await answer(head, absence), await answer(admin, absence)];
  expect(statuses.map(({ status }) => status)).toEqual([403, 404, 200]);
});
