import type { LookupRef } from '../../records/references.ts';
import type { SquadMember } from '../teams/squad-member.ts';

/** What has been chosen so far for a line of a squad. */
interface Choice {
  readonly user_role?: LookupRef | null;
  readonly user_type_id?: number | null;
}

const inRole = (members: readonly SquadMember[], { user_role }: Choice) =>
  members.filter((member) => member.is_active && member.user_role.lookup_id === user_role?.lookup_id);

/** The active members of that role and user type; while no type is chosen, those who have none. */
export const starsOffered = (members: readonly SquadMember[], choice: Choice): SquadMember[] =>
  inRole(members, choice).filter(({ user_type_id }) => (user_type_id ?? null) === (choice.user_type_id ?? null));

/** The user types that lead to somebody. */
export function userTypesOffered(members: readonly SquadMember[], choice: Choice) {
  const types = inRole(members, choice).flatMap(({ user_type_id: ID, user_type_name, user_type_display_name }) =>
    ID ? [{ ID, NAME: user_type_display_name ?? '', user_type_name, user_type_display_name }] : [],
  );
  return [...new Map(types.map((type) => [type.ID, type])).values()].sort((a, b) => a.NAME.localeCompare(b.NAME));
}

/** What a new line starts with: a user type, unless there are people without one. */
export function userTypeProposed(members: readonly SquadMember[], { user_role }: Choice) {
  const [first] = starsOffered(members, { user_role }).length ? [] : userTypesOffered(members, { user_role });
  if (!first) return undefined;
  const { ID: user_type_id, user_type_name, user_type_display_name } = first;
  return { user_type_id, user_type_name, user_type_display_name };
}
