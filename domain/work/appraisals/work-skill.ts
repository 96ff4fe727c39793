import { type Actor, isPrivileged } from '../../records/actor.ts';
import { roundAmount } from '../../records/amounts.ts';
import { datetime, lines, lookup, number, reference, text, unstored } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { type WorkResource, type WorkResourceRef, workResourceRef } from '../workforce/work-resource.ts';
import { pointsOf } from './appraisal-scores.ts';
import {
  type RaterWeights,
  SKILL_RATERS,
  skillLineSpecs,
  type SkillRater,
  type SkillTemplateElement,
} from './skill-template.ts';

export type SkillAppraisalElement = SkillTemplateElement &
  Partial<
    Record<`response_${SkillRater}`, string> &
      Record<`rating_${SkillRater}`, LookupRef> &
      Record<`weight_rating_${SkillRater}`, number>
  >;

/** One employee's skills, as the employee, the supervisor and the department head rate them. */
export interface WorkSkill extends TenantRecord, RaterWeights {
  business_entity: LookupRef;
  work_resource: WorkResourceRef;
  skill_template_name: { template_id: number; template_name: string };
  applicable_year: number;
  status: LookupRef;
  description?: string;
  /** When it was made, and afterwards when it was last rated. */
  logged_date: string;
  skill_elements: SkillAppraisalElement[];
  /** In replies: the roles in which the reader may rate it. */
  rates_as?: SkillRater[];
  /** In requests: what the caller rates. */
  answers?: unknown;
}

export const SKILL_SCALE = 'WORK_SKILL_RATINGS';
export const LONGEST_SKILL_RESPONSE = 1000;

/** The last enabled employment profile names the line managers. Nobody is their own. */
export function skillRolesOf(
  employee: Pick<WorkResource, '_id' | 'employment_profile'>,
  resourceId: number | undefined,
): SkillRater[] {
  if (!resourceId) return [];
  if (resourceId === employee._id) return ['self'];
  const profile = employee.employment_profile.findLast((line) => line.is_enabled);
  const managers = { supervisor: profile?.supervisor, bu_head: profile?.department_head };
  return (['supervisor', 'bu_head'] as const).filter((rater) => managers[rater]?.work_resource_id === resourceId);
}

export const isCompletedSheet = ({ status }: { readonly status?: LookupRef | null }): boolean =>
  status?.lookup_name === 'COMPLETED';

/** Employees rate themselves, but others say when all is said about them. */
export const mayComplete = ({ rates_as }: Pick<WorkSkill, 'rates_as'>, actor: Pick<Actor, 'role'>): boolean =>
  isPrivileged(actor) || !rates_as?.includes('self');

/** Adds the weighted ratings: the points, times the skill's weight, times the rater's share of the three weights. */
export function weighed(row: SkillAppraisalElement, weights: RaterWeights, scale: readonly LookupRef[]) {
  const total = SKILL_RATERS.reduce((sum, rater) => sum + weights[`weight_for_${rater}`], 0) || 1;
  const result = { ...row };
  for (const rater of SKILL_RATERS) {
    const points = pointsOf(row[`rating_${rater}`], scale);
    result[`weight_rating_${rater}`] =
      points && roundAmount((points * row.weight * weights[`weight_for_${rater}`]) / total);
  }
  return result;
}

export const workSkill = core<WorkSkill>({
  path: 'workskills',
  page: 'WORK_SKILLS',
  display: 'work_resource.work_resource_name',
  search: ['work_resource.work_resource_name', 'skill_template_name.template_name'],
  fields: {
    business_entity: lookup('BUSINESS_ENTITY_NAMES'),
    work_resource: workResourceRef(),
    skill_template_name: reference('workskilltemplates', { id: 'template_id', copy: ['template_name'] }),
    applicable_year: number(),
    status: lookup('WORK_SKILL_STATUSES', { required: true }),
    description: text({ max: 1000 }),
    answers: unstored(),
    logged_date: datetime(),
    skill_elements: lines<SkillAppraisalElement>({
      fields: {
        ...skillLineSpecs,
        ...Object.fromEntries(
          SKILL_RATERS.flatMap((rater) => [
            [`response_${rater}`, text({ max: LONGEST_SKILL_RESPONSE })],
            [`rating_${rater}`, lookup(SKILL_SCALE)],
            [`weight_rating_${rater}`, number({ decimals: true })],
          ]),
        ),
      },
      withoutIds: true,
    }),
  },
  // The server looks up the status that it has from then on.
  decided: { made: isCompletedSheet, about: ['skill_elements'], reopen: () => ({}) },
  indexed: ['work_resource.work_resource_id', 'skill_template_name.template_id', 'logged_date', 'status.lookup_name'],
});
