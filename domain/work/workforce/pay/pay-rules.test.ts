import { describe, expect, it } from 'vitest';
import { dateLocale } from '../../../dates/date-locale.ts';
import type { ApprovalSettings, ApproverEntry } from '../approval-settings.ts';
import type { PayProfile } from '../pay-profile.ts';
import type { WorkResource } from '../work-resource.ts';
import { payFiguresOf } from './pay-figures.ts';
import { elementAmounts, formulaName } from './pay-formula.ts';
import { detailName } from './payslip-lines.ts';
import { periodName } from './period-name.ts';
import { daysOf, employmentIn, payHoursOf } from './pay-hours.ts';
import { approvalBy, approversInTurn, readAdjustment, remarksOn, turnOf } from './pay-run.ts';
import { attendanceRun } from './work-attendance.ts';
import { payrollRun, type PayrollDetail } from './work-payroll.ts';

const code = (lookup_name: string, lookup_id = 1) => ({ lookup_id, lookup_name });
/** It starts on a Sunday, and has 21 working days. */
const JUNE = daysOf('2025-06-01', '2025-06-30');

describe('formulas', () => {
  const amounts = (formulas: Record<string, string>, cost = 1200) =>
    elementAmounts(
      Object.entries(formulas).map(([element_name, formula]) => ({ element_name, formula })),
      cost,
    );

  it.each([
    ['2 + 3 * 4 - -1', 15],
    ['(2 + 3) * 4 / 8 / 5', 0.5],
    ['ctc / 12 * 12.5%', 12.5],
    ['0.1 + 0.2', 0.3],
    ['1.005', 1.01],
    ['-1.005', -1.01],
    ['100 / 3 * 3', 100],
  ])('%s is %s', (formula, amount) => expect(amounts({ A: formula })).toEqual([amount]));

  it('takes other elements rounded, in any order and script', () => {
    expect(amounts({ Rest: 'CTC - मूल_वेतन * 7', 'मूल वेतन': 'CTC / 7' })).toEqual([-0.01, 171.43]);
    // Within a Telugu word, a joiner is no blank.
    const tax = 'ఇన్\u200cకమ్ ట్యాక్స్';
    expect(amounts({ [tax]: 'CTC / 12', Rest: 'CTC - ఇన్\u200cకమ్_ట్యాక్స్' })).toEqual([100, 1100]);
    expect(amounts({ [tax]: 'CTC / 12', Rest: 'CTC - ఇన్_కమ్_ట్యాక్స్' })).toEqual([100, 1100]);
    expect(amounts({ 'బోనస్\u200c చెల్లింపు': 'CTC', Rest: 'బోనస్_చెల్లింపు' })).toEqual([1200, 1200]);
    expect(detailName({ name: formulaName(tax) })).toBe(tax);
  });

  it.each([
    [{ A: 'Bonus * 2' }, 'UNKNOWN_ELEMENT: Bonus'],
    [{ A: 'constructor' }, 'UNKNOWN_ELEMENT: constructor'],
    [{ A: 'B', B: 'C + 1', C: 'B' }, 'CYCLE: B → C → B'],
    [{ A: '1', B: 'CTC / (A - 1)' }, 'DIVISION_BY_ZERO: B'],
    [{ 'Base pay': '1', base_pay: '2' }, 'NAME_TAKEN: base_pay'],
    [{ A: 'CTC * CTC * CTC * CTC' }, 'TOO_LARGE: A'],
    ...['', '1 +', '(1', '1 2', '1.2.3', '2 ** 3', '1; 2'].map((A) => [{ A }, 'SYNTAX: A']),
  ] as [Record<string, string>, string][])('refuses %j', (formulas, fault) => {
    expect(() => amounts(formulas)).toThrow(fault);
  });
});

it('names a run by its month in any language', () => {
  const november = { start_date: '2026-11-01T00:00:00.000Z', end_date: '2026-11-30T00:00:00.000Z' };
  expect([periodName(november), periodName(november, dateLocale('te'))]).toEqual(['November 2026', 'నవంబర్ 2026']);
});

describe('hours', () => {
  it.each([
    ['a plain month', {}, 240, 72],
    ['Saturdays at work', { saturdayOff: false }, 240, 40],
    ['an unpaid absence over a weekend', { unpaid: new Set(daysOf('2025-06-06', '2025-06-09')) }, 224, 72],
    ['reduced hours', { unpaid: new Set(['2025-06-06']), logged: new Map([['2025-06-06', 3]]) }, 235, 72],
    [
      'unpaid leave on a day that was worked',
      { unpaid: new Set(['2025-06-05', '2025-06-06']), logged: new Map([['2025-06-06', 8]]) },
      232,
      72,
      8,
    ],
    [
      'a short day, overtime and a Sunday',
      {
        logged: new Map([
          ['2025-06-02', 2],
          ['2025-06-03', 9.25],
          ['2025-06-08', 4],
        ]),
      },
      245.25,
      72,
    ],
  ])('counts %s', (_name, worked, pay_hours, total_week_ends, leave_hours_worked?: number) => {
    const hours = { pay_hours, total_week_ends, leave_hours_worked };
    expect(payHoursOf({ days: JUNE, saturdayOff: true, ...worked })).toEqual(hours);
  });

  const line = (entity: number, effective_start_date: string, effective_end_date = '', more = {}) => ({
    business_entity_name: code('ENTITY', entity),
    effective_start_date,
    effective_end_date,
    is_enabled: !effective_end_date,
    ...more,
  });
  it.each([
    ['a newcomer entered late', { joining_date: '2025-06-16', employment_profile: [line(1, '2025-07-02')] }, 15],
    ['a leaver', { is_enabled: false, employment_profile: [line(1, '2020-01-01', '2025-06-10')] }, 10],
    ['a move', { employment_profile: [line(2, '2020-01-01', '2025-06-20'), line(1, '2025-06-21')] }, 10],
    ['a promotion', { employment_profile: [line(1, '2020-01-01', '2025-06-20'), line(1, '2025-06-20')] }, 30],
    [
      'a move on a shared day',
      { employment_profile: [line(1, '2020-01-01', '2025-06-20'), line(2, '2025-06-20')] },
      19,
    ],
    [
      'a promotion and a move',
      {
        employment_profile: [
          line(1, '2020-01-01', '', { is_enabled: false }),
          line(1, '2025-06-11', '', { is_enabled: false }),
          line(2, '2025-06-21'),
        ],
      },
      20,
    ],
    ['an inactive person', { is_enabled: false, employment_profile: [line(1, '2020-01-01')] }, 0],
    [
      'somebody who is switched off before a promotion',
      {
        is_enabled: false,
        employment_profile: [line(1, '2020-01-01', '', { is_enabled: false }), line(1, '2025-07-01')],
      },
      0,
    ],
    ['a return', { employment_profile: [line(1, '2020-01-01', '2021-01-01'), line(1, '2025-06-11')] }, 20],
  ])('knows the days of %s', (_name, changes, days) => {
    const resource = { joining_date: '2020-01-01', is_enabled: true, ...changes } as WorkResource;
    expect(employmentIn(resource, 1, JUNE).days).toHaveLength(days);
  });
});

describe('pay', () => {
  const profile = (effective_start_date: string, value: number, frequency = 'MONTHLY') =>
    ({
      effective_start_date,
      saturday_off: true,
      currency_code: code('EUR'),
      pay_frequencies: code(frequency),
      pay_details: [{ name: 'Base', group: 'EARNINGS', value }],
    }) as PayProfile;

  it.each([
    ['a full month', [profile('2020-01-01', 2100)], JUNE, 168, 2100],
    [
      'a raise after 10 of 21 working days',
      [profile('2020-01-01', 2100), profile('2025-06-16', 4200)],
      JUNE,
      168,
      3200,
    ],
    ['weekly pay over 30 days', [profile('2020-01-01', 700, 'WEEKLY')], JUNE, 168, 3000],
    ['half a month of monthly pay', [profile('2020-01-01', 2100)], JUNE.slice(0, 15), 80, 1050],
    ['more hours taken off than worked', [profile('2020-01-01', 2100)], JUNE, -8, 0],
    ['a profile that starts later', [profile('2025-07-01', 2100)], JUNE, 168, 0],
  ])('pays %s', (_name, profiles, days, hours, gross) => {
    expect(payFiguresOf(profiles, days, days, hours).gross_pay).toBe(gross);
  });

  it.each([
    ['EUR', 66.67, '12.5', '12.5'],
    ['JPY', 67, '12.5', 'no'],
    ['KWD', 66.667, '12.125', '12.125'],
    ['COINS', 66.67, '12.125', 'no'],
  ])('rounds to what %s has, and takes as many decimals', (currency, gross, entered, read) => {
    const third = { ...profile('2020-01-01', 200), currency_code: code(currency) };
    expect(payFiguresOf([third], JUNE, JUNE, 56).gross_pay).toBe(gross);
    expect(String(readAdjustment(payrollRun, { currency_code: code(currency) }, entered) ?? 'no')).toBe(read);
  });

  it('pays late hours to somebody who has left before', () => {
    expect([8, 0].map((hours) => payFiguresOf([profile('2020-01-01', 2100)], JUNE, [], hours).gross_pay)).toEqual([
      100, 0,
    ]);
  });

  it('names whom approvers should look at', () => {
    const row = (work_resource_name: string, figures: Partial<PayrollDetail>) =>
      ({ work_resource: { work_resource_id: 1, work_resource_name }, ...figures }) as PayrollDetail;
    const pay_type = { pay_setting_id: 1, pay_type_name: 'Salary' };
    const rows = [
      row('Ada', { net_pay: 0 }),
      row('Ben', { pay_type, net_pay: -12.5 }),
      row('Cleo', { pay_type, net_pay: 900, late_hours: -8, leave_hours_worked: 16 }),
      row('Dan', { pay_type, net_pay: 0.01, late_hours: 0 }),
    ];
    expect(remarksOn(payrollRun, rows)).toEqual([
      { text: 'WORK_PAY_RUNS.NO_PAY_PROFILE', about: [{ name: 'Ada' }] },
      { text: 'WORK_PAY_RUNS.NO_NET_PAY', about: [{ name: 'Ben', figure: -12.5 }] },
      { text: 'WORK_PAY_RUNS.LEAVE_WORKED', about: [{ name: 'Cleo', figure: 16 }] },
      { text: 'WORK_PAY_RUNS.LATE_HOURS', about: [{ name: 'Cleo', figure: -8 }] },
    ]);
  });

  it('reads what people enter', () => {
    const read = (text: string) =>
      [readAdjustment(attendanceRun, {}, text), readAdjustment(payrollRun, {}, text)].map((one) => one ?? 'no').join();
    expect(['7', '1,5', '0.125', '-1', '1e3', '.'].map(read)).toEqual(['7,7', 'no,1.5', ...Array(4).fill('no,no')]);
  });
});

describe('the approval chain', () => {
  const { chain } = attendanceRun;
  const [EXECUTIVE, MANAGER, ADMIN, CLOSED] = chain.steps.map(({ status }) => status) as [
    string,
    string,
    string,
    string,
  ];
  const settings = (off = '', approvers: ApproverEntry[] = []): ApprovalSettings => ({
    approvers,
    rows: [
      {
        page_name: 'W-Attendance',
        ...Object.fromEntries(chain.steps.map(({ key }) => [key, { create_edit_approve: key !== off, view: true }])),
      },
    ],
  });

  it.each([
    ['HR_EXECUTIVE', [], '', undefined],
    ['HR_EXECUTIVE', ['CREATED'], '', EXECUTIVE],
    ['HR_EXECUTIVE', [EXECUTIVE], '', undefined],
    ['HR_EXECUTIVE', [EXECUTIVE], 'hrexecutive', EXECUTIVE],
    ['HR_EXECUTIVE', [MANAGER, 'CORRECTED'], '', EXECUTIVE],
    ['HR_MANAGER', ['CREATED'], '', undefined],
    ['HR_MANAGER', [EXECUTIVE], '', MANAGER],
    ['HR_MANAGER', [EXECUTIVE], 'hrmanager', undefined],
    ['HR_ADMIN', [MANAGER], '', ADMIN],
    ['HR_ADMIN', [EXECUTIVE], '', undefined],
    ['HR_ADMIN', [EXECUTIVE], 'hrmanager', ADMIN],
    ['HR_ADMIN', ['CREATED'], 'hrmanager', undefined],
    ['ENTERPRISE_ADMIN', [MANAGER], 'hradmin', CLOSED],
    ['ENTERPRISE_ADMIN', [EXECUTIVE], 'hradmin', undefined],
    ['ENTERPRISE_ADMIN', [MANAGER], '', undefined],
    ['Enterprise Admin', [ADMIN, 'CORRECTED'], '', CLOSED],
    ['ENTERPRISE_ADMIN', [ADMIN, CLOSED], '', undefined],
    ['Finance Manager', [EXECUTIVE], '', undefined],
  ])('%s after %j with "%s" switched off writes %s', (role, history, off, status) => {
    expect(approvalBy(chain, settings(off), history, { role })).toBe(status);
  });

  it('lets the platform take the next step until the end', () => {
    const next = (last: string) => approvalBy(chain, settings('hrmanager'), [last], { isPlatform: true });
    expect(['CREATED', EXECUTIVE, ADMIN, CLOSED].map(next)).toEqual([EXECUTIVE, MANAGER, CLOSED, undefined]);
  });

  it('gives a person each turn of all their roles that are in force for the business entity, and names who is next', () => {
    const entry = (role: string, more = {}) =>
      ({
        user_profile_id: 5,
        f_name: 'Otto',
        l_name: 'Lang',
        is_enabled: true,
        business_entity_name: code('A'),
        role: code(role),
        ...more,
      }) as ApproverEntry;
    const approvers = [
      entry('HR_EXECUTIVE'),
      entry('HR_MANAGER'),
      entry('Finance Admin'),
      entry('HR_ADMIN', { is_enabled: false }),
      entry('HR_ADMIN', { business_entity_name: code('B', 2) }),
    ];
    const turn = (history: string[], entityId = 1, off = '') =>
      Object.values(turnOf(chain, settings(off, approvers), history, { me: 5, entityId })).join(' writes ');
    expect(turn(['CREATED'])).toBe(`HR_EXECUTIVE writes ${EXECUTIVE}`);
    expect(turn([EXECUTIVE])).toBe(`HR_MANAGER writes ${MANAGER}`);
    // The executive could approve once more, but the next step comes first.
    expect(turn([EXECUTIVE], 1, 'hrexecutive')).toBe(`HR_MANAGER writes ${MANAGER}`);
    expect([turn([MANAGER]), turn([ADMIN, CLOSED]), turn(['CREATED'], 3)]).toEqual([
      'HR_MANAGER writes ',
      'HR_MANAGER writes ',
      ' writes ',
    ]);
    const executive = entry('HR_EXECUTIVE', { user_profile_id: 6, f_name: 'Ida', l_name: 'Berg' });
    const all = settings('', [...approvers, executive]);
    const waitsFor = (entityId: number, last = 'CREATED') => approversInTurn(chain, all, [last], entityId);
    expect([waitsFor(1), waitsFor(1, EXECUTIVE), waitsFor(2)]).toEqual([['Otto Lang', 'Ida Berg'], ['Otto Lang'], []]);
  });
});
