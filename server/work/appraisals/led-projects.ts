import { referenceTo } from '../../../domain/records/reference-values.ts';
import type { LedProject } from '../../../domain/work/appraisals/appraisal-sheets.ts';
import type { Template } from '../../../domain/work/appraisals/template.ts';
import { workTask, workTicket } from '../../../domain/work/projects/work-item.ts';
import { type ProjectLeader, projectRef, workProject } from '../../../domain/work/projects/work-project.ts';
import { isEmployed } from '../../../domain/work/workforce/employment-rules.ts';
import { dayOf } from '../../../domain/work/workforce/time-record.ts';
import { refOf, type WorkResource, workResource } from '../../../domain/work/workforce/work-resource.ts';
import type { Work } from '../../engine/work.ts';
import { inEnterprise } from '../workforce/standing.ts';

const NO_END = '9999';

/**
 * By employee: the projects in which they had a task or a ticket during the template's period, each with those who led
 * it last or, once these have left, who leads it now. Nobody is their own project leader, so there may be nobody to ask.
 */
export async function ledProjectsOf(
  { records, now }: Work,
  { enterprise, effective_start_date, effective_end_date }: Template,
  resourceIds: readonly number[],
): Promise<(resourceId: number) => LedProject[]> {
  const [first, last] = [dayOf(effective_start_date), dayOf(effective_end_date)];
  const isWithin = (start: string, end?: string | null) => dayOf(start) <= last && dayOf(end || NO_END) >= first;
  const assigned = {
    all: [inEnterprise(enterprise.enterprise_id), { path: 'resource_assignments.work_resource_id', is: resourceIds }],
  };
  const items = [...(await records.find(workTask, assigned)), ...(await records.find(workTicket, assigned))];
  const projectIds = items.flatMap(({ project }) => project?.project_id ?? []);
  const projects = await records.find(workProject, { path: '_id', is: [...new Set(projectIds)] });
  const leaderIds = projects.flatMap((one) => one.project_leaders.map((leader) => leader.work_resource_id));
  const staff = (await records.find(workResource, { path: '_id', is: leaderIds })).filter((one) => one.is_enabled);

  const asOf = [dayOf(now.toISOString()), first].toSorted().at(-1)!;
  const until = ({ end_date }: ProjectLeader) => [dayOf(end_date || NO_END), asOf, last].toSorted()[0]!;
  const isThere = (one: WorkResource) => isEmployed(one, now);
  const holding = (lines: readonly ProjectLeader[]) =>
    staff.filter(({ _id }) => lines.some(({ work_resource_id }) => work_resource_id === _id));
  function lastLeaders(leaders: readonly ProjectLeader[]) {
    const lines = leaders.filter(
      (line) =>
        dayOf(line.start_date) <= asOf && isWithin(line.start_date, line.end_date) && holding([line]).length > 0,
    );
    const latest = lines.map(until).toSorted().at(-1);
    const asked = holding(lines.filter((line) => until(line) === latest));
    if (asked.some(isThere)) return asked;
    // Whoever follows them may begin after the period.
    const next = holding(leaders.filter(({ end_date }) => dayOf(end_date || NO_END) >= asOf)).filter(isThere);
    return next.length ? next : asked;
  }

  return (resourceId) => {
    const own = items.filter(({ resource_assignments }) =>
      resource_assignments.some(
        (line) => line.work_resource_id === resourceId && isWithin(line.effective_start_date, line.effective_end_date),
      ),
    );
    return projects
      .filter(({ _id }) => own.some(({ project }) => project?.project_id === _id))
      .map((project) => ({
        work_project: referenceTo(projectRef(), project),
        project_leaders: lastLeaders(project.project_leaders)
          .filter(({ _id }) => _id !== resourceId)
          .map(refOf),
      }));
  };
}
