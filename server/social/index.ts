export { demoCommunity } from './groups/demo-community.ts';
export {
  activeMemberIds,
  activeMembersAmong,
  groupIdsOf,
  groupsClosedTo,
  isPutOut,
  talkersIn,
  talkingGroupIdsOf,
  managesGroup,
  participantGroupsOf,
} from './groups/memberships.ts';
export { isListed, mayBeInvited } from './groups/person-rows.ts';
export { ORGANIZES } from './groups/membership-notices.ts';
export { passGroup } from './groups/hand-over.ts';
export { applyFor, disenrol, enrol, named } from './groups/enrolment.ts';
export { visibleGroups } from './groups/visible-groups.ts';
export { personRows } from './groups/person-rows.ts';
