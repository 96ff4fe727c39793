import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { userType } from '../../../domain/admin/users/user-type.ts';
import { referenceTo } from '../../../domain/records/reference-values.ts';
import {
  employmentOf,
  workResource,
  type EmploymentProfile,
  type WorkResource,
  type WorkResourceRef,
} from '../../../domain/work/workforce/work-resource.ts';
import { addressOf, DEMO_ENTERPRISES } from '../../admin/tenants/demo-enterprises.ts';
import { joined } from '../../admin/users/members.ts';
import { seed, type SeedWork } from '../../engine/seeds/seed.ts';

const HARBOUR = 3;

/** Those who lead, hire and pay at Harbour Works. They can sign in. */
const STAFF: readonly [account: string, name: string, role: string][] = [
  ['harbour.head', 'Nadia Brandt', 'ENTERPRISE_END_USER'],
  ['harbour.supervisor', 'Stefan Vogel', 'ENTERPRISE_END_USER'],
  ['harbour.hr', 'Paula Richter', 'ADMIN'],
  ['harbour.hr.manager', 'Helga Winter', 'ADMIN'],
  ['harbour.hr.admin', 'Anton Krause', 'ADMIN'],
  ['harbour.finance', 'Finn Albers', 'ADMIN'],
  ['harbour.finance.manager', 'Frieda Lorenz', 'ADMIN'],
  ['harbour.finance.admin', 'Oskar Thiel', 'ADMIN'],
];

type Employee = readonly [
  name: string,
  daysHere: number,
  department: string,
  designation: string,
  role: string,
  supervisor?: string,
  head?: string,
  team?: string,
];

const [HANNA, NADIA, STEFAN] = ['Hanna Keller', 'Nadia Brandt', 'Stefan Vogel'];
const [RITA, OWEN] = ['Rita Vance', 'Owen Pratt'];

/** By enterprise; whoever leads stands before their people. */
const EMPLOYEES: Readonly<Record<number, readonly Employee[]>> = {
  1: [
    [RITA, 3300, 'ADMINISTRATION', 'DIRECTOR', 'DEPARTMENT_HEAD'],
    [OWEN, 2100, 'ADMINISTRATION', 'MANAGER', 'SUPERVISOR', RITA, RITA],
    ['Clara Bennett', 1500, 'OPERATIONS', 'SENIOR_SPECIALIST', 'EMPLOYEE', OWEN, RITA],
    ['Grace Liu', 1250, 'IT', 'SPECIALIST', 'EMPLOYEE', OWEN, RITA, 'SUPPORT'],
    ['Daniel Reyes', 880, 'OPERATIONS', 'SPECIALIST', 'EMPLOYEE', OWEN, RITA, 'OPERATIONS'],
    ['Miriam Adler', 520, 'ADMINISTRATION', 'ASSOCIATE', 'ADMIN_SUPPORT', OWEN, RITA],
  ],
  [HARBOUR]: [
    [HANNA, 4200, 'ADMINISTRATION', 'DIRECTOR', 'DEPARTMENT_HEAD'],
    [NADIA, 3100, 'ENGINEERING', 'MANAGER', 'DEPARTMENT_HEAD', HANNA, HANNA],
    [STEFAN, 2400, 'ENGINEERING', 'TEAM_LEAD', 'SUPERVISOR', NADIA, NADIA, 'DEVELOPMENT'],
    ['Emil Torres', 960, 'ENGINEERING', 'SPECIALIST', 'EMPLOYEE', STEFAN, NADIA, 'DEVELOPMENT'],
    ['Dev Anand', 610, 'ENGINEERING', 'ASSOCIATE', 'EMPLOYEE', STEFAN, NADIA, 'DEVELOPMENT'],
    ['Ingrid Solberg', 1900, 'ENGINEERING', 'SENIOR_SPECIALIST', 'PROJECT_LEADER', STEFAN, NADIA, 'DEVELOPMENT'],
    ['Marco Bianchi', 1420, 'OPERATIONS', 'SPECIALIST', 'EMPLOYEE', STEFAN, NADIA, 'OPERATIONS'],
    ['Yusuf Demir', 1130, 'OPERATIONS', 'SPECIALIST', 'EMPLOYEE', STEFAN, NADIA, 'OPERATIONS'],
    ['Kofi Mensah', 790, 'OPERATIONS', 'ASSOCIATE', 'EMPLOYEE', STEFAN, NADIA, 'OPERATIONS'],
    ['Lena Hoffmann', 700, 'SUPPORT', 'ASSOCIATE', 'ADMIN_SUPPORT', STEFAN, NADIA, 'SUPPORT'],
    ['Paula Richter', 840, 'HUMAN_RESOURCES', 'SPECIALIST', 'HR_EXECUTIVE', HANNA, HANNA],
    ['Helga Winter', 2650, 'HUMAN_RESOURCES', 'MANAGER', 'HR_MANAGER', HANNA, HANNA],
    ['Anton Krause', 3400, 'HUMAN_RESOURCES', 'DIRECTOR', 'DEPARTMENT_HEAD', HANNA, HANNA],
    ['Finn Albers', 560, 'FINANCE', 'SPECIALIST', 'EMPLOYEE', HANNA, HANNA],
    ['Frieda Lorenz', 2020, 'FINANCE', 'MANAGER', 'SUPERVISOR', HANNA, HANNA],
    ['Oskar Thiel', 3650, 'FINANCE', 'DIRECTOR', 'DEPARTMENT_HEAD', HANNA, HANNA],
  ],
};

/** They began as trainees and were promoted after a year. */
const PROMOTED = ['Emil Torres', 'Kofi Mensah'];
const SPOUSES: Readonly<Record<string, string>> = {
  'Emil Torres': 'Carla Torres',
  [NADIA]: 'Jens Brandt',
  'Marco Bianchi': 'Giulia Bianchi',
  [OWEN]: 'Leela Pratt',
};

async function addStaff({ add, enterprise, lookup, daysFromNow, work }: SeedWork): Promise<void> {
  const { _id, user_type_name, user_type_display_name } = (await work.records.first(userType, {
    path: 'user_type_name',
    is: 'EMPLOYEE',
  }))!;
  for (const [user_account, display_name, role] of STAFF) {
    const [f_name, l_name] = display_name.split(' ') as [string, string];
    const names = { user_account, f_name, l_name, createdAt: daysFromNow(-440) };
    const account = await add(userAccount, { ...names, email: `${user_account}@example.org`, is_demo: true } as object);
    const profile = await add(userProfile, {
      ...names,
      enterprise: { ...enterprise(HARBOUR), default_enterprise: true } as never,
      user_id: account._id,
      user_role: lookup('USER_ROLES', role),
      user_types: role === 'ADMIN' ? [] : [{ user_type_id: _id, user_type_name, user_type_display_name }],
      display_name,
      status: lookup('USER_STATUSES', 'ACTIVE'),
      is_enabled: true,
    });
    await joined(work, profile);
  }
}

async function addEmployees(sowing: SeedWork, enterpriseId: number, profiles: readonly UserProfile[]): Promise<void> {
  const { add, enterprise, lookup, daysFromNow } = sowing;
  const demo = DEMO_ENTERPRISES.find(({ id }) => id === enterpriseId)!;
  const { city, state, country, ZIP, phone_country_code } = await addressOf(demo, sowing);
  const hired = new Map<string | undefined, WorkResourceRef>();
  for (const [i, employee] of EMPLOYEES[enterpriseId]!.entries()) {
    const [name, daysHere, department, designation, role, supervisor, head, team] = employee;
    const profile = profiles.find((one) => one.display_name === name && one.enterprise.enterprise_id === enterpriseId);
    if (!profile) continue;
    const joining_date = daysFromNow(-daysHere, 0);
    const line = { effective_start_date: joining_date, effective_end_date: '' };
    const current: EmploymentProfile = {
      ...line,
      _id: 1,
      business_entity_name: lookup('BUSINESS_ENTITY_NAMES', 'HEAD_OFFICE'),
      resource_number: `${demo.short[0]}-${101 + i}`,
      employment_role: lookup('WORK_EMPLOYMENT_ROLES', role),
      designation: lookup('WORK_DESIGNATIONS', designation),
      department: lookup('WORK_DEPARTMENTS', department),
      department_head: hired.get(head),
      supervisor: hired.get(supervisor),
      ...(team && { team: lookup('WORK_TEAMS', team), team_lead: hired.get(supervisor) }),
      work_location: lookup('WORK_LOCATIONS', 'HEAD_OFFICE'),
      probationary_period_in_days: 90,
      notice_period_in_days: 30,
      availbility_percentage: 100,
      current_year_vacation_in_days: 24,
      is_enabled: true,
    };
    const trainee: EmploymentProfile = {
      ...current,
      _id: 2,
      designation: lookup('WORK_DESIGNATIONS', 'TRAINEE'),
      effective_end_date: daysFromNow(364 - daysHere, 0),
      is_enabled: false,
      reason_inactivate: lookup('REASONS_EMPLOYMENT_INACTIVATE', 'PROMOTION'),
    };
    const employment_profile = PROMOTED.includes(name)
      ? [trainee, { ...current, effective_start_date: daysFromNow(365 - daysHere, 0) }]
      : [current];
    const spouse = SPOUSES[name];
    const { _id } = await add(workResource, {
      enterprise: enterprise(enterpriseId),
      user_profile: referenceTo<WorkResource['user_profile']>(workResource.fields!.user_profile, profile),
      f_name: profile.f_name,
      l_name: profile.l_name,
      short_name: `${profile.f_name[0]}${profile.l_name.slice(0, 2)}`.toUpperCase(),
      work_resource_name: name,
      marital_status: lookup('MARITAL_STATUSES', spouse ? 'MARRIED' : 'SINGLE'),
      ...(spouse && { marriage_date: daysFromNow(-1800 - i * 97, 0) }),
      joining_date,
      mobile_country_code: phone_country_code,
      mobile_number: `${demo.address.phone.slice(0, -2)}${60 + i}`,
      prior_total_experience: 365 * (i % 5),
      prior_relevant_experience: 180 * (i % 5),
      employment_profile,
      employment_profiles: employmentOf({ employment_profile }),
      addresses: [
        {
          ...line,
          _id: 3,
          address_type: lookup('ADDRESS_TYPES', 'HOME'),
          address_line1:
            profile.address?.[0]?.address_line1 ??
            (enterpriseId === HARBOUR ? `Elbchaussee ${12 + i * 7}` : `${14 + i * 9} Church Street`),
          city: city!,
          state,
          country: country!,
          ZIP: ZIP!,
        },
      ],
      relationship_profile: spouse
        ? [{ relation_type: lookup('RELATIONSHIP_TYPES', 'SPOUSE'), relation_name: spouse }]
        : [],
      public_profile: [{ ...line, _id: 4, ssn_tin_pan_number: `${enterpriseId}0 555 01${40 + i}` }],
      is_enabled: true,
    });
    hired.set(name, { work_resource_id: _id, work_resource_name: name });
  }
}

export default seed('employees', 31, async (sowing) => {
  await addStaff(sowing);
  const enterpriseIds = Object.keys(EMPLOYEES).map(Number);
  const profiles = await sowing.work.records.find(userProfile, { path: 'enterprise.enterprise_id', is: enterpriseIds });
  for (const enterpriseId of enterpriseIds) await addEmployees(sowing, enterpriseId, profiles);
});
