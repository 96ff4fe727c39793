import type { LookupRef, PersonRef } from '../../../../domain/records/references.ts';
import type { Post, PostPerson } from '../../../../domain/social/posts/post.ts';

export interface ReportedPost extends Post {
  /** Its author. */
  readonly userdata: PostPerson | undefined;
}

export interface ReportedUser extends Pick<PersonRef, 'f_name' | 'l_name' | 'user_image_path' | 'user_image_name'> {
  /** The profile's id, not the account's. */
  readonly user_id: number;
  readonly user_role?: string | LookupRef;
  readonly last_active?: string;
}

export interface ReportedMessage {
  readonly _id: number | string;
  readonly created_by?: PostPerson;
  readonly createdAt?: string;
  readonly message_type: Pick<LookupRef, 'lookup_name'>;
  /** Markup. */
  readonly message_text: string;
  readonly message_file_path?: string;
  readonly message_file_name?: string;
  readonly file_title?: string;
  /** Set where no read mark is to be shown. */
  readonly ticks?: unknown;
  readonly MessageStatus?: readonly { message_status: Pick<LookupRef, 'lookup_name'> }[];
}

export type Reported = ReportedPost | ReportedUser | ReportedMessage;

/** The record decides the kind of report; exactly one member is set. */
export function sorted(data: Reported): { post?: ReportedPost; user?: ReportedUser; message?: ReportedMessage } {
  if ('userdata' in data) return { post: data };
  return 'f_name' in data ? { user: data } : { message: data };
}
