type Id = number | string;

/** Sorted as texts, so that both sides arrive at the same name. */
const roomOf = (...members: Id[]) => members.map(String).sort().join(',');

export const personalRoom = (me: Id, friendId: Id) => roomOf(Number(me), Number(friendId));
export const groupRoom = (groupId: Id) => roomOf('Group', Number(groupId));
export const userSummaryRoom = (profileId: Id) => String(profileId);
export const groupSummaryRoom = (groupId: Id) => roomOf('Group_Id', Number(groupId));

export type ChatTarget = { groupId: number; friendId?: undefined } | { friendId: number; groupId?: undefined };

/** Whom a room leads to for one person; nothing when it is no room, or that of two other people. */
export function targetOf(room: unknown, me: number): ChatTarget | undefined {
  const [, first, second] = /^(\d{1,15}),(\d{1,15}|Group)$/.exec(typeof room === 'string' ? room : '') ?? [];
  if (!first) return undefined;
  if (second === 'Group') return room === groupRoom(first) ? { groupId: Number(first) } : undefined;
  const friendId = [first, second].map(Number).find((id) => id !== me);
  return friendId !== undefined && room === personalRoom(me, friendId) ? { friendId } : undefined;
}
