import { pageSettingFieldsEnum, type RightsField } from '../../../domain/constants/rights.ts';
import type { Actor } from '../../../domain/records/actor.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { mayActIn, membershipIn } from '../session/caller.ts';
import type { Work } from '../work.ts';
import { enterpriseIdOf } from './records.ts';

/** The caller as shared rules see them: with the role and the rights that they have in the record's enterprise. */
export async function actorOf(
  { caller, now, server }: Work,
  { page }: AnyCore,
  record: object,
  owner = enterpriseIdOf(record),
): Promise<Actor> {
  const rights = new Set<RightsField>();
  if (page && mayActIn(caller, owner))
    for (const right of Object.keys(pageSettingFieldsEnum) as RightsField[])
      if (await server.rights.can(caller, page, right, owner)) rights.add(right);
  return {
    me: caller.profileId,
    ownProfileIds: caller.ownProfileIds,
    role: membershipIn(caller, owner).role,
    enterpriseId: caller.enterprise.enterprise_id,
    now,
    utcOffset: caller.utcOffset,
    can: (right) => rights.has(right),
  };
}
