import { hasAnswers } from '../../../domain/work/appraisals/appraisal-sheets.ts';
import { openStep } from '../../../domain/work/appraisals/appraisal-steps.ts';
import { appraisalPart, workAppraisal } from '../../../domain/work/appraisals/appraisal.ts';
import { type WorkProject, workProject } from '../../../domain/work/projects/work-project.ts';
import { isEmployed } from '../../../domain/work/workforce/employment-rules.ts';
import { currentProfile, type WorkResource, workResource } from '../../../domain/work/workforce/work-resource.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { OtherWritten } from '../../engine/records/hooks.ts';
import type { Work } from '../../engine/work.ts';
import { inEnterprise } from '../workforce/standing.ts';
import { holdAppraisals, moveOn } from './appraisal-sheets.ts';
import { isSame } from '../../engine/records/is-same.ts';

const managersOf = ({ employment_profiles: { supervisor, department_head } }: WorkResource) =>
  [supervisor, department_head].map((one) => one?.work_resource_id);

/** Between two employment profiles nothing moves, since a step that is passed over never opens again. */
const ofEmployee = (employee: WorkResource, before: WorkResource): Condition | undefined =>
  currentProfile(employee) && !(currentProfile(before) && isSame(managersOf(employee), managersOf(before)))
    ? { path: 'work_resource.work_resource_id', is: employee._id }
    : undefined;

async function ofProject(project: WorkProject, before: WorkProject, work: Work): Promise<Condition | undefined> {
  if (!project.project_leaders.length || isSame(project.project_leaders, before.project_leaders)) return undefined;
  const parts = await work.records.find(appraisalPart, {
    all: [inEnterprise(project.enterprise.enterprise_id), { path: 'work_project.project_id', is: project._id }],
  });
  return { path: '_id', is: parts.flatMap((part) => (part.completed_date ? [] : part.work_appraisals_core_id)) };
}

/** What somebody who has left has written about people of a project is for whoever leads that now. */
async function ofLeader(leader: WorkResource, { records, now }: Work): Promise<Condition | undefined> {
  if (isEmployed(leader, now)) return undefined;
  const parts = await records.find(appraisalPart, { path: 'project_leaders.work_resource_id', is: leader._id });
  const open = parts.filter((part) => !part.completed_date && hasAnswers(part.appraisal_elements));
  return { path: '_id', is: open.map((part) => part.work_appraisals_core_id) };
}

/** Hands the unconfirmed steps to an employee's new line managers, and the unconfirmed parts to a project's new leaders. */
export async function followRaters({ record, before, core: { path }, work }: OtherWritten): Promise<void> {
  if (!before) return;
  let concerned: Condition | undefined;
  if (path === workResource.path)
    concerned =
      ofEmployee(record as WorkResource, before as WorkResource) ?? (await ofLeader(record as WorkResource, work));
  if (path === workProject.path) concerned = await ofProject(record as WorkProject, before as WorkProject, work);
  if (!concerned) return;
  for (const appraisal of await holdAppraisals(work, await work.records.find(workAppraisal, concerned)))
    if (appraisal.is_enabled && openStep(appraisal)) await moveOn(work, appraisal);
}
