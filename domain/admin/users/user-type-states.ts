import type { LoginUser } from './login.ts';

/** How a list says where a person stands with a user type. */
export interface StateWords {
  readonly displayKey: string;
  readonly class?: string;
}
export interface UserTypeState extends StateWords {
  readonly is_active: boolean;
  /** It is held already. */
  readonly disableUserType: boolean;
}

export interface UserTypeStates {
  readonly byType: Readonly<Record<string, UserTypeState>>;
  readonly activeUserTypeIds: readonly number[];
  readonly inProgressUserTypeIds: readonly number[];
}

/** The end user types that a person holds or has asked for. */
export function userTypeStates(
  user: Partial<Pick<LoginUser, 'userRoleAndTypeHistoryTypeIds' | 'userRoleAndTypeHistoryObj'>>,
  words: { readonly granted: StateWords; readonly pending: StateWords },
): UserTypeStates {
  const history = user.userRoleAndTypeHistoryObj?.['ENTERPRISE_END_USER'] ?? {};
  const known = (user.userRoleAndTypeHistoryTypeIds ?? []).flatMap((id) =>
    history[id] ? [{ id, is_active: history[id].is_active }] : [],
  );
  const state = ({ is_active }: { is_active: boolean }): UserTypeState => ({
    is_active,
    disableUserType: is_active,
    ...(is_active ? words.granted : words.pending),
  });
  return {
    byType: Object.fromEntries(known.map((type) => [type.id, state(type)])),
    activeUserTypeIds: known.filter((type) => type.is_active).map((type) => type.id),
    inProgressUserTypeIds: known.filter((type) => !type.is_active).map((type) => type.id),
  };
}

/** Nobody asks for a type that is held, or for a second one while the first is undecided. */
export const mayAskFor = (typeId: number, states: UserTypeStates | undefined): boolean =>
  states !== undefined && !states.inProgressUserTypeIds.length && !states.byType[typeId]?.disableUserType;
