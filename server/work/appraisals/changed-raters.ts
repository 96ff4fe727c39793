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
import { holdAppraisals, moveOn } from './appraisal-sheets.ts';
import { isSame } from '../../engine/records/is-same.ts';

const managersOf = ({ employment_profiles: { supervisor, department_head } }: WorkResource) =>
  [supervisor, department_head].map((one) => one?.work_resource_id);

/** Between two employment profiles nothing moves, since a step that is passed over never opens again. */
const ofEmployee = (employee: WorkResource, before: WorkResource): Condition | undefined =>
  currentProfile(employee) && !(currentProfile(before) && isSame(managersOf(employee), managersOf(before)))
    ? { path: 'work_resource.work_resource_id', is: employee._id }
    : undefined;

async function ofProjects(projects: readonly WorkProject[], { records }: Work): Promise<Condition> {
  const parts = await records.find(appraisalPart, {
    all: [
      { path: 'enterprise.enterprise_id', is: projects.map(enterpriseIdOf) },
      { path: 'work_project.project_id', is: projects.map(({ _id }) => _id) },
    ],
  });
  return { path: '_id', is: parts.flatMap((part) => (part.completed_date ? [] : part.work_appraisals_core_id)) };
}

/** Once somebody has left, the others who lead their projects are asked. */
async function ofLeader(leader: WorkResource, work: Work): Promise<Condition | undefined> {
  if (isEmployed(leader, dayIn(work.now, work.caller.utcOffset))) return undefined;
  return ofProjects(
    await work.records.find(workProject, { path: 'project_leaders.work_resource_id', is: leader._id }),
    work,
  );
}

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
    if (project.project_leaders.length && !isSameTeam) concerned = await ofProjects([project], work);
  }
  if (!concerned) return;
  for (const appraisal of await holdAppraisals(work, await work.records.find(workAppraisal, concerned)))
    if (appraisal.is_enabled && openStep(appraisal)) await moveOn(work, appraisal);
}
