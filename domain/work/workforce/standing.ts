import type { ApprovalRoleKey as RoleKey, ApprovalSettingsRow } from './approval-settings.ts';
import type { EmploymentSnapshot } from './time-record.ts';

/** Who somebody is in an enterprise, as far as other people's time records go. */
export interface Standing {
  /** Of the login. */
  readonly role: string;
  readonly isPlatform: boolean;
  /** Sees all records. A lesser administrator who is a named approver goes by the matrix instead. */
  readonly isAdmin: boolean;
  readonly today: string;
  /** The person's own work resource, while it is enabled. */
  readonly resourceId?: number;
  /** The same whether or not it is: what is somebody's own stays theirs. */
  readonly ownId?: number;
  /** The same while they work here: whoever has left has no say about others. */
  readonly managerId?: number;
  readonly ledProjects: readonly number[];
  /** The person's enabled entries among the enterprise's approvers. */
  readonly approves: readonly { readonly entityId: number; readonly role: string }[];
  /** The page's row of the approval matrix. */
  readonly matrix?: ApprovalSettingsRow;
}

export type Concerned = EmploymentSnapshot & { work_project?: { work_project_id: number } };

const APPROVER_KEYS: Readonly<Record<string, RoleKey>> = {
  HR_EXECUTIVE: 'hrexecutive',
  HR_MANAGER: 'hrmanager',
  HR_ADMIN: 'hradmin',
  ENTERPRISE_ADMIN: 'entarpriseadmin',
  'Finance Executive': 'financeexecutive',
  'Finance Manager': 'financemanager',
  'Finance Admin': 'financeadmin',
  'Enterprise Admin': 'entarpriseadmin',
};

export const approverKeyOf = (role: string): RoleKey | undefined => APPROVER_KEYS[role];

export const isOwn = ({ ownId }: Pick<Standing, 'ownId'>, record: Concerned): boolean =>
  record.work_resource.work_resource_id === ownId;

/** The approver roles that the person holds in the record's business entity. */
export const approverRolesOn = ({ approves }: Standing, record: Concerned): string[] =>
  approves.filter(({ entityId }) => entityId === record.business_entity_name?.lookup_id).map(({ role }) => role);

/** The columns of the approval matrix that stand for the person on this record. */
export function rolesOn(standing: Standing, record: Concerned): RoleKey[] {
  const { resourceId, managerId, ledProjects, role } = standing;
  const manages = (named: Concerned['supervisor']) => !!named && named.work_resource_id === managerId;
  const held: (RoleKey | false | undefined)[] = [
    record.work_resource.work_resource_id === resourceId && 'self',
    manages(record.supervisor) && 'supervisor',
    manages(record.department_head) && 'buhead',
    !!record.work_project && ledProjects.includes(record.work_project.work_project_id) && 'pl',
    role === 'ENTERPRISE_ADMIN' && 'entarpriseadmin',
    ...approverRolesOn(standing, record).map(approverKeyOf),
  ];
  return held.filter((key) => !!key);
}

/** Anyone who may approve may also see. */
export const matrixShows = ({ matrix }: Standing, key: RoleKey | undefined): boolean =>
  !!key && !!(matrix?.[key]?.view || matrix?.[key]?.create_edit_approve);

/**
 * Whether the person is one of the record's approvers. Nobody approves their own record unless the matrix says so,
 * except the enterprise's administrator, above whom there is nobody. `alsoRole` approves whatever the matrix says.
 */
export function isApprover(standing: Standing, record: Concerned, alsoRole?: string): boolean {
  if (standing.isPlatform) return true;
  const own = isOwn(standing, record);
  const keys = rolesOn(standing, record).filter((key) => !own || key === 'self' || key === 'entarpriseadmin');
  return (
    keys.some((key) => standing.matrix?.[key]?.create_edit_approve) ||
    (!own && approverRolesOn(standing, record).includes(alsoRole ?? ''))
  );
}
