export const MEMBERSHIP_STATUSES = [
  'is_active',
  'is_invited',
  'is_canceled',
  'is_requested',
  'is_rejected',
  'is_self_rejected',
  'is_blocked',
] as const;
export type MembershipStatus = (typeof MEMBERSHIP_STATUSES)[number];

/** The tabs of a group's pages. Withdrawn and ended memberships have none. */
export const MEMBER_TABS = ['active', 'requested', 'invited', 'rejected', 'blocked'] as const;
export type MemberTab = (typeof MEMBER_TABS)[number];

/** Callers name a status by its word, its tab or its lookup: "is_active", "active", "ACTIVE". */
export const statusNamed = (name: string) => `is_${name.toLowerCase().replace(/^is_/, '')}`;
