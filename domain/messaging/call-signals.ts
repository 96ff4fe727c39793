import type { PersonRef } from '../records/references.ts';

/** Names of the events with which calls and menus are signalled, apart from those that join a call. */
export const signalEvents = {
  CALL_SIGNAL: 'video$send',
  /** What a called person tells the ringing side. */
  CALLER_TUNE: 'callertune$status',
  /** Tells a person's other devices that a call was answered or declined. */
  CALL_STATUS: 'callstatus$send',
  MENU_NOTIFICATION: 'menu$notification',
} as const;

/** Rings while `status` is empty; any other status ends the ringing. */
export interface CallSignal {
  room: string;
  user?: PersonRef;
  group?: { group_name?: string } | string;
  groupId?: number | string;
  usernames?: string;
  status?: string;
}

/** The status with which a caller ends the ringing. */
export const CANCELLED_BY_CALLER = 'intitatorCanceled';

export const AUDIO_VIDEO_CALL = 'AUDIO_VIDEO_CALL';
/** The event under which a person is called. */
export const callRoomOf = (profileId: number | string) => `${AUDIO_VIDEO_CALL},${profileId}`;
/** Whom a call room belongs to. */
export const calleeOf = (callRoom: unknown): number | undefined => {
  const id = new RegExp(`^${AUDIO_VIDEO_CALL},(\\d{1,15})$`).exec(String(callRoom))?.[1];
  return id === undefined ? undefined : Number(id);
};
/** The event under which a person's devices hear how one call was taken. */
export const callStatusRoomOf = (profileId: number, room: string) => `${profileId},${room}`;
