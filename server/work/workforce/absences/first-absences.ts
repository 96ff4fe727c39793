import type { LogAction } from '../../../../domain/records/action-history.ts';
import { weekDayOf, workAbsenceSetting } from '../../../../domain/work/workforce/absences/absence-setting.ts';
import { durationOf, LOSS_OF_PAY, workAbsence } from '../../../../domain/work/workforce/absences/work-absence.ts';
import { midnightOf, snapshotOf } from '../../../../domain/work/workforce/time-record.ts';
import { refOf, workResource } from '../../../../domain/work/workforce/work-resource.ts';
import { seed } from '../../../engine/seeds/seed.ts';

const ALLOWANCES = { ANNUAL_LEAVE: 28, SICK_LEAVE: 10, STUDY_LEAVE: 5, [LOSS_OF_PAY]: 20 };
const HOLIDAYS = { '01-01': "New Year's Day", '05-01': 'Labour Day', '12-25': 'Christmas Day' };

type Sample = readonly [
  name: string,
  type: keyof typeof ALLOWANCES,
  /** Counted from the Monday of the first start's week. */
  days: readonly [first: number, last: number],
  reason: string,
  answer?: readonly [action: 'YES' | 'NO', comment: string],
  replacement?: string,
];

const YES = ['YES', ''] as const;
const SAMPLES: readonly Sample[] = [
  ['Emil Torres', 'ANNUAL_LEAVE', [-35, -31], 'Hiking with my brother.', ['YES', 'Enjoy the hills.'], 'Dev Anand'],
  ['Marco Bianchi', 'SICK_LEAVE', [-27, -27], 'Fever.', ['YES', 'Get well soon.']],
  ['Kofi Mensah', LOSS_OF_PAY, [-33, -33], 'Moving house.', YES, 'Yusuf Demir'],
  ['Dev Anand', 'STUDY_LEAVE', [-11, -11], 'Welding inspection exam.', ['YES', 'Good luck!']],
  ['Yusuf Demir', 'ANNUAL_LEAVE', [0, 7], 'Visiting my parents.', YES, 'Marco Bianchi'],
  ['Ingrid Solberg', 'ANNUAL_LEAVE', [21, 25], 'Skiing.', YES, 'Stefan Vogel'],
  [
    'Marco Bianchi',
    'ANNUAL_LEAVE',
    [21, 23],
    'A few days off.',
    ['NO', 'Ingrid is away then. Would the week after do?'],
  ],
  ['Emil Torres', 'ANNUAL_LEAVE', [17, 17], "My sister's wedding.", undefined, 'Dev Anand'],
  ['Lena Hoffmann', 'STUDY_LEAVE', [15, 17], 'Bookkeeping course.'],
  ['Stefan Vogel', 'ANNUAL_LEAVE', [35, 39], 'School holidays.', undefined, 'Ingrid Solberg'],
  ['Clara Bennett', 'STUDY_LEAVE', [-19, -17], 'Coaching licence refresher.', YES, 'Daniel Reyes'],
  ['Grace Liu', 'ANNUAL_LEAVE', [14, 16], 'Family visit.'],
];

export default seed('work absences', 35, async ({ addAll, enterprise, lookup, daysFromNow, work }) => {
  const today = daysFromNow(0, 0);
  const [year, monday] = [parseInt(today), midnightOf(today, -((new Date(today).getUTCDay() + 6) % 7))];
  const resources = await work.records.find(workResource);
  const named = (name: string) => resources.find((one) => one.work_resource_name === name)!;
  const settingOf = (enterpriseId: number, type: keyof typeof ALLOWANCES) => ({
    enterprise: enterprise(enterpriseId),
    business_entity_name: lookup('BUSINESS_ENTITY_NAMES', 'HEAD_OFFICE'),
    applicable_year: year,
    absence_type: lookup('WORK_ABSENCE_TYPES', type),
    maximum_permitted: ALLOWANCES[type],
    calculation_basis: 12,
    is_enabled: true,
    listing: Object.entries(type === 'ANNUAL_LEAVE' ? HOLIDAYS : {}).map(([day, description], place) => ({
      _id: place + 1,
      date: midnightOf(`${year}-${day}`),
      day: weekDayOf(`${year}-${day}`),
      description,
      is_enabled: true,
      enabledStatus: 'Yes' as const,
      last_updatedAt: daysFromNow(-60),
    })),
  });

  const personal = new Map<string, ReturnType<typeof settingOf> & { used: number }>();
  const absences = SAMPLES.map(([name, type, [first, last], reason, answer, replacement]) => {
    const [employee, from_date, to_date] = [named(name), midnightOf(monday, first), midnightOf(monday, last)];
    const { work_resource, supervisor } = snapshotOf(employee);
    const key = `${name} ${type}`;
    const allowance = personal.get(key) ?? {
      ...settingOf(employee.enterprise.enterprise_id, type),
      work_resource,
      used: 0,
    };
    const [duration, available_pre] = [durationOf(from_date, to_date), ALLOWANCES[type] - allowance.used];
    if (answer?.[0] === 'YES') personal.set(key, { ...allowance, used: allowance.used + duration });
    const asked = Math.min(first - 9, -3);
    const entry = (days: number, action: string, acted_by: LogAction['acted_by'], action_comment?: string) => ({
      action_date: daysFromNow(days, 9),
      action_taken: lookup('WORK_ABSENCE_ACTIONS', action),
      acted_by,
      action_comment,
    });
    const status = answer ? (answer[0] === 'YES' ? 'APPROVED' : 'REJECTED') : 'SUBMITTED';
    return {
      enterprise: employee.enterprise,
      ...snapshotOf(employee),
      absence_type: allowance.absence_type,
      from_date,
      to_date,
      duration,
      available_pre,
      available_post: available_pre - duration,
      allowance_year: year,
      reason,
      replacement: replacement ? refOf(named(replacement)) : null,
      status: lookup('WORK_ABSENCE_STATUSES', status),
      approver: supervisor?.work_resource_name ?? '',
      createdAt: daysFromNow(asked, 9),
      absence_log_actions: [
        entry(asked, 'SUBMITTED', work_resource),
        ...(answer ? [entry(asked + 1, answer[0], supervisor, answer[1])] : []),
      ],
    };
  });
  const types = Object.keys(ALLOWANCES) as (keyof typeof ALLOWANCES)[];
  await addAll(workAbsence, absences);
  await addAll(workAbsenceSetting, [
    ...[1, 3].flatMap((id) => types.map((type) => settingOf(id, type))),
    ...personal.values(),
  ]);
});
