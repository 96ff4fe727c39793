import type { PageKind } from '../../../domain/constants/pages.ts';
import type { RightsField } from '../../../domain/constants/rights.ts';
import { isKeeper } from '../../../domain/admin/users/rights-keepers.ts';
import { inCircle, isPlatform, membershipIn, type Circle } from '../session/caller.ts';
import type { Work } from '../work.ts';
import { nothing, type Condition } from './conditions.ts';

const ownedBy = (is: readonly number[]): Condition => ({ path: 'enterprise.enterprise_id', is });

/** The records of the enterprises in which the caller is within the circle. */
export const whereCallerIs = ({ caller }: Pick<Work, 'caller'>, circle: Circle): Condition =>
  isPlatform(caller) ? { all: [] } : ownedBy([...caller.enterprises].filter((id) => inCircle(caller, circle, id)));

/** The records of the enterprises in which the caller has one of the rights on a page. */
export async function whereCallerCan(
  { caller, server }: Work,
  page: PageKind,
  ...rights: readonly RightsField[]
): Promise<Condition> {
  const hasOne = async (id: number) => {
    for (const right of rights) if (await server.rights.can(caller, page, right, id)) return true;
    return false;
  };
  // The platform's people have the same rights everywhere.
  if (isPlatform(caller)) return (await hasOne(0)) ? { all: [] } : nothing;
  const ids: number[] = [];
  for (const id of caller.enterprises) if (await hasOne(id)) ids.push(id);
  return ownedBy(ids);
}

/**
 * Whether the caller administers the enterprise and has one of the rights there, which a user type may have taken away.
 * The highest role can give itself any right, so it needs none.
 */
export async function oversees(
  { caller, server }: Work,
  enterpriseId: number,
  page: PageKind,
  ...rights: readonly RightsField[]
): Promise<boolean> {
  if (!inCircle(caller, 'admins', enterpriseId)) return false;
  if (isPlatform(caller) || isKeeper(membershipIn(caller, enterpriseId).role)) return true;
  for (const right of rights) if (await server.rights.can(caller, page, right, enterpriseId)) return true;
  return false;
}

/** The records of the enterprises that the caller oversees by one of the rights. */
export async function whereCallerOversees(
  work: Work,
  page: PageKind,
  ...rights: readonly RightsField[]
): Promise<Condition> {
  if (isPlatform(work.caller)) return { all: [] };
  const ids: number[] = [];
  for (const id of work.caller.enterprises) if (await oversees(work, id, page, ...rights)) ids.push(id);
  return ownedBy(ids);
}
