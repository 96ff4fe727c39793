import { valueAt } from '../../../domain/records/paths.ts';
import type { SkillRater } from '../../../domain/work/appraisals/skill-template.ts';
import {
  isCompletedSheet,
  LONGEST_SKILL_RESPONSE,
  mayComplete,
  SKILL_SCALE,
  skillRolesOf,
  weighed,
  type WorkSkill,
  workSkill,
} from '../../../domain/work/appraisals/work-skill.ts';
import type { Standing } from '../../../domain/work/workforce/standing.ts';
import { workResource } from '../../../domain/work/workforce/work-resource.ts';
import { notAllowed, notValid } from '../../engine/http/refusal.ts';
import { actorOf } from '../../engine/records/actor.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { BeforeWrite } from '../../engine/records/hooks.ts';
import type { Work } from '../../engine/work.ts';
import { concernsCaller, inEnterprise, ofApprovedEntities } from '../workforce/standing.ts';
import { codeOf } from '../workforce/time-records.ts';
import { readerOf } from './appraisal-reader.ts';
import { isSame } from '../../engine/records/is-same.ts';
import { ratingIn, responseIn, scaleOf } from './rating-scales.ts';

/** One's own sheets, those of the people whom one manages now, and what one sees as an approver. */
async function concerning(standing: Standing, { records, caller }: Work): Promise<Condition[]> {
  const { resourceId, managerId } = standing;
  const approved = ofApprovedEntities(standing, 'business_entity');
  if (!resourceId) return approved;
  const managers = ['supervisor', 'department_head'].map((role) => `employment_profiles.${role}.work_resource_id`);
  const managed = managerId
    ? await records.find(workResource, {
        all: [
          { any: [...caller.enterprises].map(inEnterprise) },
          { any: managers.map((path) => ({ path, is: managerId })) },
        ],
      })
    : [];
  return [{ path: 'work_resource.work_resource_id', is: [resourceId, ...managed.map(({ _id }) => _id)] }, ...approved];
}

async function rolesOn(work: Work, sheet: WorkSkill): Promise<SkillRater[]> {
  const employee = await work.records.get(workResource, sheet.work_resource.work_resource_id);
  return employee && sheet.is_enabled ? skillRolesOf(employee, (await readerOf(work, sheet)).raterId) : [];
}

/** Takes only the caller's own columns into the stored rows, so that raters who save at once keep each other's. */
async function merged(work: Work, sheet: WorkSkill, sent: unknown) {
  if (!Array.isArray(sent)) throw notValid('skill_elements');
  const answers = new Map(sent.map((row: unknown) => [Number(valueAt(row, 'skill_element.element_id')), row]));
  const [roles, scale] = [await rolesOn(work, sheet), await scaleOf(work, sheet.enterprise, SKILL_SCALE)];
  return sheet.skill_elements.map((stored) => {
    const [row, answer] = [{ ...stored }, answers.get(stored.skill_element.element_id)];
    for (const rater of answer ? roles : []) {
      const [response, rating] = [`response_${rater}`, `rating_${rater}`] as const;
      const chosen = ratingIn(valueAt(answer, rating), scale, stored[rating]);
      row[response] = responseIn(valueAt(answer, response), LONGEST_SKILL_RESPONSE);
      // The department head's rating can be changed, but not taken back.
      row[rating] = rater === 'bu_head' ? (chosen ?? stored[rating]) : chosen;
    }
    return weighed(row, sheet, scale);
  });
}

export default collection(workSkill, {
  access: { create: 'nobody', remove: 'nobody' },
  sort: 'logged_date$-1',
  visible: concernsCaller('W-Skills', concerning),
  // The rows travel under another name, since the engine would store lines whole.
  adapt: ({ body: { status, description, skill_elements } }) => ({ status, description, answers: skill_elements }),
  async beforeWrite({ draft, work, before: sheet }: BeforeWrite<WorkSkill>) {
    const { answers } = draft;
    delete draft.answers;
    const wasCompleted = isCompletedSheet(sheet!);
    if (!wasCompleted && isCompletedSheet(draft)) {
      const rates_as = await rolesOn(work, sheet!);
      if (!mayComplete({ rates_as }, await actorOf(work, workSkill, sheet!))) throw notAllowed();
    }
    const skill_elements = answers === undefined ? sheet!.skill_elements : await merged(work, sheet!, answers);
    if (isSame(skill_elements, sheet!.skill_elements)) return;
    Object.assign(draft, { skill_elements, logged_date: work.now.toISOString() });
    // It was completed with other ratings.
    if (wasCompleted && isCompletedSheet({ ...sheet, ...draft }))
      draft.status = await codeOf(work, 'WORK_SKILL_STATUSES', 'IN_PROGRESS');
  },
  async present({ records: sheets, work, request }) {
    for (const sheet of request ? [] : sheets) sheet.rates_as = await rolesOn(work, sheet);
  },
});
