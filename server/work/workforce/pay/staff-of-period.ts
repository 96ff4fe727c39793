import { sumOf } from '../../../../domain/records/amounts.ts';
import { effortLog } from '../../../../domain/work/projects/efforts/effort-log.ts';
import { isLossOfPay, workAbsence } from '../../../../domain/work/workforce/absences/work-absence.ts';
import { dayOf } from '../../../../domain/work/workforce/dated-lines.ts';
import { payProfile, type PayProfile } from '../../../../domain/work/workforce/pay-profile.ts';
import { inOrderOfStart, profileOn } from '../../../../domain/work/workforce/pay/pay-figures.ts';
import { daysOf, employmentIn, payHoursOf, type TimeWorked } from '../../../../domain/work/workforce/pay/pay-hours.ts';
import {
  workResource,
  type EmploymentProfile,
  type WorkResource,
} from '../../../../domain/work/workforce/work-resource.ts';
import type { Work } from '../../../engine/work.ts';

const PERSON = 'work_resource.work_resource_id';

export interface RunPeriod {
  readonly enterpriseId: number;
  readonly entityId: number;
  readonly start_date: string;
  readonly end_date: string;
}

export interface StaffMember {
  readonly resource: WorkResource;
  readonly employment: EmploymentProfile;
  /** The days of the period on which they were employed. */
  readonly days: readonly string[];
  /** The enabled ones, in the order of their start. */
  readonly payProfiles: readonly PayProfile[];
  readonly time: TimeWorked;
  readonly hours: ReturnType<typeof payHoursOf>;
}

interface Asked {
  /** One person alone. */
  readonly only?: number;
  /** People who are told of even if they left before. */
  readonly also?: { has(resourceId: number): boolean };
}

/** Everybody who worked for the business entity in the period, by name, with their hours. It takes four reads. */
export async function staffOf(
  { records }: Work,
  period: RunPeriod,
  { only, also }: Asked = {},
): Promise<StaffMember[]> {
  const concerned = (path: string) => (only === undefined ? [] : [{ path, is: only }]);
  const days = daysOf(period.start_date, period.end_date);
  const own = { path: 'enterprise.enterprise_id', is: period.enterpriseId };
  const approved = { path: 'status.lookup_name', is: 'APPROVED' };
  const [from, to] = [days[0]!, dayOf(new Date(Date.parse(days.at(-1)!) + 86_400_000))];
  const resources = await records.find(
    workResource,
    { all: [own, ...concerned('_id')] },
    { sort: 'work_resource_name$1' },
  );
  const profiles = await records.find(payProfile, {
    all: [
      own,
      { path: 'is_enabled', is: true },
      { path: 'business_entity_name.lookup_id', is: period.entityId },
      ...concerned('resource.work_resource_id'),
    ],
  });
  const absences = await records.find(workAbsence, {
    all: [own, approved, { path: 'from_date', to }, { path: 'to_date', from }, ...concerned(PERSON)],
  });
  const logs = await records.findValues<[resourceId: number, date: string, hours: number]>(
    effortLog,
    { all: [own, approved, { path: 'effort_log_date', from, to }, ...concerned(PERSON)] },
    [PERSON, 'effort_log_date', 'project_hours_tot'],
  );

  const profilesOf = Map.groupBy(inOrderOfStart(profiles), ({ resource }) => resource.work_resource_id);
  const absencesOf = Map.groupBy(absences, ({ work_resource }) => work_resource.work_resource_id);
  const logsOf = Map.groupBy(logs, ([resourceId]) => resourceId);
  return resources.flatMap((resource) => {
    const { days: employed, profile } = employmentIn(resource, period.entityId, days);
    const ofEntity = (line: EmploymentProfile) => line.business_entity_name?.lookup_id === period.entityId;
    const employment =
      profile ?? (also?.has(resource._id) ? resource.employment_profile.findLast(ofEntity) : undefined);
    if (!employment) return [];
    const payProfiles = profilesOf.get(resource._id) ?? [];
    const unpaid = (absencesOf.get(resource._id) ?? [])
      .filter(({ absence_type }) => isLossOfPay(absence_type))
      .flatMap(({ from_date, to_date }) => days.filter((day) => day >= dayOf(from_date) && day <= dayOf(to_date)));
    const logsByDay = Map.groupBy(logsOf.get(resource._id) ?? [], ([, date]) => dayOf(date));
    const time = {
      days: employed,
      saturdayOff: profileOn(payProfiles, (employed.at(-1) ?? days.at(-1))!)?.saturday_off ?? true,
      unpaid: new Set(unpaid),
      logged: new Map([...logsByDay].map(([day, some]) => [day, sumOf(some.map(([, , logged]) => logged))])),
    };
    return [{ resource, employment, days: employed, payProfiles, time, hours: payHoursOf(time) }];
  });
}
