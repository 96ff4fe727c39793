import type { RoleRights } from './role-rights.ts';

type Covered = Pick<RoleRights, 'user_role' | 'user_type_id'>;

export const recordsOfRole = <T extends Covered>(records: readonly T[], role: string | undefined): T[] =>
  records.filter(({ user_role }) => user_role.lookup_name === role);

/** The user types of a role that have no record of their own yet. */
export const uncoveredTypes = <Type extends { ID: number }>(ofRole: readonly Covered[], types: readonly Type[] = []) =>
  types.filter(({ ID }) => !ofRole.some(({ user_type_id }) => user_type_id === ID));

/** A role's first record covers it as a whole; each further one covers one of its user types. */
export const takesRecord = (ofRole: readonly Covered[], types?: readonly { ID: number }[]): boolean =>
  !ofRole.length || uncoveredTypes(ofRole, types).length > 0;
