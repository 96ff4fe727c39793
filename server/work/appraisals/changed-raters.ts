import { dayIn } from '../../../domain/dates/utc-offset.ts';
import { openStep } from '../../../domain/work/appraisals/appraisal-steps.ts';
import { appraisalPart, workAppraisal } from '../../../domain/work/appraisals/appraisal.ts';
import { type WorkProject, workProject } from '../../../domain/work/projects/work-project.ts';
import { isEmployed } from '../../../domain/work/workforce/employment-rules.ts';
import { currentProfile, type WorkResource, workResource } from '../../../domain/work/workforce/work-resource.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { OtherWritten } from '../../engine/records/hooks.ts';
import { enterpriseIdOf } from '../../engine/records/records.ts';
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

/** The appraisals that wait, or will wait, for a part that meets the condition. */
async function withOpenPart({ records }: Work, of: object, condition: Condition): Promise<Condition> {
  const parts = await records.find(appraisalPart, { all: [inEnterprise(enterpriseIdOf(of)), condition] });
  return { path: '_id', is: parts.flatMap((part) => (part.completed_date ? [] : part.work_appraisals_core_id)) };
}

/** Once somebody has left, the others who lead their projects are asked. */
const ofLeader = async (leader: WorkResource, work: Work): Promise<Condition | undefined> =>
  isEmployed(leader, dayIn(work.now, work.caller.utcOffset))
    ? undefined
    : withOpenPart(work, leader, { path: 'project_leaders.work_resource_id', is: leader._id });

/** Hands the unconfirmed steps to an employee's new line managers, and the unconfirmed parts to a project's new leaders. */
export async function followRaters({ record, before, core: { path }, work }: OtherWritten): Promise<void> {
  if (!before) return;
  let concerned: Condition | undefined;
  if (path === workResource.path) {
    const employee = record as WorkResource;
    concerned = ofEmployee(employee, before as WorkResource) ?? (await ofLeader(employee, work));
  }
  if (path === workProject.path) {
    const project = record as WorkProject;
    const isSameTeam = isSame(project.project_leaders, (before as WorkProject).project_leaders);
    if (project.project_leaders.length && !isSameTeam)
      concerned = await withOpenPart(work, project, { path: 'work_project.project_id', is: project._id });
  }
  if (!concerned) return;
  for (const appraisal of await holdAppraisals(work, await work.records.find(workAppraisal, concerned)))
    if (appraisal.is_enabled && openStep(appraisal)) await moveOn(work, appraisal);
}
