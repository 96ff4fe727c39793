import { groupMember, type GroupMember } from '../../../domain/social/groups/group-member.ts';
import { group, organizes, type Group } from '../../../domain/social/groups/group.ts';
import type { MembershipStatus } from '../../../domain/social/groups/membership-statuses.ts';
import type { Work } from '../../engine/work.ts';
import { followAccess, notify, signal, withdraw } from '../../notifications/index.ts';
import { ofGroup } from './memberships.ts';

const INVITED = {
  en: '{actor} invited you to {name}',
  hd: '{actor} ने आपको {name} में आमंत्रित किया',
  sp: '{actor} te ha invitado a {name}',
  te: '{actor} మిమ్మల్ని {name}కు ఆహ్వానించారు',
};
const ASKED = {
  en: '{actor} asked to join {name}',
  hd: '{actor} ने {name} में शामिल होने का अनुरोध किया',
  sp: '{actor} ha pedido unirse a {name}',
  te: '{actor} {name}లో చేరడానికి అభ్యర్థించారు',
};
const ACCEPTED = {
  en: 'You are now a member of {name}',
  hd: 'अब आप {name} के सदस्य हैं',
  sp: 'Ya eres miembro de {name}',
  te: 'మీరు ఇప్పుడు {name} సభ్యులు',
};
const REJECTED = {
  en: 'Your request to join {name} was declined',
  hd: '{name} में शामिल होने का आपका अनुरोध अस्वीकार कर दिया गया',
  sp: 'Tu solicitud para unirte a {name} ha sido rechazada',
  te: '{name}లో చేరడానికి మీ అభ్యర్థనను తిరస్కరించారు',
};
export const ORGANIZES = {
  en: 'You now organize {name}',
  hd: 'अब आप {name} के आयोजक हैं',
  sp: 'Ahora organizas {name}',
  te: 'ఇప్పుడు మీరు {name} నిర్వాహకులు',
};

const keyOf = (groupId: number, personId: number) => `membership:${groupId}:${personId}`;
const managerIdsOf = ({ organizer, coordinators = [] }: Group) =>
  [organizer, ...coordinators].map(({ user_profile_id }) => user_profile_id);

/** Open requests wait for those who manage the group now, and no longer for those who did. A new organizer hears so. */
export async function followManagers(work: Work, now: Group, before: Group): Promise<void> {
  const organizer = now.organizer.user_profile_id;
  if (!organizes(before, organizer)) {
    const about = { page: 'GROUP', id: now._id, name: now.group_name } as const;
    const once = `organizer:${now._id}`;
    await withdraw(work, { ...about, once });
    await notify(work, { to: [organizer], enterprise: now.enterprise, about, type: 'UPDATE', text: ORGANIZES, once });
  }
  const [managers, earlier] = [managerIdsOf(now), managerIdsOf(before)];
  const gone = earlier.filter((one) => !managers.includes(one));
  const added = managers.filter((one) => !earlier.includes(one));
  if (!gone.length && !added.length) return;
  const { _id: id, group_name: name, enterprise } = now;
  const asking = { path: 'membership_status', is: 'is_requested' };
  for (const { user_profile: actor } of await work.records.find(groupMember, { all: [ofGroup(id), asking] })) {
    const once = keyOf(id, actor.user_profile_id);
    if (gone.length) await withdraw(work, { page: 'GROUP', id, once, to: gone });
    const about = { page: 'GROUP', id, name } as const;
    await notify(work, { to: added, enterprise, about, type: 'REQUEST', text: ASKED, actor, once });
  }
}

/** Tells those who have something to answer, or who waited for an answer. */
export async function announceMembership(member: GroupMember, before: MembershipStatus | undefined, work: Work) {
  const { membership_status: status, enterprise } = member;
  const { group_id: id, group_name: name } = member.group;
  const person = member.user_profile.user_profile_id;
  const about = { page: 'GROUP', id, name } as const;
  const once = keyOf(id, person);
  const common = { enterprise, about, to: [person], once };
  const managers = managerIdsOf((await work.records.get(group, id))!);
  // An answer, a withdrawal, a removal or an import outdates what was told of the membership before, to whoever was told.
  await withdraw(work, { page: 'GROUP', id, once });
  if ((status === 'is_active') !== (before === 'is_active')) await followAccess(work, { to: [person] });
  if (status === 'is_invited') {
    await notify(work, { ...common, type: 'INVITATION', text: INVITED });
    signal(work, person);
  } else if (status === 'is_requested') {
    await notify(work, { ...common, to: managers, type: 'REQUEST', text: ASKED, actor: member.user_profile });
  } else if (status !== 'is_canceled' && before === 'is_requested')
    await notify(work, { ...common, type: 'UPDATE', text: status === 'is_active' ? ACCEPTED : REJECTED });
  // Nobody is told of the other answers, but the managers' open pages show them.
  if (before) for (const one of managers) if (one !== work.caller.profileId) signal(work, one);
}
