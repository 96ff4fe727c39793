import { list } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef, PersonRef, TenantRecord } from '../records/references.ts';

export type ParticipantStatus = 'ADDED' | 'JOINED' | 'LEFT' | 'REJECTED' | 'NOT_AVAILABLE';
export type CallPerson = Pick<PersonRef, '_id' | 'f_name' | 'l_name' | 'user_image_path' | 'user_image_name'>;

export interface CallParticipant {
  user_profile_id: CallPerson;
  participant_status: ParticipantStatus;
  /** Inactive participants are not rung when the call is made again. */
  status: 'ACTIVE' | 'INACTIVE';
  participantName?: string;
  joined_at?: string;
  /** Who has last rung them personally, and not as one of the call's group. */
  rung_by?: number;
  /** In replies: whether the reader may ring them. */
  is_reachable?: boolean;
}

export interface CallGroup {
  group_id: number;
  group_name: string;
}

/** A call, or the entry that somebody who did not answer keeps of it. It starts at `createdAt`. */
export interface CallRecord extends TenantRecord {
  /** The conference room's name. */
  room: string;
  /** Last and first name of the caller. */
  initiated_user: string;
  /** The caller is the first. */
  participants: CallParticipant[];
  group?: CallGroup;
  status: 'ACTIVE' | 'COMPLETED' | 'NOT_AVAILABLE';
  ended_at?: string;
  conference_left?: 'LEFT';
  /** Of an ended call: those who missed it. Their lists show their own entry instead. */
  missed_ids?: number[];
  /** Whose missed call it is. */
  missed_by?: number;
  /** The same person, until they have looked at their calls. */
  unseen_by?: number;

  // In replies only.
  /** The group's name, or the other participants'. */
  partners?: string;
  callroom?: string;
  participantsdata?: CallParticipant[];
  status_lookup_name?: CallRecord['status'];
  page_name?: string;
  duration?: string;
}

export const callRecord = core<CallRecord>({
  path: 'callrecords',
  display: 'partners',
  page: 'CALL_RECORD',
  fields: { participants: list() },
  search: [
    'room',
    'initiated_user',
    'group.group_name',
    'participants.user_profile_id.f_name',
    'participants.user_profile_id.l_name',
  ],
  indexed: ['room', 'status', 'missed_by', 'unseen_by', 'participants.user_profile_id._id'],
});

/** What the app says of a call that it starts or that went unanswered. */
export interface CallMessage {
  Name: 'User' | 'Group';
  /** The called people's profiles. */
  Id: readonly number[];
  roomnumber: string;
  group?: CallGroup;
  enterprise?: object;
  status?: string;
  intiated_user?: string;
}

/** What a call page reports of its user. */
export interface ParticipantUpdate {
  room: string;
  participant_status?: LookupRef;
  status?: 'JOINED' | 'LEFT';
  participants?: { user_profile_id: number; participant_id?: string }[];
  conference_left?: 'LEFT';
}
