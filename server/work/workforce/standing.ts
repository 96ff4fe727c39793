import type { PageKind } from '../../../domain/constants/pages.ts';
import type { RightsField } from '../../../domain/constants/rights.ts';
import { dayIn } from '../../../domain/dates/utc-offset.ts';
import { workProject } from '../../../domain/work/projects/work-project.ts';
import { isEmployed } from '../../../domain/work/workforce/employment-rules.ts';
import { approverKeyOf, matrixShows, type Standing } from '../../../domain/work/workforce/standing.ts';
import { dayOf } from '../../../domain/work/workforce/time-record.ts';
import { oncePerWork } from '../../engine/once-per-work.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Visible } from '../../engine/records/hooks.ts';
import { oversees } from '../../engine/records/where-caller.ts';
import { inCircle, isPlatform, mayActIn, membershipIn } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { approvalSettingsOf } from './approval-settings.ts';
import { ownWorkResource } from './work-resources.ts';

/** What is recorded about employees, by its row of the approval matrix, and the page below an employee that lists it. */
const BELOW_EMPLOYEES = {
  'W-Absence': 'WORK_RESOURCE_ABSENCES',
  'W-Effort Logs': 'WORK_RESOURCE_EFFORT_LOGS',
  'W-Appraisal': 'WORK_RESOURCE_APPRAISALS',
  // They go by the row of appraisals.
  'W-Skills': 'WORK_RESOURCE_SKILLS',
} satisfies Record<string, PageKind>;
export type MatrixPage = keyof typeof BELOW_EMPLOYEES;

/**
 * Whether an administrator sees everybody's. The records' own page doesn't decide it, since it is for what is one's own, too.
 * Whoever edits employees or projects could name themself anybody's supervisor or leader, and so needs no further page.
 */
async function seesAll(work: Work, enterpriseId: number, page: MatrixPage): Promise<boolean> {
  const may = (right: RightsField, on: PageKind) => oversees(work, enterpriseId, on, right);
  if (
    (await may('VIEW', 'WORK_RESOURCES')) &&
    ((await may('EDIT', 'WORK_RESOURCES')) || (await may('VIEW', BELOW_EMPLOYEES[page])))
  )
    return true;
  if (page !== 'W-Effort Logs') return false;
  return (
    (await may('EDIT', 'WORK_PROJECTS')) || ((await may('VIEW', 'CLIENT')) && may('VIEW', 'WORK_CLIENT_EFFORT_LOGS'))
  );
}

export const inEnterprise = (id: number): Condition => ({ path: 'enterprise.enterprise_id', is: id });

async function projectsLedBy(work: Work, enterpriseId: number, resourceId: number, today: string): Promise<number[]> {
  const projects = await work.records.find(workProject, {
    all: [inEnterprise(enterpriseId), { path: 'project_leaders.work_resource_id', is: resourceId }],
  });
  return projects
    .filter(({ project_leaders }) =>
      project_leaders.some(
        ({ work_resource_id, start_date, end_date }) =>
          work_resource_id === resourceId && dayOf(start_date) <= today && (!end_date || today <= dayOf(end_date)),
      ),
    )
    .map(({ _id }) => _id);
}

const standings = oncePerWork<Standing>();

export const standingOf = (work: Work, enterpriseId: number, page: MatrixPage): Promise<Standing> =>
  standings(work, `${page} ${enterpriseId}`, async () => {
    const { caller, now } = work;
    const today = dayIn(now, caller.utcOffset);
    const belongs = mayActIn(caller, enterpriseId) && inCircle(caller, 'members', enterpriseId);
    if (!belongs) return { role: '', isPlatform: false, isAdmin: false, today, ledProjects: [], approves: [] };
    const own = await ownWorkResource(work, enterpriseId);
    const resourceId = own?.is_enabled === false ? undefined : own?._id;
    const isGone = !!own && !isEmployed(own, today);
    const managerId = isGone ? undefined : resourceId;
    const { rows, approvers } = await approvalSettingsOf(work, enterpriseId);
    const named = approvers
      .filter((entry) => entry.is_enabled && caller.ownProfileIds.includes(Number(entry.user_profile_id)))
      .map((entry) => ({ entityId: entry.business_entity_name.lookup_id, role: entry.role.lookup_name }));
    const { role } = membershipIn(caller, enterpriseId);
    const isHighest = isPlatform(caller) || role === 'ENTERPRISE_ADMIN';
    const seesStaff = await seesAll(work, enterpriseId, page);
    return {
      role,
      isPlatform: isPlatform(caller),
      isAdmin: isHighest || (seesStaff && !named.length),
      today,
      resourceId,
      ownId: own?._id,
      managerId,
      ledProjects:
        managerId && page === 'W-Effort Logs' ? await projectsLedBy(work, enterpriseId, managerId, today) : [],
      approves: isGone && !seesStaff ? [] : named,
      matrix: rows.find(({ page_name }) => page_name === (page === 'W-Skills' ? 'W-Appraisal' : page)),
    };
  });

/** The records of the business entities in which the person is an approver whom the matrix lets see them. */
export const ofApprovedEntities = (standing: Standing, entityField = 'business_entity_name'): Condition[] =>
  standing.approves
    .filter(({ role }) => matrixShows(standing, approverKeyOf(role)))
    .map(({ entityId }) => ({ path: `${entityField}.lookup_id`, is: entityId }));

/** The time records on which the person holds a role that the matrix lets see them, and their own. */
function concerning(standing: Standing): Condition[] {
  const { resourceId, managerId, ledProjects } = standing;
  const asked: [shown: boolean, path: string, ids: readonly (number | undefined)[]][] = [
    [true, 'work_resource.work_resource_id', [resourceId]],
    [matrixShows(standing, 'supervisor'), 'supervisor.work_resource_id', [managerId]],
    [matrixShows(standing, 'buhead'), 'department_head.work_resource_id', [managerId]],
    [matrixShows(standing, 'pl'), 'work_project.work_project_id', ledProjects],
  ];
  const held = asked.flatMap(([shown, path, ids]) => (shown && ids[0] ? [{ path, is: ids as number[] }] : []));
  return [...held, ...ofApprovedEntities(standing)];
}

/** The `visible` of records about employees: administrators see all, everybody else what meets one of `concerns`. */
export const concernsCaller =
  (page: MatrixPage, concerns: (standing: Standing, work: Work) => Condition[] | Promise<Condition[]> = concerning) =>
  async ({ work, query }: Visible): Promise<Condition | undefined> => {
    const { caller } = work;
    if (isPlatform(caller)) return undefined;
    const listed = Number(query?.['enterprise.enterprise_id'] ?? caller.enterprise.enterprise_id);
    const any: Condition[] = [];
    for (const id of query ? [listed] : caller.enterprises) {
      const standing =
        membershipIn(caller, id).role === 'ENTERPRISE_ADMIN' ? undefined : await standingOf(work, id, page);
      const within = !standing || standing.isAdmin ? [] : [{ any: await concerns(standing, work) }];
      any.push({ all: [inEnterprise(id), ...within] });
    }
    return { any };
  };
