import type { ListReply } from '../../records/list-reply.ts';
import { core } from '../../records/record-core.ts';
import type { EnterpriseRef, LookupRef, NamedPerson, PersonRef, TenantRecord } from '../../records/references.ts';
import type { ChatMessage, MessageKind, MessageStatus } from './chat-message.ts';

export const DELETED = 'DELETED';

export interface LastMessage {
  last_message_id?: number;
  /** Plain text; "DELETED" once it is deleted. */
  last_message?: string;
  /** Tells a deleted message from one that says the word. */
  last_message_type?: MessageKind | typeof DELETED;
  last_sender?: NamedPerson;
}

export interface StoredConversation extends TenantRecord, LastMessage {
  message_room: string;
  user1_id?: number;
  user2_id?: number;
  group_id?: number;
  blocked_user_profile_id: NamedPerson | '';
  message_count: number;
  /** When the last message was written. */
  updatedTime?: string;
}

export const conversation = core<StoredConversation>({
  path: 'conversations',
  display: 'message_room',
  indexed: ['message_room', 'user1_id', 'user2_id', 'group_id', 'updatedTime'],
});

export interface Participant extends PersonRef {
  nick_name?: string;
  user_role?: LookupRef & { lookup_display_name?: string };
  /** The reader can't open their profile. */
  is_closed?: boolean;
}

export interface ChatGroup {
  group_id: number;
  group_name: string;
  imageDisplay?: string;
  isAllowedToSendMessage: boolean;
  ActiveMembersCount: number;
  groupUsers: { adminFirstName: string; adminLastName: string };
}

export interface UnreadCounts {
  unread_count: number;
  unread_tagcount: number;
}

/** A conversation as one of its people sees it. It has no `_id` until somebody writes in it. */
export interface Conversation extends LastMessage {
  _id?: number;
  enterprise: EnterpriseRef;
  message_room: string;
  /** The other side is 1: `user_profile_id2`, 2: `user_profile_id1`, 3: the group. */
  flag: 1 | 2 | 3;
  user_profile_id1?: Participant;
  user_profile_id2?: Participant;
  group?: ChatGroup;
  blocked_user_profile_id: NamedPerson | '';
  /** The caller can't write to the other person or call them, whoever is blocked. */
  is_out_of_reach?: boolean;
  updatedTime?: string;
  conversation_summary: UnreadCounts;
  last_read_message_id: number;
  friend_last_read_message_id: number;
  friend_last_delivered_message_id: number;
}

export const friendOf = (one: Conversation) => (one.flag === 1 ? one.user_profile_id2 : one.user_profile_id1);

export const mayWriteIn = (one: Conversation) =>
  one.group ? one.group.isAllowedToSendMessage : !one.blocked_user_profile_id && !one.is_out_of_reach;

/** Groups show only that a message was sent; who has it is in its details. */
export function statusOf(messageId: number, one: Conversation): MessageStatus {
  if (messageId <= one.friend_last_read_message_id) return 'READ';
  return messageId <= one.friend_last_delivered_message_id ? 'DELIVERED' : 'UNREAD';
}

const LONGEST_SUMMARY = 120;

export function lastMessageOf(message: ChatMessage): LastMessage {
  const { user_profile_id, f_name, l_name } = message.created_by!;
  const kind = message.message_type.lookup_name as MessageKind;
  const text = message.plain_text || (kind === 'OTHER' ? (message.file_title ?? '') : '');
  return {
    last_message_id: message._id,
    last_message: message.is_deleted ? DELETED : text.slice(0, LONGEST_SUMMARY).toWellFormed(),
    last_message_type: message.is_deleted ? DELETED : kind,
    last_sender: { user_profile_id, f_name, l_name },
  };
}

export interface ConversationPage extends ListReply<Conversation> {
  /** The last page: earlier messages have been archived. */
  isArchived: boolean;
}

/** What the menus need of each conversation of a person. */
export interface InboxReply {
  rooms: { message_room: string; last_message_id: number; unread_count: number; is_delivered: boolean }[];
  groupIds: number[];
}

export interface MessageReader {
  user_profile_id: Participant;
  read_at?: string;
  delivered_at?: string;
}
export interface MessageStatusReply {
  _id: number;
  message_status: MessageStatus;
  displayStatus: 'Read' | 'Delivered';
}
