import { core } from '../records/record-core.ts';
import type { PersonRef, TenantRecord } from '../records/references.ts';

export type ParticipantStatus = 'ADDED' | 'JOINED' | 'LEFT' | 'REJECTED' | 'NOT_AVAILABLE';

export interface CallParticipant {
  user_profile_id: Pick<PersonRef, '_id' | 'f_name' | 'l_name'>;
  status: ParticipantStatus;
}

/** A call, or the entry that somebody who did not answer keeps of it. */
export interface CallRecord extends TenantRecord {
  /** The conference room's name. */
  room: string;
  /** Last and first name of the caller. */
  initiated_user: string;
  /** The caller is the first. */
  participants: CallParticipant[];
  group?: object;
  status: 'ACTIVE' | 'NOT_AVAILABLE';
  /** Whose missed call it is. */
  missed_by?: number;
}

export const callRecord = core<CallRecord>({
  path: 'callrecords',
  display: 'room',
  search: ['room', 'initiated_user'],
  indexed: ['room', 'missed_by'],
});

/** What the app says of a call that it starts or that went unanswered. */
export interface CallMessage {
  Name: 'User' | 'Group';
  /** The called people's profiles. */
  Id: readonly number[];
  roomnumber: string;
  group?: object;
  enterprise?: object;
  status?: string;
  intiated_user?: string;
}
