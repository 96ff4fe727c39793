import { describe, expect, it } from 'vitest';
import type { ConfigOption } from '../../../../domain/admin/config/config-option.ts';
import type { LookupRef } from '../../../../domain/records/references.ts';
import type { Notification } from '../../../../domain/notifications/notification.ts';
import type { EffortLog } from '../../../../domain/work/projects/efforts/effort-log.ts';
import type { WorkTask } from '../../../../domain/work/projects/work-item.ts';
import type { WorkAbsence } from '../../../../domain/work/workforce/absences/work-absence.ts';
import type { ApprovalSettingsRow, ApproverEntry } from '../../../../domain/work/workforce/approval-settings.ts';
import type { PayProfile } from '../../../../domain/work/workforce/pay-profile.ts';
import { remarksOn, type PayRun } from '../../../../domain/work/workforce/pay/pay-run.ts';
import type { WorkPaySetting } from '../../../../domain/work/workforce/pay/pay-setting.ts';
import type { Payslip } from '../../../../domain/work/workforce/pay/payslip.ts';
import type { WorkAttendance } from '../../../../domain/work/workforce/pay/work-attendance.ts';
import {
  payrollRun,
  type PayrollDetail,
  type WorkPayroll,
} from '../../../../domain/work/workforce/pay/work-payroll.ts';
import type { WorkResource, WorkResourceOption } from '../../../../domain/work/workforce/work-resource.ts';
import { readWorkbook, writeWorkbook } from '../../../engine/reports/workbooks.ts';
import { startTestServer } from '../../../engine/testing/test-server.ts';
import type { Visitor } from '../../../engine/testing/visitor.ts';

const server = await startTestServer();
const at = (name: string) => server.signIn(`harbour.${name}`);
const [admin, supervisor, colleague] = [await at('admin'), await at('supervisor'), await at('employee')];
const [hr, hrManager, hrAdmin] = [await at('hr'), await at('hr.manager'), await at('hr.admin')];
const [finance, financeManager, financeAdmin] = [
  await at('finance'),
  await at('finance.manager'),
  await at('finance.admin'),
];
const maya = await server.signIn('ridge.member', 3);

async function code(type: string, name: string): Promise<LookupRef> {
  const path = `lookupcodes?type=list&lookupType.lookup_type_name=${type}`;
  const { rows } = await admin.list<{ _id: number; lookup_name: string }>(path);
  return { lookup_id: rows.find(({ lookup_name }) => lookup_name === name)!._id, lookup_name: name };
}
const option = async (name: string) =>
  (await admin.list<ConfigOption>(`configoptions?type=list&configoption_name=${name}`)).rows[0]!;
const patch = (who: Visitor, path: string, body: object = {}) => who.ask('PATCH', path, body);
const approve = async (who: Visitor, path: string, body?: object) =>
  (await patch(who, `${path}?action=approve`, body)).status;
const historyOf = async (path: string) =>
  (await admin.get<PayRun>(path)).statuses.map(({ status, actedBy }) => `${status.lookup_name} ${actedBy}`);
const bytesOf = async ({ token }: Visitor, path: string) =>
  Buffer.from(await (await fetch(new URL(path, server.address), { headers: { token: token! } })).arrayBuffer());

const services = await code('BUSINESS_ENTITY_NAMES', 'SERVICES');
const monthly = await code('WORK_PAY_FREQUENCIES', 'MONTHLY');
/** It has 21 working days and 9 days off. */
const JUNE = { basis: monthly, start_date: '2025-06-01T00:00:00.000Z', end_date: '2025-06-30T00:00:00.000Z' };
const PAYSLIPS = 'workpayrolls?type=list&start_date=2025-06-30&end_date=2025-07-15';
const [ACCOUNT, TAX_NUMBER] = ['7700555012345', '30 555 0199'];

async function paySettingWith(...elements: [name: string, group: string, formula: string][]) {
  const pay_elements = [];
  for (const [i, [element_name, group, formula]] of elements.entries())
    pay_elements.push({
      element_id: i + 1,
      element_name,
      formula,
      element_group: await code('WORK_PAY_ELEMENT_GROUPS', group),
    });
  const pay_type = await code('WORK_PAY_TYPES', 'SALARY');
  return { business_entity_name: services, pay_type, pay_elements, effective_start_date: '2025-01-01T00:00:00.000Z' };
}

describe('a month at Harbour Works', () => {
  let hired: WorkResource;
  let terms: Record<string, unknown>;
  let profile: PayProfile;
  let [attendance, payroll] = ['', ''];
  const work_resource = () => ({ work_resource_id: hired._id });
  const makes = (who: Visitor, path: string, period: object) =>
    who.ask('POST', path, { ...period, business_entity_name: services, business_entity: services });
  const remarks = (rows: PayrollDetail[]) =>
    remarksOn(payrollRun, rows).map(({ text, about }) => [text.split('.')[1], ...about.flatMap(Object.values)]);
  const noProfile = ['NO_PAY_PROFILE', 'Emil Torres'];
  /** Without pay, as approved by her supervisor. */
  const stayAway = async (from_date: string, to_date: string, work_resource_id = hired._id) => {
    const absence_type = await code('WORK_ABSENCE_TYPES', 'REDUCED_WORK_HRS/LOSS_OF_PAY');
    const absence = await supervisor.post<WorkAbsence>('workabsences', {
      work_resource: { work_resource_id },
      absence_type,
      from_date,
      to_date,
    });
    const seen = await supervisor.get<WorkAbsence>(`workabsences/${absence._id}`);
    const yes = { action_taken: await code('WORK_ABSENCE_ACTIONS', 'YES') };
    await supervisor.put(`workabsences/${absence._id}?action=respond`, { absence_log_actions: [yes] });
    return [absence.duration, seen.closed_run];
  };

  it('hires Maya with a pay profile', async () => {
    const [user] = await hr.get<{ ID: number }[]>('userprofiles?type=drop&search=Maya');
    const [stefan] = await hr.get<WorkResourceOption[]>('workresources?type=drop&search=Stefan');
    const employment = {
      business_entity_name: services,
      resource_number: 'S-201',
      employment_role: await code('WORK_EMPLOYMENT_ROLES', 'EMPLOYEE'),
      supervisor: { work_resource_id: stefan!.ID },
      effective_start_date: JUNE.start_date,
    };
    const person = {
      user_profile: { user_profile_id: user!.ID },
      f_name: 'Maya',
      l_name: 'Fernandes',
      joining_date: JUNE.start_date,
      employment_profile: [employment],
      public_profile: [{ ssn_tin_pan_number: TAX_NUMBER }],
    };
    hired = await hr.post<WorkResource>('workresources', person);
    expect(hired.employment_profile[0]!.last_updated_by).toEqual({ f_name: 'Paula', l_name: 'Richter' });
    expect((await hr.ask('POST', 'workresources', person)).status).toBe(409);
    expect(await maya.get(`workresources?type=drop&user_profile_id=${user!.ID}`)).toMatchObject([
      {
        ID: hired._id,
        NAME: 'Maya Fernandes',
        employment_profiles: { supervisor: { work_resource_name: 'Stefan Vogel' } },
      },
    ]);

    const circular = await paySettingWith(['A', 'EARNINGS', 'B'], ['B', 'EARNINGS', 'A']);
    expect((await admin.ask('POST', 'workresourcepaysettings', circular)).body).toMatchObject({
      code: '2203',
      message: expect.stringContaining('A → B → A'),
    });
    const setting = await admin.post<WorkPaySetting>(
      'workresourcepaysettings',
      await paySettingWith(
        ['Base pay', 'EARNINGS', 'CTC / 12 * 80%'],
        ['Quay allowance', 'ALLOWANCES', 'Base_pay * 5%'],
        ['Pension', 'DEDUCTIONS', '(Base_pay + Quay_allowance) * 9.3%'],
        ['Wage tax', 'TAXES', '(Base_pay + Quay_allowance - Pension) * 18%'],
      ),
    );
    expect((await patch(admin, `workresourcepaysettings/${setting._id}`, { pay_elements: [] })).status).toBe(403);
    // Nothing could be paid by one without elements, so profiles aren't offered it.
    const empty = await admin.post<WorkPaySetting>('workresourcepaysettings', await paySettingWith());
    const offered = await admin.get<WorkPaySetting[]>('workresourcepaysettings?type=drop');
    expect(offered.map(({ _id }) => _id)).toContain(setting._id);
    expect(offered.map(({ _id }) => _id)).not.toContain(empty._id);
    terms = {
      resource: work_resource(),
      business_entity_name: services,
      pay_type: { pay_setting_id: setting._id },
      currency_code: await code('CURRENCIES', 'EUR'),
      pay_frequencies: monthly,
      bank_account_number: ACCOUNT,
      total_cost_to_company: 50_000,
      gross_salary: 42_000,
      effective_start_date: JUNE.start_date,
      pay_details: [{ name: 'Base_pay', value: 9999, group: 'EARNINGS' }],
    };
    profile = await hr.post<PayProfile>('workresourcepayprofiles', terms);
    expect(profile.pay_details.map(({ value }) => value)).toEqual([3333.33, 166.67, 325.5, 571.41]);
    const asked = { business_entity_id: services.lookup_id, pay_type: 'SALARY', ctc: 50_000 };
    expect(await hr.post('workresourcepayprofiles?action=paydetails', asked)).toEqual(profile.pay_details);
  });

  it('has her log effort on a task and ask for an absence, which her supervisor answers', async () => {
    const [task] = (await admin.list<WorkTask>('worktasks?type=list&task_status.lookup_name=IN_PROGRESS')).rows;
    const { resource_assignments } = await admin.get<WorkTask>(`worktasks/${task!._id}`);
    const assignment = { ...work_resource(), effective_start_date: JUNE.start_date, percentage_contribution: 50 };
    await admin.put(`worktasks/${task!._id}`, { resource_assignments: [...resource_assignments, assignment] });

    const yes = { action_taken: await code('WORK_ABSENCE_ACTIONS', 'YES') };
    // A Saturday, a short Tuesday, and a Saturday that nobody approves.
    for (const [effort_log_date, hours_b] of [
      ['2025-06-07', 4.5],
      ['2025-06-10', 6],
      ['2025-06-14', 5],
    ] as const)
      await maya.post('workeffortlogs?action=saveday', {
        work_resource: work_resource(),
        effort_log_date,
        status: { lookup_name: 'SUBMITTED' },
        effort_log_details: [{ work_task: { work_task_id: task!._id }, hours_b, hours_nb: 0 }],
      });
    const logs = await supervisor.list<EffortLog>(`workeffortlogs?work_resource.work_resource_id=${hired._id}`);
    for (const { _id } of logs.rows.filter(({ effort_log_date }) => effort_log_date < '2025-06-14'))
      await supervisor.put(`workeffortlogs/${_id}?action=respond`, { effort_log_actions: [yes] });

    for (const [type, from_date, to_date] of [
      ['REDUCED_WORK_HRS/LOSS_OF_PAY', '2025-06-12', '2025-06-13'],
      ['ANNUAL_LEAVE', '2025-06-23', '2025-06-24'],
    ] as const) {
      const absence_type = await code('WORK_ABSENCE_TYPES', type);
      const asked = { work_resource: work_resource(), absence_type, from_date, to_date };
      const { _id } = await maya.post<WorkAbsence>('workabsences', asked);
      await supervisor.put(`workabsences/${_id}?action=respond`, { absence_log_actions: [yes] });
    }
  });

  it('takes the attendance through HR, each in turn', async () => {
    const made = await hr.post<WorkAttendance>('workattendances', {
      ...JUNE,
      business_entity_name: services,
      statuses: [],
    });
    attendance = `workattendances/${made._id}`;
    // 21 days of 8 hours, less 16 unpaid, and 4.5 on a Saturday: 156.5, beside 72 hours of weekends.
    expect(made).toMatchObject({
      attendance_name: 'Services, June 2025',
      attendance_details: [{ pay_hours: 228.5, total_week_ends: 72, new_pay_hours: 156.5 }],
      approveAccess: false,
    });
    // So far they approve for the head office only.
    expect(await approve(hr, attendance)).toBe(409);
    const { _id, configoption_json } = await option('approversSetting');
    const { approvers } = configoption_json as { approvers: ApproverEntry[] };
    const forServices = approvers.map((entry) => ({ ...entry, business_entity_name: services }));
    await admin.put(`configoptions/${_id}`, { configoption_json: { approvers: [...approvers, ...forServices] } });

    const entered = { work_resource: work_resource(), training_hours_adjust_minus: 3, annual_leave_hours_balance: 8 };
    const closed = { status: await code('WORK_ATTENDANCE_ACTIONS', 'CLOSED') };
    expect((await patch(hr, attendance, { statuses: [...made.statuses, closed] })).status).toBe(409);
    await hr.put(attendance, {
      attendance_details: [{ ...entered, pay_hours: 999, new_pay_hours: 999 }],
      statuses: [{ comment: 'Three hours of training', actedBy: 'Somebody else' }],
    });
    expect((await patch(hr, `${attendance}?action=refresh`)).body).toMatchObject({
      attendance_details: [{ pay_hours: 228.5, net_hours_adjust: 5, new_pay_hours: 161.5 }],
    });

    expect([await approve(hrManager, attendance), await approve(finance, attendance)]).toEqual([409, 409]);
    expect(await approve(supervisor, attendance)).toBe(403);
    expect((await Promise.all([approve(hr, attendance), approve(hr, attendance)])).sort()).toEqual([200, 409]);
    expect(await approve(hrManager, attendance, { status: 'CLOSED' })).toBe(409);
    const waitsFor = async () => {
      const chain = { hr, hrManager, hrAdmin, admin };
      const text = 'Your approval is needed: attendance of Services, 01-Jun-2025 – 30-Jun-2025';
      const inboxes = Object.entries(chain).map(async ([name, who]) => {
        const { rows } = await who.list<Notification>('notifications?type=list');
        return rows.some((one) => one.notification_message === text) ? name : [];
      });
      return (await Promise.all(inboxes)).flat();
    };
    const waited = [];
    for (const approver of [hrManager, hrAdmin, admin]) {
      waited.push(await waitsFor());
      expect(await approve(approver, attendance)).toBe(200);
    }
    expect([...waited, await waitsFor()]).toEqual([['hrManager'], ['hrAdmin'], ['admin'], []]);
    expect(await historyOf(attendance)).toEqual([
      'CREATED Paula Richter',
      'CREATED Paula Richter',
      'APPROVED_HR_EXECUTIVE Paula Richter',
      'APPROVED_HR_MANAGER Helga Winter',
      'APPROVED_HR_ADMIN Anton Krause',
      'CLOSED Hanna Keller',
    ]);
  });

  it('pays what was worked out by hand', async () => {
    payroll = `workpayrolls/${(await finance.post('workpayrolls', { ...JUNE, business_entity: services }))._id}`;
    const enter = (figures: object) =>
      patch(finance, payroll, { payroll_editable_details: [{ work_resource: work_resource(), ...figures }] });
    expect((await enter({ TDS_minus: -5 })).status).toBe(400);
    const [row] = ((await enter({ Inc_Bon_plus: 100.1, Adv_Lns_minus: '50.20' })).body as WorkPayroll)
      .payroll_editable_details;
    // Each element times 161.5 of 168 hours.
    expect(row!.pay_details.map(({ value }) => value)).toEqual([3204.36, 160.22, 312.91, 549.3]);
    expect(row).toMatchObject({
      earnings: 3500,
      gross_pay: 3364.58,
      deductions: 862.21,
      net_adjust: 49.9,
      net_pay: 2552.27,
    });

    for (const approver of [finance, financeManager]) expect(await approve(approver, payroll)).toBe(200);
    expect(await approve(admin, payroll)).toBe(409);
    expect(await approve(financeAdmin, payroll)).toBe(200);
    expect((await maya.list(PAYSLIPS)).rows).toEqual([]);
    expect(await approve(admin, payroll)).toBe(200);

    const { filePath } = (await patch(finance, `${payroll}?action=reportdump`)).body as { filePath: string };
    const { header, rows } = await readWorkbook(await bytesOf(finance, `static/${filePath}`));
    expect(rows.map((cells) => [cells[0], cells[header.indexOf('Net pay')]])).toEqual([['Maya Fernandes', 2552.27]]);
    expect((await financeManager.ask('GET', `/static/${filePath}`)).status).toBe(404);
  });

  it('keeps closed figures, whatever changes later', async () => {
    const raise = { ...terms, total_cost_to_company: 60_000, effective_start_date: '2025-06-16T00:00:00.000Z' };
    const raised = `workresourcepayprofiles/${(await hr.post('workresourcepayprofiles', raise))._id}`;
    const endOfFirst = async () =>
      (await hr.get<PayProfile>(`workresourcepayprofiles/${profile._id}`)).effective_end_date;
    expect(await endOfFirst()).toBe('2025-06-15T00:00:00.000Z');
    const platform = await server.signIn('super.admin');
    for (const path of [attendance, payroll])
      for (const action of ['', '?action=refresh', '?action=approve'])
        expect((await patch(platform, path + action, { end_date: '2025-06-29' })).status, path + action).toBe(409);

    await patch(hr, raised, { is_enabled: false });
    expect(await endOfFirst()).toBeUndefined();
    expect((await patch(hr, raised, { is_enabled: true })).status).toBe(409);
  });

  it('hands the payslip to her, and nothing of it to a colleague', async () => {
    const { rows } = await maya.list<Payslip>(PAYSLIPS);
    expect(rows).toMatchObject([
      { enterprise: 'Harbour', business_entity: 'Services', resource: 'Maya Fernandes', net_pay: 2552.27 },
    ]);
    const slip = `workpayslips/${rows[0]!._id}`;
    for (const language of ['en', 'hd', 'te'])
      expect((await bytesOf(maya, `api/v1/${slip}?type=pdf&language=${language}`)).toString('latin1', 0, 5)).toBe(
        '%PDF-',
      );
    const hers = `employment_details.work_resource.work_resource_id=${hired._id}`;
    expect((await finance.list(`${PAYSLIPS}&${hers}`)).totalCount).toBe(1);

    const column = (table: string, path: string) =>
      `queryvalues?tablename=${table}&column=${path}&enterprise.enterprise_id=3`;
    expect(await maya.get(column('workpayslips', 'net_pay'))).toMatchObject([{ ID: 2552.27 }]);
    const numbers = [
      column('workresources', 'public_profile.ssn_tin_pan_number'),
      column('workresourcepayprofiles', 'bank_account_number'),
      column('workpayslips', 'figures.bank_account_number'),
      column('workpayrolls', 'payroll_editable_details.bank_account_number'),
    ];
    for (const path of numbers) expect((await admin.ask('GET', path)).status, path).toBe(409);

    const roads = [
      ...numbers,
      column('workpayslips', 'net_pay'),
      column('workresourcepayprofiles', 'pay_details.value'),
      `${PAYSLIPS}&${hers}`,
      slip,
      `${slip}?type=drop`,
      `${slip}?type=pdf`,
      payroll,
      'workpayrolls?type=list',
      `workresources/${hired._id}`,
      `workresources/${hired._id}?type=drop`,
      'workresources?type=drop',
      `workresources?type=drop&public_profile.ssn_tin_pan_number=${TAX_NUMBER}`,
      'workresourcepayprofiles?type=list',
      `workresourcepayprofiles/${profile._id}`,
    ];
    for (const who of [colleague, supervisor, await server.signIn('ridge.admin')])
      for (const path of roads) {
        const seen = JSON.stringify((await who.ask('GET', path)).body);
        for (const secret of [ACCOUNT, TAX_NUMBER, '2552.27', '3333.33', '%PDF'])
          expect(seen, path).not.toContain(secret);
      }
    for (const list of ['workresources', 'workresourcepayprofiles', 'workpayrolls', 'workpayslips']) {
      const seen = JSON.stringify(await admin.list(`${list}?type=list`));
      for (const secret of [ACCOUNT, TAX_NUMBER]) expect(seen, list).not.toContain(secret);
    }
  });

  it('withholds payrolls from a role whose view flag is off', async () => {
    const { _id, configoption_json } = await option('approvalSettings');
    const approversjson = (configoption_json as { approversjson: ApprovalSettingsRow[] }).approversjson.map((row) =>
      row.page_name === 'W-Payroll' ? { ...row, hrexecutive: { create_edit_approve: false, view: false } } : row,
    );
    await admin.put(`configoptions/${_id}`, { configoption_json: { approversjson } });
    // A further role, of which the matrix knows nothing, doesn't open them again.
    const named = await option('approversSetting');
    const { approvers } = named.configoption_json as { approvers: ApproverEntry[] };
    const auditor = {
      ...approvers.find(({ f_name }) => f_name === 'Paula'),
      role: { lookup_id: 1, lookup_name: 'AUDITOR' },
    };
    await admin.put(`configoptions/${named._id}`, { configoption_json: { approvers: [...approvers, auditor] } });
    expect((await hr.ask('GET', payroll)).status).toBe(404);
    expect((await hr.list(PAYSLIPS)).rows).toEqual([]);
    expect((await hrManager.list(PAYSLIPS)).rows).toHaveLength(1);
  });

  it('pays a month with an absence of three days, and names what no clerk would let pass', async () => {
    /** It has 23 working days: 184 hours. */
    const JULY = { basis: monthly, start_date: '2025-07-01T00:00:00.000Z', end_date: '2025-07-31T00:00:00.000Z' };
    const inJune = { text: 'WORK_PAY_RUNS.PAID_ALREADY', values: { name: 'Services, June 2025' }, field: 'start_date' };
    for (const period of [JUNE, { ...JULY, start_date: JUNE.end_date }])
      expect(await makes(finance, 'workpayrolls', period)).toMatchObject({ status: 409, body: inJune });

    const emil = (await hr.get<WorkResourceOption[]>('workresources?type=drop&search=Emil'))[0]!;
    const moved = await hr.get<WorkResource>(`workresources/${emil.ID}`);
    const [current] = moved.employment_profile.filter(({ is_enabled }) => is_enabled);
    // His demo employment moves with today, and may begin after July.
    await hr.put(`workresources/${emil.ID}`, {
      joining_date: JULY.start_date,
      employment_profile: [{ ...current, business_entity_name: services, effective_start_date: JULY.start_date }],
    });
    const his = { ...terms, resource: { work_resource_id: emil.ID }, effective_start_date: JULY.start_date };
    const hidden = await hr.post<PayProfile>('workresourcepayprofiles', his);
    await patch(hr, `workresourcepayprofiles/${hidden._id}`, { is_enabled: false });

    expect(await stayAway('2025-07-28', '2025-07-30')).toEqual([3, undefined]);
    // June is closed: the Friday and the Monday off, not the days between them.
    expect(await stayAway('2025-06-27', '2025-06-30')).toEqual([4, 'Services, June 2025']);

    const made = (await makes(hr, 'workattendances', JULY)).body as WorkAttendance;
    expect((await makes(hr, 'workattendances', JULY)).status).toBe(409);
    expect((await makes(hr, 'workattendances', JUNE)).status).toBe(200);
    const deduct = (misc_hours_adjust_minus: number) =>
      patch(hr, `workattendances/${made._id}`, {
        attendance_details: [{ work_resource: work_resource(), misc_hours_adjust_minus }],
      });
    expect(await deduct(161)).toMatchObject({
      status: 400,
      body: { text: 'WORK_PAY_RUNS.BELOW_ZERO', values: { name: 'Maya Fernandes', hours: -1 } },
    });
    expect((await deduct(0)).status).toBe(200);

    // Helga stands in for the administrator, and so takes two steps.
    const named = await option('approversSetting');
    const { approvers } = named.configoption_json as { approvers: ApproverEntry[] };
    const helga = approvers.findLast(({ f_name }) => f_name === 'Helga')!;
    const { role } = approvers.find((one) => one.role.lookup_name === 'HR_ADMIN')!;
    await admin.put(`configoptions/${named._id}`, {
      configoption_json: { approvers: [{ ...helga, role }, ...approvers] },
    });

    const path = `workpayrolls/${((await makes(finance, 'workpayrolls', JULY)).body as WorkPayroll)._id}`;
    expect((await patch(finance, path, { start_date: JUNE.end_date })).body).toMatchObject(inJune);
    const repay = async (Adv_Lns_minus: number) => {
      const payroll_editable_details = [{ work_resource: work_resource(), Adv_Lns_minus }];
      return ((await patch(finance, path, { payroll_editable_details })).body as WorkPayroll).payroll_editable_details;
    };
    const late = ['LATE_HOURS', 'Maya Fernandes', -16];
    expect(remarks(await repay(3000))).toEqual([noProfile, ['NO_NET_PAY', 'Maya Fernandes', -736.44], late]);
    const rows = await repay(200);
    expect(remarks(rows)).toEqual([noProfile, late]);
    // Each element times 160 of 184 hours.
    const hers = rows.find(({ pay_type }) => pay_type)!;
    expect(hers.pay_details.map(({ value }) => value)).toEqual([2898.55, 144.93, 283.04, 496.88]);
    expect(hers).toMatchObject({ new_pay_hours: 160, gross_pay: 3043.48, deductions: 779.92, net_pay: 2063.56 });
    const refusal = async () => (await patch(finance, `${path}?action=approve`)).body;
    expect(await refusal()).toMatchObject({
      text: 'WORK_PAY_RUNS.HOURS_OPEN',
      values: { name: 'Services, July 2025' },
    });
    for (const approver of [hr, hrManager, hrManager, admin])
      expect(await approve(approver, `workattendances/${made._id}`)).toBe(200);
    // For one day less, the payroll would leave out the attendance's hours.
    await patch(finance, path, { end_date: '2025-07-30T00:00:00.000Z' });
    expect(await refusal()).toMatchObject({
      text: 'WORK_PAY_RUNS.OTHER_PERIOD',
      values: { name: 'Services, July 2025' },
    });
    await patch(finance, path, { end_date: JULY.end_date });
    const changes = [
      { total_cost_to_company: 150_000 },
      { bank_account_number: '7700555099999' },
      { currency_code: await code('CURRENCIES', 'USD') },
    ];
    for (const change of changes) {
      const stored = Object.fromEntries(Object.keys(change).map((name) => [name, terms[name]]));
      await patch(hr, `workresourcepayprofiles/${profile._id}`, change);
      expect(await refusal()).toMatchObject({ text: 'WORK_PAY_RUNS.OUTDATED', values: { names: 'Maya Fernandes' } });
      await patch(hr, `workresourcepayprofiles/${profile._id}`, stored);
    }
    for (const approver of [finance, financeManager, financeAdmin, admin])
      expect(await approve(approver, path)).toBe(200);
    const slips = await admin.list<Payslip>('workpayrolls?type=list&start_date=2025-07-31&end_date=2025-07-31');
    expect(slips.rows.map(({ resource, net_pay }) => [resource, net_pay])).toEqual([['Maya Fernandes', 2063.56]]);
  });

  it('takes late hours off once, whether a payroll names them or a second attendance has counted them', async () => {
    const monthOf = (month: string, days: number) => ({
      basis: monthly,
      start_date: `2025-${month}-01T00:00:00.000Z`,
      end_date: `2025-${month}-${days}T00:00:00.000Z`,
    });
    const [AUGUST, SEPTEMBER] = [monthOf('08', 31), monthOf('09', 30)];
    const attend = async (period: object, entered: object = {}) => {
      const { _id, attendance_details } = (await makes(hr, 'workattendances', period)).body as WorkAttendance;
      const path = `workattendances/${_id}`;
      await hr.put(path, { attendance_details: [{ work_resource: work_resource(), ...entered }] });
      for (const approver of [hr, hrManager, hrManager, admin]) expect(await approve(approver, path)).toBe(200);
      return attendance_details.flatMap(({ late_hours }) => late_hours || []);
    };
    const pay = async (period: object) => (await makes(finance, 'workpayrolls', period)).body as WorkPayroll;
    const refreshed = async ({ _id }: WorkPayroll) =>
      remarks(
        ((await patch(finance, `workpayrolls/${_id}?action=refresh`)).body as WorkPayroll).payroll_editable_details,
      );
    const late = (hours: number) => [noProfile, ['LATE_HOURS', 'Maya Fernandes', hours]];
    const [emil] = await hr.get<WorkResourceOption[]>('workresources?type=drop&search=Emil');

    // A day of July, which is paid already: it is for August's runs, even if the payroll is made after the next attendance.
    await stayAway('2025-07-24', '2025-07-24');
    expect([await attend(AUGUST), await attend(SEPTEMBER)]).toEqual([[-8], []]);
    // A Friday, and after the weekend a Monday and a Tuesday of the next month.
    await stayAway('2025-08-29', '2025-09-02');
    // A payroll that is made too early leaves the Friday to August's, which is still to come.
    const september = await pay(SEPTEMBER);
    expect(remarks(september.payroll_editable_details)).toEqual(late(-24));
    const august = await pay(AUGUST);
    expect([remarks(august.payroll_editable_details), await refreshed(september)]).toEqual([late(-16), late(-16)]);

    // Her Friday becomes a day of annual leave, which is entered by hand: the same pay for other hours.
    await attend(AUGUST, { annual_leave_hours_balance: 8 });
    expect((await patch(finance, `workpayrolls/${august._id}?action=approve`)).body).toMatchObject({
      text: 'WORK_PAY_RUNS.OUTDATED',
      values: { names: 'Maya Fernandes' },
    });
    expect([await refreshed(august), await refreshed(september)]).toEqual([late(-8), late(-16)]);
    await attend(SEPTEMBER);
    const october = await pay(monthOf('10', 31));
    expect([await refreshed(september), remarks(october.payroll_editable_details)]).toEqual([[noProfile], [noProfile]]);
    for (const { _id } of [august, september])
      for (const approver of [finance, financeManager, financeAdmin, admin])
        expect(await approve(approver, `workpayrolls/${_id}`)).toBe(200);
    expect(await refreshed(october)).toEqual([noProfile]);
    // Without an attendance its hours are those of now, but Emil's cost nothing.
    await stayAway('2025-10-06', '2025-10-06', emil!.ID);
    expect(await approve(finance, `workpayrolls/${october._id}`)).toBe(200);
    // All of 3500 less 896.91, and 160 of 176 hours of that.
    const slips = await admin.list<Payslip>('workpayrolls?type=list&start_date=2025-08-31&end_date=2025-09-30');
    expect(slips.rows.map(({ net_pay }) => net_pay)).toEqual([2366.45, 2603.09]);

    // October's attendance is closed when Maya's move to the head office is entered: ten days too many for Services.
    const path = `workpayrolls/${october._id}`;
    await attend(monthOf('10', 31));
    await refreshed(october);
    const { employment_profile } = await hr.get<WorkResource>(`workresources/${hired._id}`);
    const headOffice = await code('BUSINESS_ENTITY_NAMES', 'HEAD_OFFICE');
    const move = (day: string) => {
      const line = { ...employment_profile[0], _id: undefined, business_entity_name: headOffice };
      const effective_start_date = `${day}T00:00:00.000Z`;
      return hr.put(`workresources/${hired._id}`, {
        employment_profile: [...employment_profile, { ...line, effective_start_date }],
      });
    };
    await move('2025-10-20');
    expect((await patch(finance, `${path}?action=approve`)).body).toMatchObject({ text: 'WORK_PAY_RUNS.OUTDATED' });
    expect(await refreshed(october)).toEqual(late(-80));
    expect(await approve(finance, path)).toBe(200);
    // In September she worked for Services. Neither a late answer nor a weekend less holds up a payroll.
    await move('2025-10-18');
    expect(await stayAway('2025-09-15', '2025-09-15')).toEqual([1, 'Services, September 2025']);
    expect(await approve(financeManager, path)).toBe(200);
    expect(await refreshed(october)).toEqual(late(-88));
  });
});

it('imports employees, and says which rows failed and why', async () => {
  const rita = await server.signIn('ridge.admin');
  const line = ['business_entity_name', 'resource_number', 'employment_role', 'supervisor.work_resource_name'];
  const header = [
    'user_profile.display_name',
    'f_name',
    'l_name',
    'joining_date',
    ...line.map((name) => `employment_profile.${name}`),
  ];
  const rowOf = (name: string, role: string) => [
    name,
    ...name.split(' '),
    '2026-01-05',
    'Head office',
    'R-120',
    role,
    'Owen Pratt',
  ];
  const rows = [rowOf('Hana Sato', 'Employee'), rowOf('Isla Murray', 'Captain'), rowOf('No Body', 'Employee')];
  const workbook = new Uint8Array(await writeWorkbook('Employees', { header, rows }));
  const form = rita.form(
    ['importsData', { enterpriseId: 1, pageName: 'workResources' }],
    ['excelFile', 'staff.xlsx', workbook],
  );
  const { fileName } = await rita.post<{ fileName: string }>('importsdataapi', form);
  expect((await readWorkbook(await bytesOf(rita, `static/${fileName}`))).rows.map((cells) => cells.at(-1))).toEqual([
    'Created',
    expect.stringMatching(/^Refused: Not a value of [\w.]+: Captain. Choose from Employee, /),
    'Refused: There is no such record',
  ]);
});
