import { grants } from '../../domain/admin/users/page-rights.ts';
import { roleRightsByPage } from '../../domain/admin/users/role-rights.ts';
import { userProfile, type UserProfile } from '../../domain/admin/users/user-profile.ts';
import { pageSettingFieldsEnum, type RightsField } from '../../domain/constants/rights.ts';
import type { AnyCore } from '../../domain/records/record-core.ts';
import { mayTake } from '../../domain/records/workflow.ts';
import { forRules } from '../engine/records/action-rules.ts';
import type { Condition } from '../engine/records/conditions.ts';
import { enterpriseIdOf } from '../engine/records/records.ts';
import { isActive } from '../engine/session/sessions.ts';
import type { Work } from '../engine/work.ts';

const isIn = (...is: number[]): Condition => ({ path: 'enterprise.enterprise_id', is });

type Standing = Pick<UserProfile, 'user_role' | 'user_types' | 'status' | 'is_enabled' | 'expiry_date'> & {
  _id: number;
};

/** Tells of people whether they can open the record and take it on from its present state, by their role and user types. */
export async function decisionOn(work: Work, core: AnyCore, record: object) {
  const enterpriseId = enterpriseIdOf(record);
  const seen = await forRules(core, record, work);
  const mayDecide = async (role: string, types: readonly number[], me = 0) => {
    const rights = await work.server.rights.ofRole(enterpriseId, role, types);
    const can = (right: RightsField) =>
      !!rights[core.page!]?.enabled && grants(rights, core.page!, pageSettingFieldsEnum[right]);
    const actor = { me, role, enterpriseId, now: work.now, can };
    return can('VIEW') && [...core.workflow!.transitions.keys()].some((name) => mayTake(core, name, seen, actor));
  };
  const isUpTo = async (person: Standing) => {
    const types = (person.user_types ?? []).map((type) => Number(type.user_type_id));
    return isActive(person as UserProfile) && mayDecide(person.user_role.lookup_name, types, person._id);
  };
  return { mayDecide, isUpTo };
}

/** The people of the record's enterprise who may decide about it. */
export async function decidersOn(work: Work, core: AnyCore, record: object): Promise<number[]> {
  const enterpriseId = enterpriseIdOf(record);
  const { mayDecide, isUpTo } = await decisionOn(work, core, record);
  // Rights are stored for roles and for user types of a role, so an enterprise's many members needn't all be read.
  const stored = await work.records.settled.findValues<[role: string, type: number | null]>(
    roleRightsByPage,
    isIn(0, enterpriseId),
    ['user_role.lookup_name', 'user_type_id'],
  );
  const holders: Condition[] = [];
  for (const [role, type] of stored)
    if (await mayDecide(role, type ? [Number(type)] : []))
      holders.push({
        all: [
          { path: 'user_role.lookup_name', is: role },
          ...(type ? [{ path: 'user_types.user_type_id', is: type }] : []),
        ],
      });
  const deciders: number[] = [];
  for (const person of await work.records.find(userProfile, { all: [isIn(enterpriseId), { any: holders }] }))
    if (await isUpTo(person)) deciders.push(person._id);
  return deciders;
}
