import type { WorkResourceRef } from '../workforce/work-resource.ts';
import { type Level, LEVELS } from './appraisal-template.ts';
import type { AppraisalElementRating, WorkAppraisal, WorkAppraisalPL } from './appraisal.ts';

/** Each step's completion date, and the status that the appraisal has afterwards. */
export const STEPS = {
  SELF: { date: 'appraisal_self_completed_date', done: 'SELF_DONE' },
  PROJECT_LEADER: { date: 'appraisal_pl_completed_date', done: 'PL_DONE' },
  SUPERVISOR: { date: 'appraisal_supervisor_completed_date', done: 'SUPERVISOR_DONE' },
  BU_HEAD: { date: 'appraisal_bu_head_completed_date', done: 'DEPARTMENT_HEAD_DONE' },
  APPRAISAL_COMMITTEE: { date: 'appraisal_committee_completed_date', done: 'AC_DONE' },
} as const;

export type Progress = Pick<WorkAppraisal, (typeof STEPS)[Level]['date']>;
export type Roles = Pick<WorkAppraisal, 'work_resource' | 'supervisor' | 'department_head' | 'apparaisal_committee'>;
type Rated = Roles & Progress & { is_enabled?: boolean };

/** The first step without a date; nothing once the appraisal is complete. */
export const openStep = (progress: Progress): Level | undefined => LEVELS.find((level) => !progress[STEPS[level].date]);

export function statusOf(progress: Progress): string {
  const last = LEVELS.findLast((level) => progress[STEPS[level].date]);
  return last ? STEPS[last].done : 'ASSIGNED';
}

/** Project leaders stand in their parts instead. After the first step nobody rates themself, whatever else they are. */
export function ratersAt({ work_resource: employee, ...roles }: Roles, level: Level): WorkResourceRef[] {
  if (level === 'SELF') return [employee];
  const raters = {
    PROJECT_LEADER: [],
    SUPERVISOR: [roles.supervisor],
    BU_HEAD: [roles.department_head],
    APPRAISAL_COMMITTEE: roles.apparaisal_committee,
  }[level];
  return raters.filter(
    (one) => one !== undefined && one.work_resource_id !== employee.work_resource_id,
  ) as WorkResourceRef[];
}

export const isAmong = (people: readonly WorkResourceRef[], resourceId: number | undefined): boolean =>
  people.some(({ work_resource_id }) => work_resource_id === resourceId);

/**
 * Raters see up to the block of their highest role, the employee and project leaders the first two. Whoever oversees
 * appraisals sees all, also of those who work in a project that they lead.
 */
export function shownLevels(roles: Roles, resourceId: number | undefined, oversees: boolean): readonly Level[] {
  const highest = LEVELS.findLastIndex((level) => isAmong(ratersAt(roles, level), resourceId));
  return highest < 0 && oversees ? LEVELS : LEVELS.slice(0, Math.max(highest, 1) + 1);
}

/** The block that this person may fill in and confirm now. */
export function ownStep(appraisal: Rated, resourceId: number | undefined): Level | undefined {
  const level = openStep(appraisal);
  return appraisal.is_enabled && level && isAmong(ratersAt(appraisal, level), resourceId) ? level : undefined;
}

export const mayRatePart = (
  appraisal: Rated,
  part: Pick<WorkAppraisalPL, 'project_leaders' | 'completed_date'>,
  resourceId: number | undefined,
): boolean =>
  !!appraisal.is_enabled &&
  openStep(appraisal) === 'PROJECT_LEADER' &&
  !part.completed_date &&
  isAmong(part.project_leaders, resourceId);

/**
 * The dates after closing the steps that wait for nobody: the project leaders' when no part is left to confirm, and
 * that of a line manager whom the employee doesn't have. The committee's step waits until the template names one.
 */
export function advanced<T extends Rated>(appraisal: T, hasOpenParts: boolean, now: string): T {
  const level = openStep(appraisal);
  const isIdle =
    level === 'PROJECT_LEADER'
      ? !hasOpenParts
      : (level === 'SUPERVISOR' || level === 'BU_HEAD') && !ratersAt(appraisal, level).length;
  return level && isIdle ? advanced({ ...appraisal, [STEPS[level].date]: now }, hasOpenParts, now) : appraisal;
}

/** A rating at either end of its scale must be explained. Blanks count as a response. */
export const lacksResponse = ({
  rating_value,
  rating_options = [],
  element_value,
}: Pick<AppraisalElementRating, 'rating_value' | 'rating_options' | 'element_value'>): boolean =>
  !!rating_value &&
  !element_value &&
  [rating_options[0], rating_options.at(-1)].some((end) => end?.lookup_id === rating_value.lookup_id);
