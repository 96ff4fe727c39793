import { expect, it } from 'vitest';
import type { ConfigOption } from '../../../../domain/admin/config/config-option.ts';
import type { ServerError } from '../../../../domain/records/list-reply.ts';
import type { PayProfile } from '../../../../domain/work/workforce/pay-profile.ts';
import type { RunStatusEntry } from '../../../../domain/work/workforce/pay/pay-run.ts';
import type { AttendanceDetail, WorkAttendance } from '../../../../domain/work/workforce/pay/work-attendance.ts';
import type { PayrollDetail, WorkPayroll } from '../../../../domain/work/workforce/pay/work-payroll.ts';
import type { WorkResource } from '../../../../domain/work/workforce/work-resource.ts';
import { dayAtHarbour } from '../../../engine/testing/day-at-harbour.ts';
import { startTestServer } from '../../../engine/testing/test-server.ts';
import type { Visitor } from '../../../engine/testing/visitor.ts';

const server = await startTestServer();
const at = (name: string) => server.signIn(`harbour.${name}`);
const [admin, hr, hrManager, hrAdmin] = [
  await at('admin'),
  await at('hr'),
  await at('hr.manager'),
  await at('hr.admin'),
];
const finance = [await at('finance'), await at('finance.manager'), await at('finance.admin')] as const;

type Run = WorkAttendance & WorkPayroll;
const ask = async (who: Visitor, path: string, body: object = {}) => {
  const answer = await who.ask('PATCH', path, body);
  return answer.status === 200 ? 200 : ((answer.body as ServerError).text ?? answer.status);
};
/** This month's run at the head office. */
const pathOf = async (collection: string) =>
  `${collection}/${(await admin.list(`${collection}?type=list&sort=start_date$-1`)).rows[0]!._id}`;
const approve = (path: string, ...approvers: readonly Visitor[]) =>
  approvers.reduce<Promise<unknown[]>>(
    async (answers, who) => [...(await answers), await ask(who, `${path}?action=approve`)],
    Promise.resolve([]),
  );
const read = (path: string) => admin.get<Run>(path);
const lastOf = async (path: string): Promise<RunStatusEntry> => (await read(path)).statuses.at(-1)!;

it('whoever has left approves nothing, until their contract is prolonged', async () => {
  const path = await pathOf('workattendances');
  const { _id } = (await admin.list<WorkResource>('workresources?type=list&search=Winter')).rows[0]!;
  const { employment_profile } = await admin.get<WorkResource>(`workresources/${_id}`);
  const prolongUntil = (effective_end_date: string | null) =>
    admin.put(`workresources/${_id}`, {
      employment_profile: employment_profile.map((line) => (line.is_enabled ? { ...line, effective_end_date } : line)),
    });
  const turn = async () => {
    const { approveAccess, next_approvers } = await hrManager.get<Run>(path);
    return [approveAccess, next_approvers!.includes('Helga Winter')];
  };
  expect(await turn()).toEqual([true, true]);
  await prolongUntil(dayAtHarbour(-2));
  expect([await turn(), await approve(path, hrManager)]).toEqual([[false, false], [409]]);
  await prolongUntil(null);
  expect(await turn()).toEqual([true, true]);

  // Somebody inactivates the profile on the last day, and the work goes on until the evening.
  const inactive = { is_enabled: false, effective_end_date: dayAtHarbour() };
  await admin.put(`workresources/${_id}`, {
    employment_profile: employment_profile.map((line) => (line.is_enabled ? { ...line, ...inactive } : line)),
  });
  expect(await turn()).toEqual([true, true]);
  await admin.put(`workresources/${_id}`, { employment_profile });
});

it('an attendance whose hours change starts again with its first approver, and says who changed what', async () => {
  const path = await pathOf('workattendances');
  const [first, second] = (await read(path)).attendance_details as [AttendanceDetail, AttendanceDetail];
  const enter = (row: AttendanceDetail, misc_hours_adjust_plus: number) => ({
    attendance_details: [{ work_resource: row.work_resource, misc_hours_adjust_plus }],
  });
  expect(await approve(path, hrManager, hrAdmin)).toEqual([200, 200]);

  // What changes nothing takes nothing back.
  const same = await hr.get<Run>(path);
  expect(await ask(hr, path, { ...same, statuses: [...same.statuses, { comment: 'Looked at again' }] })).toBe(200);
  expect((await lastOf(path)).status.lookup_name).toBe('APPROVED_HR_ADMIN');

  // Nobody approves along with a change that the others haven't seen.
  const { statuses } = await read(path);
  const closes = { statuses: [...statuses, { status: await closedCode() }] };
  expect(await ask(admin, path, { ...enter(second, 3), ...closes })).toBe('WORK_PAY_RUNS.GOES_BACK');
  expect((await read(path)).statuses).toEqual(statuses);

  expect(await ask(hr, path, enter(first, 5))).toBe(200);
  expect(await lastOf(path)).toMatchObject({
    status: { lookup_name: 'CREATED' },
    actedBy: 'Paula Richter',
    changed: {
      figures: [
        {
          name: first.work_resource.work_resource_name,
          before: first.new_pay_hours,
          after: first.new_pay_hours + 5,
        },
      ],
    },
  });
  expect(await approve(path, admin, hrManager, hr, hrManager, hrAdmin)).toEqual([409, 409, 200, 200, 200]);

  // So it does for whoever changes the period, or sends it back.
  const { start_date, end_date } = await read(path);
  const earlier = new Date(Date.parse(end_date) - 86_400_000).toISOString();
  expect(await ask(hr, path, { end_date: earlier })).toBe(200);
  expect(await lastOf(path)).toMatchObject({ changed: { from: { start_date, end_date } } });
  expect(await ask(hr, path, { end_date })).toBe(200);
  expect(await approve(path, hr, hrManager)).toEqual([200, 200]);
  const run = await read(path);
  expect(await ask(hr, path, { statuses: [...run.statuses, { status: run.statuses[0]!.status }] })).toBe(200);
  expect(await approve(path, hrAdmin, hr, hrManager, hrAdmin, admin)).toEqual([409, 200, 200, 200, 200]);
});

it('a payroll that is refreshed with other pay profiles starts again with its first approver', async () => {
  const path = await pathOf('workpayrolls');
  expect(await ask(finance[0], `${path}?action=refresh`)).toBe(200);
  expect(await approve(path, ...finance)).toEqual([200, 200, 200]);
  expect(await ask(finance[0], `${path}?action=refresh`)).toBe(200);
  expect((await lastOf(path)).status.lookup_name).toBe('ACCOUNT_ADMIN');

  const [row] = (await read(path)).payroll_editable_details as [PayrollDetail];
  const id = row.work_resource.work_resource_id;
  const [profile] = (await hr.list<PayProfile>(`workresourcepayprofiles?type=list&resource.work_resource_id=${id}`))
    .rows;
  const total_cost_to_company = profile!.total_cost_to_company * 3;
  expect(await ask(admin, `workresourcepayprofiles/${profile!._id}`, { total_cost_to_company })).toBe(200);
  expect(await approve(path, admin)).toEqual(['WORK_PAY_RUNS.OUTDATED']);
  expect(await ask(finance[0], `${path}?action=refresh`)).toBe(200);
  expect(await lastOf(path)).toMatchObject({
    actedBy: 'Finn Albers',
    changed: { figures: [{ name: row.work_resource.work_resource_name, before: row.net_pay }] },
  });
  expect(await approve(path, admin, ...finance, admin)).toEqual([409, 200, 200, 200, 200]);
});

it('HR changes neither her own terms nor who approves them', async () => {
  const own = (await admin.list<WorkResource>('workresources?type=list&search=Paula')).rows[0]!;
  const [terms] = (await hr.list<PayProfile>(`workresourcepayprofiles?type=list&resource.work_resource_id=${own._id}`))
    .rows;
  const [approvers] = (await hr.list<ConfigOption>('configoptions?type=list&configoption_name=approversSetting')).rows;
  await hr.post('workabsencesettings?action=derive', { work_resource_id: own._id });
  const [allowance] = (await hr.list(`workabsencesettings?type=list&work_resource.work_resource_id=${own._id}`)).rows;
  const roads: [string, string, object][] = [
    ['PUT', `workabsencesettings/${allowance!._id}`, { maximum_permitted: 300 }],
    ['PUT', `workresources/${own._id}`, { is_enabled: false }],
    ['PUT', `workresources/${own._id}`, { short_name: 'PR' }],
    ['PUT', `workresourcepayprofiles/${terms!._id}`, { gross_salary: 99_000 }],
    ['POST', 'workresourcepayprofiles', { ...terms, _id: undefined, gross_salary: 99_000 }],
    ['PUT', `configoptions/${approvers!._id}`, { configoption_json: approvers!.configoption_json }],
  ];
  for (const [method, path, body] of roads) {
    expect((await hr.ask(method, path, body)).status, path).toBe(403);
    expect((await admin.ask(method, path, body)).status, path).toBe(200);
  }
});

it('a run waits for no approver whose account is inactive', async () => {
  const { basis, business_entity } = await read(await pathOf('workpayrolls'));
  const run = { basis, business_entity, start_date: '2025-01-01', end_date: '2025-01-31' };
  const { _id, next_approvers } = await admin.post<Run>('workpayrolls', run);
  expect(next_approvers).toEqual(['Finn Albers']);
  const [profile] = (await finance[0].list('userprofiles')).rows;
  await admin.put(`userprofiles/${profile!._id}`, { is_enabled: false });
  expect((await read(`workpayrolls/${_id}`)).next_approvers).toEqual([]);
});

async function closedCode() {
  const { rows } = await admin.list<{ _id: number; lookup_name: string }>(
    'lookupcodes?type=list&lookupType.lookup_type_name=WORK_ATTENDANCE_ACTIONS',
  );
  return { lookup_id: rows.find(({ lookup_name }) => lookup_name === 'CLOSED')!._id };
}
