import type { LookupRef } from '../../../domain/records/references.ts';
import { SKILL_RATERS, type WorkSkillTemplate } from '../../../domain/work/appraisals/skill-template.ts';
import { activeResourcesOf } from '../../../domain/work/appraisals/template.ts';
import {
  isCompletedSheet,
  SKILL_SCALE,
  weighed,
  type WorkSkill,
  workSkill,
} from '../../../domain/work/appraisals/work-skill.ts';
import type { Work } from '../../engine/work.ts';
import { codeOf } from '../workforce/time-records.ts';
import { holdAll, keepSheet } from './keep-sheet.ts';
import { scaleOf } from './rating-scales.ts';

const isTouched = ({ description, skill_elements }: WorkSkill) =>
  !!description ||
  skill_elements.some((row) => SKILL_RATERS.some((rater) => row[`rating_${rater}`] || row[`response_${rater}`]));

/** What a sheet takes from its template. The answers given so far stay. */
export function skillSheetFor(template: WorkSkillTemplate, scale: readonly LookupRef[], stored?: WorkSkill) {
  const { enterprise, business_entity, applicable_year, weight_for_self, weight_for_supervisor, weight_for_bu_head } =
    template;
  const answers = new Map(stored?.skill_elements.map((row) => [row.skill_element.element_id, row]));
  return {
    enterprise,
    business_entity,
    applicable_year,
    skill_template_name: { template_id: template._id, template_name: template.template_name },
    weight_for_self,
    weight_for_supervisor,
    weight_for_bu_head,
    skill_elements: template.skill_elements
      .toSorted((a, b) => a.sequence - b.sequence)
      .map((row) => weighed({ ...answers.get(row.skill_element.element_id), ...row }, template, scale)),
    is_enabled: true,
  };
}

/**
 * Makes and updates the sheets of a template that was saved. Completed ones keep their skills and weights. One that is
 * withdrawn is kept, switched off, if it was used.
 */
export async function keepSkillSheets(work: Work, template: WorkSkillTemplate): Promise<void> {
  const found = await work.records.find(workSkill, { path: 'skill_template_name.template_id', is: template._id });
  const stored = new Map(
    (await holdAll(work, workSkill, found)).map((one) => [one.work_resource.work_resource_id, one]),
  );
  const scale = await scaleOf(work, template.enterprise, SKILL_SCALE);
  const fresh = { status: await codeOf(work, 'WORK_SKILL_STATUSES', 'OPEN'), logged_date: work.now.toISOString() };
  const ids = activeResourcesOf(template);
  for (const { work_resource_id, work_resource_name } of template.assigned_resources) {
    if (!ids.includes(work_resource_id)) continue;
    const old = stored.get(work_resource_id);
    const own = { work_resource: { work_resource_id, work_resource_name }, ...(!old && fresh) };
    const sheet = old && isCompletedSheet(old) ? { is_enabled: true } : skillSheetFor(template, scale, old);
    await keepSheet(work, workSkill, { ...sheet, ...own }, old);
  }
  for (const [id, sheet] of stored) {
    if (ids.includes(id)) continue;
    if (isTouched(sheet)) await keepSheet(work, workSkill, { is_enabled: false }, sheet);
    else await work.records.remove(workSkill, sheet._id);
  }
}
