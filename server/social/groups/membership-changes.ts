import { flag, list, number, text, type FieldSpecs, type ValuesOf } from '../../../domain/records/fields.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import type { NamedPerson } from '../../../domain/records/references.ts';
import { groupMember } from '../../../domain/social/groups/group-member.ts';
import { coordinates, group, type Group } from '../../../domain/social/groups/group.ts';
import { actionsLeadingTo, MEMBERSHIP_REFUSED } from '../../../domain/social/groups/membership-transitions.ts';
import { attempt } from '../../engine/attempt.ts';
import { badRequest, given, notAllowed, Refusal, ruleBroken } from '../../engine/http/refusal.ts';
import { checkRules } from '../../engine/records/action-rules.ts';
import { action, type Action } from '../../engine/records/collection.ts';
import { takeTransition } from '../../engine/records/transitions.ts';
import type { Work } from '../../engine/work.ts';
import { limitsOf, membershipOf, named } from './enrolment.ts';
import { followManagers } from './membership-notices.ts';
import { ofGroup, ofPerson } from './memberships.ts';
import { mayBeInvited } from './person-rows.ts';

const MOST_INVITED = 200;
const CHANGED = 'GROUPS.MEMBERSHIP_CHANGED';

export const tooManyCoordinators = (most: number) => ruleBroken(2029, 'The most coordinators of a group:', most);

/** The caller when nobody is named. */
const PERSON = { 'user_profile.user_profile_id': number() };
const personIdIn = ({ user_profile }: ValuesOf<typeof PERSON>, { caller }: Work) =>
  user_profile?.user_profile_id ?? caller.profileId;

/** Somebody who has a membership of the group, or can be given one. */
async function personFor(of: Group, id: number, work: Work): Promise<NamedPerson> {
  const known = await work.records.first(groupMember, { all: [ofGroup(of._id), ofPerson(id)] });
  if (known) return known.user_profile;
  const there = { path: 'enterprise.enterprise_id', is: of.enterprise.enterprise_id };
  const profile = await work.records.first(userProfile, { all: [{ path: '_id', is: id }, there, mayBeInvited] });
  if (!profile) throw notAllowed('Not a member of the enterprise', 'REFUSALS.NOT_IN_ENTERPRISE');
  return named(profile);
}

async function take(names: readonly string[], of: Group, personId: number, work: Work): Promise<object> {
  const { _id } = await membershipOf(work, of, await personFor(of, personId, work));
  return takeTransition(work.server.collection(groupMember.path)!, _id, names, {}, work);
}

/** The app expects a refused change as a successful reply with the refusal's code. Nothing of it is stored. */
const refusing = <Sent extends FieldSpecs>(
  takes: Sent,
  change: (of: Group, values: ValuesOf<Sent>, work: Work) => Promise<object>,
): Action<Group> =>
  action({
    openTo: 'members',
    takes,
    async run({ work, record, values }) {
      const of = given(record);
      try {
        return await attempt(work, (part) => change(of, values, part));
      } catch (error) {
        if (!(error instanceof Refusal) || error.body.statusCode === 400) throw error;
        const code = String(MEMBERSHIP_REFUSED);
        // Anything but a full group means that the app offered what somebody else has changed meanwhile.
        const text = error.body.code === code ? undefined : (error.body.text ?? CHANGED);
        return { code, status: 409, message: error.message, text };
      }
    },
  });

/** Takes a `GroupMembershipChange`. */
const membership = refusing({ ...PERSON, currentStatus: text() }, (of, values, work) => {
  const names = actionsLeadingTo(values.currentStatus);
  if (!names.length) throw badRequest('Not a membership status');
  return take(names, of, personIdIn(values, work), work);
});

/** Takes a `GroupInvitation`: all of its people are invited, or none. */
const invite = refusing({ user_profile_ids: list() }, async (of, { user_profile_ids: ids }, work) => {
  if (!ids?.length || ids.length > MOST_INVITED) throw badRequest('Not a list of people');
  const invited = [...new Set(ids.map(Number))].sort((a, b) => a - b);
  for (const id of invited) await take(['INVITE'], of, id, work);
  return { user_profile_ids: invited };
});

/** Gives an active member the coordinator's role, or takes it away. */
export async function setCoordinator(work: Work, groupId: number, person: NamedPerson, isOne: boolean): Promise<void> {
  const held = (await work.records.hold(group, groupId))!;
  if (coordinates(held, person.user_profile_id) === isOne) return;
  const others = (held.coordinators ?? []).filter(({ user_profile_id }) => user_profile_id !== person.user_profile_id);
  if (isOne) {
    const { coordinatorCount } = await limitsOf(work, held.enterprise.enterprise_id);
    if (others.length >= coordinatorCount) throw tooManyCoordinators(coordinatorCount);
  }
  const coordinators = isOne ? [...others, person] : others;
  await followManagers(work, await work.records.update(group, groupId, { coordinators }), held);
}

/** Takes a `CoordinatorChange`. */
const coordinator: Action<Group> = action({
  openTo: 'members',
  takes: { ...PERSON, is_coordinator: flag() },
  async run({ work, record, values }) {
    const { is_coordinator } = values;
    const of = given(record);
    const member = await work.records.first(groupMember, {
      all: [ofGroup(of._id), ofPerson(personIdIn(values, work))],
    });
    if (!member) throw notAllowed();
    await checkRules(groupMember, [is_coordinator ? 'MAKE_COORDINATOR' : 'REMOVE_COORDINATOR'], member, work);
    await setCoordinator(work, of._id, member.user_profile, is_coordinator);
    return { is_coordinator };
  },
});

export const membershipChanges = { membership, invite, coordinator };
