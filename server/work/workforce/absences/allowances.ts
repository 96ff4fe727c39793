import {
  type WorkAbsenceSetting,
  workAbsenceSetting,
} from '../../../../domain/work/workforce/absences/absence-setting.ts';
import type { WorkAbsence } from '../../../../domain/work/workforce/absences/work-absence.ts';
import { type EmploymentSnapshot, isIn } from '../../../../domain/work/workforce/time-record.ts';
import type { Condition } from '../../../engine/records/conditions.ts';
import type { Work } from '../../../engine/work.ts';
import { inEnterprise } from '../standing.ts';

const RESOURCE = 'work_resource.work_resource_id';
export const isPersonal: Condition = { path: RESOURCE, from: ' ' };

/** A person's allowance. It has no id while it only follows from the business entity's setting. */
export type Allowance = Omit<WorkAbsenceSetting, '_id' | 'createdAt' | 'updatedAt'> & { _id?: number };

/** A person's allowances of a year: those that are stored, and for the other types what their business entity grants. */
export async function allowancesOf(
  work: Work,
  enterpriseId: number,
  { work_resource, business_entity_name }: EmploymentSnapshot,
  year: number,
): Promise<Allowance[]> {
  if (!business_entity_name) return [];
  const found = await work.records.find(workAbsenceSetting, {
    all: [
      inEnterprise(enterpriseId),
      { path: 'business_entity_name.lookup_id', is: business_entity_name.lookup_id },
      { path: 'applicable_year', is: year },
      { any: [{ not: isPersonal }, { path: RESOURCE, is: work_resource.work_resource_id }] },
    ],
  });
  const own = found.filter((one) => one.work_resource);
  const derived = found
    .filter((one) => one.is_enabled && !own.some((mine) => mine.absence_type.lookup_id === one.absence_type.lookup_id))
    .map(({ _id, createdAt: _createdAt, updatedAt: _updatedAt, ...setting }) => ({
      ...setting,
      work_resource,
      used: 0,
    }));
  return [...own, ...derived].toSorted((a, b) => a.absence_type.lookup_id - b.absence_type.lookup_id);
}

type Charged = Pick<WorkAbsence, 'enterprise' | 'absence_type' | 'allowance_year'> & EmploymentSnapshot;

export const allowanceFor = async (work: Work, absence: Charged): Promise<Allowance | undefined> =>
  (await allowancesOf(work, absence.enterprise.enterprise_id, absence, absence.allowance_year)).find(
    (one) => one.absence_type.lookup_id === absence.absence_type.lookup_id,
  );

/** Adds an approved absence to what is used, or with -1 takes it off again. The caller holds the work resource. */
export async function charge(work: Work, absence: WorkAbsence, sign: 1 | -1): Promise<void> {
  if (!isIn(absence, 'APPROVED') || !absence.business_entity_name) return;
  const { enterprise, work_resource, business_entity_name, absence_type, allowance_year } = absence;
  const found = await allowanceFor(work, absence);
  const stored = found?._id === undefined ? undefined : await work.records.hold(workAbsenceSetting, found._id);
  const used = Math.max(0, (stored?.used ?? 0) + sign * absence.duration);
  if (stored) await work.records.recount(workAbsenceSetting, stored._id, { used });
  // Days of a type without an allowance are counted too: one may be granted later in the year.
  else if (used)
    await work.records.insert(workAbsenceSetting, {
      enterprise,
      work_resource,
      business_entity_name,
      absence_type,
      applicable_year: allowance_year,
      maximum_permitted: 0,
      is_enabled: true,
      listing: [],
      ...found,
      used,
    });
}
