import { expect, it } from 'vitest';
import type { Notification } from '../../../../domain/notifications/notification.ts';
import type { LoggableTask } from '../../../../domain/work/projects/efforts/day-sheet.ts';
import type { EffortLog } from '../../../../domain/work/projects/efforts/effort-log.ts';
import type { WorkTask } from '../../../../domain/work/projects/work-item.ts';
import type { WorkAbsence } from '../../../../domain/work/workforce/absences/work-absence.ts';
import { midnightOf } from '../../../../domain/work/workforce/time-record.ts';
import type { WorkResource } from '../../../../domain/work/workforce/work-resource.ts';
import type { Stored } from '../../../engine/records/records.ts';
import { dayAtHarbour } from '../../../engine/testing/day-at-harbour.ts';
import { startTestServer } from '../../../engine/testing/test-server.ts';
import type { Visitor } from '../../../engine/testing/visitor.ts';

const server = await startTestServer();
const [emil, supervisor, head, colleague] = await Promise.all([
  server.signIn('harbour.employee'),
  server.signIn('harbour.supervisor'),
  server.signIn('harbour.head'),
  server.signIn('demo.user', 3),
]);
const offered = await emil.get<{ ID: number }[]>('workeffortlogs?type=resources');
const work_resource = { work_resource_id: offered[0]!.ID };
const tasks = (await emil.list<LoggableTask>(`workeffortlogs?type=tasks&work_resource_id=${offered[0]!.ID}`)).rows;
const [first, second] = [...Map.groupBy(tasks, ({ project }) => project.project_id).values()].map(([task]) => task!);
const [submission, yes] = (await emil.list<EffortLog>('workeffortlogs?type=list&condition=APPROVED')).rows[0]!
  .effort_log_actions;
const no = (await emil.list<EffortLog>('workeffortlogs?type=list&condition=REJECTED')).rows[0]!.effort_log_actions[1];

/** The samples reach back two months at most. */
const daysAgo = (days: number) => dayAtHarbour(-days);
const line = (task: LoggableTask, hours_b: string, hours_nb = '') => ({
  work_task: { work_task_id: task._id },
  hours_b,
  hours_nb,
});
const save = (who: Visitor, day: string, effort_log_details: object[], lookup_name = 'SUBMITTED') =>
  who.ask('POST', 'workeffortlogs?action=saveday', {
    work_resource,
    effort_log_date: day,
    effort_log_details,
    status: { lookup_name },
  });
const logsOn = async (day: string) =>
  (await emil.list<EffortLog>(`workeffortlogs?type=list&sort=_id$1&period_from=${day}&period_to=${midnightOf(day, 1)}`))
    .rows;
const answer = (who: Visitor, log: EffortLog, given = yes, action_comment = '') =>
  who.ask('PATCH', `workeffortlogs/${log._id}?action=respond`, {
    project_hours_tot: 99,
    effort_log_actions: log.effort_log_actions.with(-1, { ...given!, action_comment }),
  });
const admin = await server.signIn('harbour.admin');
const task = () => admin.get<Stored<WorkTask>>(`worktasks/${first!._id}`);
const booked = async () => (await task()).total_logged_hours;

it('stores a day as one log per project, and keeps the totals of the day and the task', async () => {
  const { total_logged_hours: before, updatedAt } = await task();
  const day = daysAgo(70);
  await save(emil, day, [line(first!, '0.1', '0.2'), line(second!, '5')], 'CREATED');
  expect(await logsOn(day)).toMatchObject([
    { project_hours_tot: 0.3, status: { lookup_name: 'CREATED' }, supervisor: { work_resource_name: 'Stefan Vogel' } },
    { project_hours_tot: 5, effort_log_status: { tot_hours_b: 5.1, tot_hours_nb: 0.2, tot_hours_tot: 5.3 } },
  ]);
  expect(await booked()).toBe(before);

  await Promise.all([1, 2].map(() => save(emil, day, [line(first!, '3')])));
  const [submitted, draft] = await logsOn(day);
  expect(submitted!.effort_log_actions).toMatchObject([{ action_taken: { lookup_name: 'SUBMITTED' } }]);
  expect(draft).toMatchObject({ status: { lookup_name: 'CREATED' }, effort_log_status: { tot_hours_tot: 8 } });
  // Logging hours doesn't edit the task.
  expect(await task()).toMatchObject({ total_logged_hours: before + 3, updatedAt });
  const currency = { lookup_id: -1, lookup_name: 'JPY' };
  const refusal = { field: 'currency', text: 'FORMS.FIXED' };
  expect((await admin.ask('PUT', `worktasks/${first!._id}`, { currency })).body).toMatchObject(refusal);

  await emil.remove(`workeffortlogs/${draft!._id}`);
  expect(await logsOn(day)).toMatchObject([{ effort_log_status: { tot_hours_tot: 3 } }]);
  await save(emil, day, [line(first!, '')]);
  expect(await logsOn(day)).toMatchObject([{ status: { lookup_name: 'CANCELLED' }, project_hours_tot: 0 }]);
  expect(await booked()).toBe(before);
});

it('tells approvers of effort during an absence, and of an absence on a day of effort', async () => {
  const day = daysAgo(66);
  await save(emil, day, [line(first!, '3'), line(second!, '5')]);
  const [allowance] = await emil.get<Pick<WorkAbsence, 'absence_type'>[]>(
    `workabsences?type=availablesettings&work_resource_id=${work_resource.work_resource_id}`,
  );
  const { absence_type } = allowance!;
  const asked = { work_resource, absence_type, from_date: midnightOf(day, -1), to_date: day };
  const path = `workabsences/${(await emil.post<WorkAbsence>('workabsences', asked))._id}`;
  expect((await supervisor.get<WorkAbsence>(path)).logged).toEqual([{ day, hours: 8 }]);
  expect((await emil.get<WorkAbsence>(path)).logged).toBeUndefined();
  const log = `workeffortlogs/${(await logsOn(day))[0]!._id}`;
  expect((await supervisor.get<EffortLog>(log)).absent).toEqual(absence_type);

  // Whoever leads a project answers its logs, and may not see why somebody is away.
  const { project_id } = first!.project;
  const [leader] = await colleague.get<{ ID: number }[]>('workeffortlogs?type=resources');
  const leads = { work_resource_id: leader!.ID, start_date: daysAgo(1) };
  await admin.put(`workprojects/${project_id}`, { project_leaders: [leads] });
  expect(await colleague.get<EffortLog>(log)).toMatchObject({ may: { respond: true } });
  expect((await colleague.get<EffortLog>(log)).absent).toBeUndefined();
  await admin.put(`workprojects/${project_id}`, { project_leaders: [] });

  await admin.remove(path);
  expect((await supervisor.get<EffortLog>(log)).absent).toBeUndefined();
});

it.each([
  ['a day ahead', emil, -3, [line(first!, '8')], 409],
  ['a day beyond the limit of the settings', emil, 120, [line(first!, '8')], 409],
  ['more than 24 hours over two projects', emil, 71, [line(first!, '20'), line(second!, '5')], 409],
  ['negative hours', emil, 71, [line(first!, '-2')], 400],
  ["a task that is not one's own", emil, 71, [line({ ...first!, _id: 1 }, '2')], 409],
  ["a colleague's day", colleague, 71, [line(first!, '8')], 403],
  ["a guess that a colleague's day is empty", colleague, 71, [line(first!, '')], 403],
])('refuses %s', async (_what, who, ago, lines, status) => {
  expect((await save(who, daysAgo(ago), lines)).status).toBe(status);
  expect(await logsOn(daysAgo(ago))).toEqual([]);
});

it('refuses a day that the month does not have', async () => {
  expect((await save(emil, '2026-04-31', [line(first!, '8')])).status).toBe(400);
});

it('takes one answer from an approver, adds it to the history and nothing else from the body', async () => {
  const [day, before] = [daysAgo(72), await booked()];
  await save(emil, day, [line(first!, '8')]);
  const [log] = await logsOn(day);
  expect((await answer(emil, log!)).status).toBe(403);
  expect((await answer(colleague, log!)).status).toBe(404);
  expect((await answer(supervisor, log!, no)).status).toBe(400);
  expect((await answer(supervisor, log!, submission)).status).toBe(400);

  expect((await answer(head, log!, no, 'Too much')).body).toMatchObject({
    status: { lookup_name: 'REJECTED' },
    project_hours_tot: 8,
    effort_log_actions: [
      log!.effort_log_actions[0],
      { acted_by: log!.supervisor, recorded_by: { f_name: 'Nadia' }, action_comment: 'Too much' },
    ],
  });
  expect(await booked()).toBe(before);
  const told = async (who: Visitor, word: string) =>
    (await who.list(`notifications?type=list&search=${word}`)).rows.length;
  // A supervisor who enters hours has the others to answer still.
  expect((await save(supervisor, daysAgo(73), [line(second!, '1')])).status).toBe(200);
  expect([await told(emil, 'rejected'), await told(supervisor, 'await')]).toEqual([1, 1]);

  await save(emil, day, [line(first!, '6')]);
  expect([await told(emil, 'rejected'), await told(supervisor, 'await')]).toEqual([0, 1]);
  expect((await answer(supervisor, log!)).body).toMatchObject({ code: 'CHANGED_MEANWHILE' });
  const [again] = await logsOn(day);
  const both = await Promise.all([answer(supervisor, again!), answer(head, again!)]);
  expect(both.map(({ status }) => status).toSorted((a, b) => a - b)).toEqual([200, 409]);
  expect((await logsOn(day))[0]!.effort_log_actions).toHaveLength(4);
  expect(await booked()).toBe(before + 6);
  expect((await admin.ask('DELETE', `workeffortlogs/${log!._id}`)).status).toBe(409);
  expect((await save(emil, day, [line(first!, '')])).status).toBe(409);
});

it('takes the hours of whoever is inactivated on their last day until the evening', async () => {
  const path = `workresources/${work_resource.work_resource_id}`;
  const { employment_profile } = await admin.get<WorkResource>(path);
  const saveAfter = async (last: number) => {
    const ended = { effective_end_date: daysAgo(last), is_enabled: false };
    await admin.put(path, { employment_profile: employment_profile.map((line) => ({ ...line, ...ended })) });
    return (await save(emil, daysAgo(74), [line(first!, '2')])).status;
  };
  expect([await saveAfter(1), await saveAfter(0)]).toEqual([409, 200]);
  const [log] = await logsOn(daysAgo(74));
  expect(log!.supervisor).toMatchObject({ work_resource_name: 'Stefan Vogel' });
  await admin.put(path, { employment_profile });
  await emil.remove(`workeffortlogs/${log!._id}`);
});

it('shows members their own logs and those of their people only', async () => {
  const namesFor = async (who: Visitor) =>
    new Set(
      (await who.list<EffortLog>('workeffortlogs?type=list')).rows.map((log) => log.work_resource.work_resource_name),
    );
  expect([...(await namesFor(emil))]).toEqual(['Emil Torres']);
  expect(await namesFor(supervisor)).toContain('Emil Torres');
  expect(offered).toHaveLength(1);
  expect((await colleague.list(`workeffortlogs?type=tasks&work_resource_id=${offered[0]!.ID}`)).rows).toEqual([]);
});

it('waits for the head while the supervisor is away', async () => {
  await save(emil, daysAgo(3), [line(first!, '2')]);
  const [log] = await logsOn(daysAgo(3));
  const waits = () =>
    Promise.all(
      [supervisor, head].map(async (who) =>
        (await who.list<Notification>('notifications?type=list')).rows.some(
          (one) => one.notification_message === 'Hours of your employees await your answer',
        ),
      ),
    );
  expect(await waits()).toEqual([true, false]);
  const turn = (is_enabled: boolean) =>
    admin.ask('PATCH', `workresources/${log!.supervisor!.work_resource_id}`, { is_enabled });
  await turn(false);
  expect(await waits()).toEqual([false, true]);
  await turn(true);
  expect((await waits())[0]).toBe(true);
  await emil.remove(`workeffortlogs/${log!._id}`);
});
