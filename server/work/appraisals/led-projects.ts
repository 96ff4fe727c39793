import { dayIn } from '../../../domain/dates/utc-offset.ts';
import { referenceTo } from '../../../domain/records/reference-values.ts';
import { hasAnswers, type LedProject } from '../../../domain/work/appraisals/appraisal-sheets.ts';
import type { WorkAppraisalPL } from '../../../domain/work/appraisals/appraisal.ts';
import type { Template } from '../../../domain/work/appraisals/template.ts';
import { workTask, workTicket } from '../../../domain/work/projects/work-item.ts';
import { type ProjectLeader, projectRef, workProject } from '../../../domain/work/projects/work-project.ts';
import { isEmployed } from '../../../domain/work/workforce/employment-rules.ts';
import { dayOf } from '../../../domain/work/workforce/time-record.ts';
import { refOf, workResource } from '../../../domain/work/workforce/work-resource.ts';
import type { Work } from '../../engine/work.ts';
import { inEnterprise } from '../workforce/standing.ts';

const NO_END = '9999';

export type LedProjects = (resourceId: number, parts?: readonly WorkAppraisalPL[]) => LedProject[];

/**
 * By employee: the projects in which they had a task or a ticket during the template's period, or in which a leader has
 * begun to rate them, each with those who led it last and those who lead it next. Nobody is their own project leader.
 */
export async function ledProjectsOf(
  { records, now, caller }: Work,
  { enterprise, effective_start_date, effective_end_date }: Template,
  resourceIds: readonly number[],
  stored: readonly WorkAppraisalPL[] = [],
): Promise<LedProjects> {
  const [first, last] = [dayOf(effective_start_date), dayOf(effective_end_date)];
  const isWithin = (start: string, end?: string | null) => dayOf(start) <= last && dayOf(end || NO_END) >= first;
  const assigned = {
    all: [inEnterprise(enterprise.enterprise_id), { path: 'resource_assignments.work_resource_id', is: resourceIds }],
  };
  const items = [...(await records.find(workTask, assigned)), ...(await records.find(workTicket, assigned))];
  const projectIds = [
    ...items.flatMap(({ project }) => project?.project_id ?? []),
    ...stored.map(({ work_project }) => work_project.project_id),
  ];
  const projects = await records.find(workProject, { path: '_id', is: [...new Set(projectIds)] });
  const leaderIds = projects.flatMap((one) => one.project_leaders.map((leader) => leader.work_resource_id));
  const employed = (await records.find(workResource, { path: '_id', is: leaderIds })).filter((one) =>
    isEmployed(one, dayIn(now, caller.utcOffset)),
  );

  const asOf = [dayOf(now.toISOString()), first].toSorted().at(-1)!;
  const until = ({ end_date }: ProjectLeader) => [dayOf(end_date || NO_END), asOf, last].toSorted()[0]!;
  function lastLeaders(leaders: readonly ProjectLeader[]) {
    const lines = leaders.filter(
      ({ start_date, end_date, work_resource_id }) =>
        dayOf(start_date) <= asOf &&
        isWithin(start_date, end_date) &&
        employed.some(({ _id }) => _id === work_resource_id),
    );
    const latest = lines.map(until).toSorted().at(-1);
    return lines.filter((line) => until(line) === latest);
  }

  return (resourceId, parts = []) => {
    const begun = parts
      .filter((part) => hasAnswers(part.appraisal_elements))
      .map((part) => part.work_project.project_id);
    const own = items.filter(({ resource_assignments }) =>
      resource_assignments.some(
        (line) => line.work_resource_id === resourceId && isWithin(line.effective_start_date, line.effective_end_date),
      ),
    );
    const others = (lines: readonly ProjectLeader[]) =>
      employed
        .filter(({ _id }) => _id !== resourceId && lines.some((line) => line.work_resource_id === _id))
        .map(refOf);
    return projects
      .filter(({ _id }) => begun.includes(_id) || own.some(({ project }) => project?.project_id === _id))
      .map((project): LedProject => ({
        work_project: referenceTo(projectRef(), project),
        project_leaders: others(lastLeaders(project.project_leaders)),
        next_leaders: others(project.project_leaders.filter(({ end_date }) => dayOf(end_date || NO_END) >= asOf)),
      }));
  };
}
