import { date, datetime, flag, lines, lookup, number, text } from '../../../records/fields.ts';
import { core } from '../../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../../records/references.ts';
import { NOT_VALID, type Rule } from '../../../records/rules.ts';
import { dayOf } from '../time-record.ts';
import { byEmployeesColleagues, workResource, type WorkResourceRef, workResourceRef } from '../work-resource.ts';

export interface AbsenceSettingLine {
  _id?: number;
  date: string;
  /** The English name of the date's week day. */
  day?: string;
  description?: string;
  is_enabled: boolean;
  enabledStatus?: 'Yes' | 'No';
  /** A user profile's id. */
  last_updated_by?: number;
  last_updatedAt?: string;
}

/** The allowance of one absence type and year: for a whole business entity, or with `work_resource` for one person. */
export interface WorkAbsenceSetting extends TenantRecord {
  business_entity_name: LookupRef;
  work_resource?: WorkResourceRef;
  applicable_year: number;
  absence_type: LookupRef;
  /** In days, like `used`. */
  maximum_permitted: number;
  used?: number;
  calculation_basis?: number | null;
  is_enabled: boolean;
  listing: AbsenceSettingLine[];
}

const WEEK_DAYS = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];
const YEARS_OFFERED = 50;

export const weekDayOf = (date: string): string => WEEK_DAYS[new Date(dayOf(date)).getUTCDay()] ?? '';

export const applicableYears = (thisYear: number): number[] =>
  Array.from({ length: YEARS_OFFERED }, (_, back) => thisYear - back);

/** The rule that it is one of those, wherever on earth, or the next: allowances are imported before their year begins. */
export const yearApplies: Rule<{ applicable_year: number }> = ({ applicable_year: year }, { now }) => {
  const ago = now.getUTCFullYear() - (year ?? now.getUTCFullYear());
  return ago >= -1 && ago <= YEARS_OFFERED ? undefined : { text: NOT_VALID, field: 'applicable_year' };
};

export const availableOf = (setting: Pick<WorkAbsenceSetting, 'maximum_permitted' | 'used'> | undefined): number =>
  setting ? setting.maximum_permitted - (setting.used ?? 0) : 0;

export const workAbsenceSetting = core<WorkAbsenceSetting>({
  path: 'workabsencesettings',
  page: 'WORK_ABSENCE_SETTINGS',
  display: 'absence_type.lookup_name',
  search: ['business_entity_name.lookup_name', 'absence_type.lookup_name'],
  fields: {
    business_entity_name: lookup('BUSINESS_ENTITY_NAMES', { required: true }),
    work_resource: workResourceRef({ fixed: 'kept' }),
    applicable_year: number({ required: true }),
    absence_type: lookup('WORK_ABSENCE_TYPES', { required: true }),
    maximum_permitted: number({ required: true, min: 0, max: 366, decimals: true }),
    used: number({ min: 0, max: 9999, decimals: true }),
    calculation_basis: number({ min: 0, max: 9999, decimals: true }),
    is_enabled: flag(true),
    listing: lines<AbsenceSettingLine>({
      fields: {
        date: date({ required: true }),
        day: text({ max: 10 }),
        description: text({ max: 200 }),
        is_enabled: flag(true),
        enabledStatus: text({ max: 3 }),
        last_updated_by: number(),
        last_updatedAt: datetime(),
      },
      max: 366,
      unique: ['date'],
      owned: ['day', 'enabledStatus', 'last_updated_by', 'last_updatedAt'],
    }),
  },
  rules: [yearApplies],
  // Nobody grants themself more days.
  actions: {
    CREATE: byEmployeesColleagues,
    EDIT: byEmployeesColleagues,
    ACTIVATE: byEmployeesColleagues,
    INACTIVATE: byEmployeesColleagues,
  },
  parent: { core: workResource, by: 'work_resource.work_resource_id' },
  unique: [
    ['work_resource.work_resource_id', 'business_entity_name.lookup_id', 'applicable_year', 'absence_type.lookup_id'],
  ],
});
