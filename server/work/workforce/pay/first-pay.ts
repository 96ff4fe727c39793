import { configOption } from '../../../../domain/admin/config/config-option.ts';
import { configOptionNamesEnum } from '../../../../domain/constants/config-options.ts';
import type { ApproverEntry } from '../../../../domain/work/workforce/approval-settings.ts';
import { payProfile } from '../../../../domain/work/workforce/pay-profile.ts';
import { RUN_STATUSES, withStatus, type PayRun, type RunRow } from '../../../../domain/work/workforce/pay/pay-run.ts';
import {
  payDetailsOf,
  paySetting,
  relatedTo,
  type PayElement,
} from '../../../../domain/work/workforce/pay/pay-setting.ts';
import { payslip } from '../../../../domain/work/workforce/pay/payslip.ts';
import { refOf, workResource, type WorkResource } from '../../../../domain/work/workforce/work-resource.ts';
import { seed, type SeedWork } from '../../../engine/seeds/seed.ts';
import { payslipsOf } from './payslips.ts';
import { computedFields, rowsOf, type RunSource } from './run-records.ts';
import { attendanceSource } from './work-attendances.ts';
import { payrollSource } from './work-payrolls.ts';

type SampleElement = readonly [name: string, group: string, formula: string];

interface Employer {
  readonly id: number;
  readonly currency: string;
  /** What the yearly costs below are multiplied by. */
  readonly level: number;
  readonly elements: readonly SampleElement[];
  /** By approval role. */
  readonly approvers: Readonly<Record<string, string>>;
  /** How many approvers this month's runs have passed. */
  readonly approved: { readonly attendance: number; readonly payroll: number };
}

const EMPLOYERS: readonly Employer[] = [
  {
    id: 1,
    currency: 'INR',
    level: 15,
    elements: [
      ['Basic pay', 'EARNINGS', 'CTC / 12 * 50%'],
      ['House rent allowance', 'ALLOWANCES', 'Basic_pay * 40%'],
      ['Special allowance', 'ALLOWANCES', 'CTC / 12 - Basic_pay - House_rent_allowance - Employer_fund'],
      ['Provident fund', 'DEDUCTIONS', 'Basic_pay * 12%'],
      ['Professional tax', 'TAXES', '200'],
      ['Employer fund', 'EMPLOYER_CONTRIBUTIONS', 'Basic_pay * 12%'],
    ],
    approvers: {
      HR_EXECUTIVE: 'Owen Pratt',
      HR_MANAGER: 'Daniel Reyes',
      HR_ADMIN: 'Miriam Adler',
      'Finance Executive': 'Owen Pratt',
      'Finance Manager': 'Daniel Reyes',
      'Finance Admin': 'Miriam Adler',
      ENTERPRISE_ADMIN: 'Rita Vance',
    },
    // Only the last of them can sign in. Payrolls are approved once the hours are closed.
    approved: { attendance: 4, payroll: 3 },
  },
  {
    id: 3,
    currency: 'EUR',
    level: 1,
    elements: [
      ['Base pay', 'EARNINGS', 'CTC / 12 * 80%'],
      ['Quay allowance', 'ALLOWANCES', 'Base_pay * 5%'],
      ['Pension', 'DEDUCTIONS', '(Base_pay + Quay_allowance) * 9.3%'],
      ['Wage tax', 'TAXES', '(Base_pay + Quay_allowance - Pension) * 18%'],
      ['Employer share', 'EMPLOYER_CONTRIBUTIONS', 'CTC / 12 - Base_pay - Quay_allowance'],
    ],
    approvers: {
      HR_EXECUTIVE: 'Paula Richter',
      HR_MANAGER: 'Helga Winter',
      HR_ADMIN: 'Anton Krause',
      'Finance Executive': 'Finn Albers',
      'Finance Manager': 'Frieda Lorenz',
      'Finance Admin': 'Oskar Thiel',
      ENTERPRISE_ADMIN: 'Hanna Keller',
    },
    approved: { attendance: 1, payroll: 0 },
  },
];

const YEARLY_COSTS: Readonly<Record<string, number>> = {
  ASSOCIATE: 48_000,
  SPECIALIST: 60_000,
  SENIOR_SPECIALIST: 72_000,
  TEAM_LEAD: 81_000,
  MANAGER: 93_000,
  DIRECTOR: 120_000,
};
const BANKS = ['CITY_SAVINGS_BANK', 'COOPERATIVE_BANK', 'MERCHANTS_BANK'];
/** He has had a raise, and so has an earlier pay profile. */
const RAISED = 'Emil Torres';

const staffOf = ({ work }: SeedWork, { id }: Employer) =>
  work.records.find(workResource, { path: 'enterprise.enterprise_id', is: id });

async function addPayProfiles(sowing: SeedWork, employer: Employer, staff: readonly WorkResource[]): Promise<void> {
  const { add, enterprise, lookup, daysFromNow } = sowing;
  const common = {
    enterprise: enterprise(employer.id),
    business_entity_name: lookup('BUSINESS_ENTITY_NAMES', 'HEAD_OFFICE'),
    is_enabled: true,
  };
  const elements = employer.elements.map(([element_name, group, formula], i): PayElement => ({
    element_id: i + 1,
    element_name,
    element_group: lookup('WORK_PAY_ELEMENT_GROUPS', group),
    formula,
  }));
  const setting = await add(paySetting, {
    ...common,
    pay_type: lookup('WORK_PAY_TYPES', 'SALARY'),
    pay_type_name: 'Salary',
    pay_elements: elements.map((element) => ({
      ...element,
      related_elements: elements
        .filter(({ element_name }) => element.formula.includes(element_name.replaceAll(' ', '_')))
        .map(relatedTo),
    })),
    effective_start_date: daysFromNow(-4300, 0),
    effective_end_date: daysFromNow(3650, 0),
  });
  for (const [i, resource] of staff.entries()) {
    const cost = YEARLY_COSTS[resource.employment_profiles.designation!.lookup_name]! * employer.level;
    const terms = (total_cost_to_company: number, effective_start_date: string) => ({
      ...common,
      resource: refOf(resource),
      user_profile_id: resource.user_profile.user_profile_id,
      pay_type: { pay_setting_id: setting._id, pay_type_name: setting.pay_type_name },
      currency_code: lookup('CURRENCIES', employer.currency),
      automated_payment: true,
      bank_name: lookup('BANK_NAMES', BANKS[i % BANKS.length]),
      bank_account_number: `${employer.id}005550${100_000 + i * 7919}`,
      pf_details: { pfb_participation: true, pf_account_number: `PF-${employer.id}-${4100 + i}` },
      hib_participation: true,
      pay_frequencies: lookup('WORK_PAY_FREQUENCIES', 'MONTHLY'),
      saturday_off: true,
      total_cost_to_company,
      gross_salary: Math.round(total_cost_to_company * 0.84),
      performance_incentives: Math.round(total_cost_to_company * 0.02),
      effective_start_date,
      pay_details: payDetailsOf(elements, total_cost_to_company, employer.currency),
    });
    const isRaised = resource.work_resource_name === RAISED;
    if (isRaised)
      await add(payProfile, {
        ...terms(cost - 9000, resource.joining_date!),
        effective_end_date: daysFromNow(-301, 0),
      });
    await add(payProfile, terms(cost, isRaised ? daysFromNow(-300, 0) : resource.joining_date!));
  }
}

async function nameApprovers({ work, lookup }: SeedWork, employer: Employer, staff: readonly WorkResource[]) {
  const approvers = Object.entries(employer.approvers).flatMap(([role, name]): ApproverEntry[] =>
    staff
      .filter(({ work_resource_name }) => work_resource_name === name)
      .map(({ _id, f_name, l_name, user_profile }) => ({
        business_entity_name: lookup('BUSINESS_ENTITY_NAMES', 'HEAD_OFFICE'),
        role: lookup('WORK_APPROVAL_ROLES', role),
        id: _id,
        f_name,
        l_name,
        user_profile_id: user_profile.user_profile_id,
        is_enabled: true,
      })),
  );
  const option = await work.records.first(configOption, {
    all: [
      { path: 'enterprise.enterprise_id', is: employer.id },
      { path: 'configoption_name', is: configOptionNamesEnum.APPROVERS_SETTING },
    ],
  });
  if (option) await work.records.update(configOption, option._id, { configoption_json: { approvers } });
}

interface SampleRun<Row> {
  readonly monthsAgo: number;
  /** How many of the approvers have approved it. */
  readonly approvals: number;
  /** By the employee's place in the list. */
  readonly entered?: Readonly<Record<number, Partial<Row>>>;
}

async function addRun<Run extends PayRun, Row extends RunRow>(
  { work, add, enterprise, lookup }: SeedWork,
  employer: Employer,
  staff: readonly WorkResource[],
  source: RunSource<Run, Row>,
  { monthsAgo, approvals, entered = {} }: SampleRun<Row>,
): Promise<Run> {
  const day = (months: number, date: number) =>
    new Date(Date.UTC(work.now.getUTCFullYear(), work.now.getUTCMonth() - months, date));
  const person = (roles: readonly string[]) => {
    const name = employer.approvers[roles[0]!];
    const { user_profile, f_name, l_name } = staff.find((one) => one.work_resource_name === name) ?? staff[0]!;
    return { _id: user_profile.user_profile_id, f_name, l_name };
  };
  const { steps } = source.chain;
  const history = [{ ...steps[0]!, status: 'CREATED' }, ...steps.slice(0, approvals)].reduce(
    ({ statuses }, { roles, status }, i) => {
      const at = Math.min(day(monthsAgo - 1, 1 + i).getTime() + 9.5 * 3_600_000, work.now.getTime());
      return withStatus(statuses, lookup(RUN_STATUSES, status), person(roles), new Date(at));
    },
    { statuses: [] as PayRun['statuses'] },
  );
  const run = {
    enterprise: enterprise(employer.id),
    [source.entity]: lookup('BUSINESS_ENTITY_NAMES', 'HEAD_OFFICE'),
    basis: lookup('WORK_PAY_FREQUENCIES', 'MONTHLY'),
    start_date: day(monthsAgo, 1).toISOString(),
    end_date: day(monthsAgo - 1, 0).toISOString(),
    ...history,
  } as Run;
  const computed = await computedFields(source, run, work);
  const rows = rowsOf(source, computed).map((row, i) => source.totalled({ ...row, ...entered[i] }));
  return add(source.core, { ...run, ...computed, [source.rows]: rows });
}

export default [
  seed('pay profiles', 32, async (sowing) => {
    for (const employer of EMPLOYERS) {
      const staff = await staffOf(sowing, employer);
      await addPayProfiles(sowing, employer, staff);
      await nameApprovers(sowing, employer, staff);
    }
  }),
  // Last month is paid; this month's figures are on their way through the approvers.
  seed('pay runs', 38, async (sowing) => {
    const { lookup, addAll, work } = sowing;
    for (const employer of EMPLOYERS) {
      const staff = await staffOf(sowing, employer);
      const hr_action = lookup('WORK_HR_ACTIONS', 'HOURS_CORRECTED');
      const ActgAction = lookup('WORK_ACCOUNTING_ACTIONS', 'PAY_BY_TRANSFER');
      await addRun(sowing, employer, staff, attendanceSource, {
        monthsAgo: 1,
        approvals: 4,
        entered: { 1: { training_hours_adjust_minus: 4, hr_action }, 3: { annual_leave_hours_balance: 8, hr_action } },
      });
      const paid = await addRun(sowing, employer, staff, payrollSource, {
        monthsAgo: 1,
        approvals: 4,
        entered: {
          2: { Inc_Bon_plus: 250 * employer.level, ActgAction },
          4: { Adv_Lns_minus: 120 * employer.level, ActgAction },
        },
      });
      await addAll(payslip, await payslipsOf(paid, work));
      await addRun(sowing, employer, staff, attendanceSource, {
        monthsAgo: 0,
        approvals: employer.approved.attendance,
      });
      await addRun(sowing, employer, staff, payrollSource, { monthsAgo: 0, approvals: employer.approved.payroll });
    }
  }),
];
