import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { group } from '../../../domain/social/groups/group.ts';
import { readable } from '../../engine/records/access.ts';
import { supplement } from '../../engine/records/supplement.ts';
import { oversees } from '../../engine/records/where-caller.ts';
import { mayActIn } from '../../engine/session/caller.ts';
import { accountIdOf } from '../../engine/session/sessions.ts';
import { participantGroupsOf } from '../groups/memberships.ts';

/** Other people learn only of active memberships, and only in groups that they can see. */
export default supplement(userProfile, async (profile, work) => {
  const all = await participantGroupsOf(work, profile._id);
  const { enterprise_id } = profile.enterprise;
  if (accountIdOf(profile) === work.caller.userId || (await oversees(work, enterprise_id, 'GROUP', 'EDIT')))
    return { participant_groups: all };
  // A parent's people read its children's athletes, but not their groups.
  if (!mayActIn(work.caller, enterprise_id)) return {};
  if (!(await work.server.rights.can(work.caller, 'GROUP', 'VIEW', enterprise_id))) return {};
  const seen = await readable(work.server.collection(group.path)!, work, String(enterprise_id), false, {});
  const groups = await work.records.find(group, { all: [{ path: '_id', is: all.active }, seen] });
  return { participant_groups: { active: groups.map(({ _id }) => _id) } };
});
