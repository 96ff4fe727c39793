import { dayOf, daysBetween } from '../workforce/time-record.ts';
import { refOf, type WorkResource, type WorkResourceRef } from '../workforce/work-resource.ts';
import { advanced, openStep, ratersAt, STEPS } from './appraisal-steps.ts';
import { isAt, type Level, LEVELS, type WorkAppraisalTemplate } from './appraisal-template.ts';
import type { AppraisalElementRating, WorkAppraisal, WorkAppraisalPL } from './appraisal.ts';

type Unstamped<T> = Omit<T, '_id' | 'createdAt' | 'updatedAt'> & { _id?: number };

/** An appraisal with its parts, as it is stored or is about to be. */
export interface Sheets {
  appraisal: Omit<Unstamped<WorkAppraisal>, 'status'>;
  parts: Omit<Unstamped<WorkAppraisalPL>, 'work_appraisals_core_id'>[];
}
export interface LedProject extends Pick<WorkAppraisalPL, 'work_project' | 'project_leaders'> {
  /** They may have begun after the period. */
  next_leaders: WorkResourceRef[];
}

export const hasAnswers = (rows: readonly AppraisalElementRating[]): boolean =>
  rows.some((row) => row.element_value || row.rating_value);

/** The template's rows of a level, with the answers given so far. A rating on another scale doesn't carry over. */
const rowsAt = (
  { appraisal_elements }: WorkAppraisalTemplate,
  level: Level,
  answered: readonly AppraisalElementRating[] = [],
): AppraisalElementRating[] =>
  appraisal_elements
    .filter(isAt(level))
    .toSorted((a, b) => a.sequence - b.sequence)
    .map((row) => {
      const { element_id } = row.appraisal_element;
      const old = answered.filter(isAt(level)).find((one) => one.appraisal_element.element_id === element_id);
      const isSameScale = old?.rating_type.lookup_id === row.rating_type.lookup_id;
      return { ...row, element_value: old?.element_value, rating_value: isSameScale ? old.rating_value : undefined };
    });

function partsFor(
  template: WorkAppraisalTemplate,
  projects: readonly LedProject[],
  stored: Sheets['parts'],
  opensNow: boolean,
) {
  const { enterprise, business_entity_name } = template;
  const asked = template.appraisal_elements.some(isAt('PROJECT_LEADER')) ? projects : [];
  const open = asked.flatMap(({ work_project, project_leaders, next_leaders }) => {
    const old = stored.find((part) => part.work_project.project_id === work_project.project_id);
    if (old?.completed_date) return [];
    const appraisal_elements = rowsAt(template, 'PROJECT_LEADER', old?.appraisal_elements);
    // A part passes to the next leaders, and waits for them. It is passed over if there is nobody when its step opens.
    const taking = old ? [next_leaders, opensNow ? [] : old.project_leaders] : [];
    const raters = [project_leaders, ...taking].find((people) => people.length);
    if (!raters) return [];
    const part = { enterprise, business_entity_name, is_enabled: true, ...old };
    return [{ ...part, work_project, project_leaders: raters, appraisal_elements }];
  });
  return [...stored.filter((part) => part.completed_date), ...open];
}

/** An employee's sheets as the template, the employment and the projects now call for. Confirmed steps stay as they are. */
export function sheetsFor(
  template: WorkAppraisalTemplate,
  employee: WorkResource,
  projects: readonly LedProject[],
  now: string,
  stored?: Sheets & { appraisal: Pick<WorkAppraisal, 'status'> },
): Sheets {
  const before = stored?.appraisal;
  if (before && !openStep(before)) return { ...stored, appraisal: { ...before, is_enabled: true } };
  const isDone = (level: Level) => !!before?.[STEPS[level].date];
  const { _id, template_name, applicable_year, effective_start_date: start, effective_end_date: end } = template;
  const opensNow = isDone('SELF') && stored?.appraisal.status.lookup_name === 'ASSIGNED';
  const parts = isDone('PROJECT_LEADER') ? stored!.parts : partsFor(template, projects, stored?.parts ?? [], opensNow);
  const roles = {
    work_resource: refOf(employee),
    supervisor: (isDone('SUPERVISOR') ? before! : employee.employment_profiles).supervisor,
    department_head: (isDone('BU_HEAD') ? before! : employee.employment_profiles).department_head,
    apparaisal_committee: template.apparaisal_committee,
  };
  const raters = [...LEVELS.flatMap((level) => ratersAt(roles, level)), ...parts.flatMap((one) => one.project_leaders)];
  const appraisal = {
    ...before,
    ...roles,
    enterprise: template.enterprise,
    business_entity_name: template.business_entity_name,
    raters: [...new Set(raters.map((one) => one.work_resource_id))].map((work_resource_id) => ({ work_resource_id })),
    appraisal_template_name: { template_id: _id, template_name, applicable_year },
    coverage_start_date: start,
    coverage_end_date: end,
    coverage_days: daysBetween(dayOf(start), dayOf(end)) + 1,
    assigned_date: template.assigned_resources.find((line) => line.work_resource_id === employee._id)?.assigned_date,
    appraisal_elements: LEVELS.filter((level) => level !== 'PROJECT_LEADER').flatMap((level) =>
      isDone(level)
        ? before!.appraisal_elements.filter(isAt(level))
        : rowsAt(template, level, before?.appraisal_elements),
    ),
    is_enabled: true,
  };
  const hasOpenParts = parts.some((part) => !('completed_date' in part && part.completed_date));
  return { appraisal: advanced(appraisal, hasOpenParts, now), parts };
}
