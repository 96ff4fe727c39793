import { laidOver } from '../../../domain/admin/users/rights-matrix.ts';
import type { RoleRights } from '../../../domain/admin/users/role-rights.ts';
import type { Visitor } from './visitor.ts';

const PATH = 'rolerightsbypage';

/**
 * Gives a role of the administrator's enterprise rights, or takes them: `{ EVENTS: false, 'GROUP/actions/edit': true }`. The
 * function that it gives puts back what was.
 */
export async function setRights(admin: Visitor, role: string, flags: Readonly<Record<string, boolean>>) {
  const { rows } = await admin.list<RoleRights>(`${PATH}?type=list&limit=100`);
  const { _id } = rows.find(({ user_role, user_type_id }) => user_role.lookup_name === role && !user_type_id)!;
  const { role_rights } = await admin.get<RoleRights>(`${PATH}/${_id}`);
  await admin.put(`${PATH}/${_id}`, { role_rights: laidOver(role_rights, new Map(Object.entries(flags))) });
  return () => admin.put(`${PATH}/${_id}`, { role_rights });
}
