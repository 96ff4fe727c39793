import type { MediaKind } from '../../media/media-kind.ts';
import { file, flag, list, number, object, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, NamedPerson, TenantRecord } from '../../records/references.ts';

export type MessageKind = MediaKind | 'TEXT';
/** "UNREAD": the server has it. "DELIVERED": so has one of the other side's devices. */
export type MessageStatus = 'OFFLINE' | 'IN-PROCESS' | 'UNREAD' | 'DELIVERED' | 'READ';

export interface ChatMessage extends TenantRecord {
  conversation: { conversation_id: number };
  message_room: string;
  /** Its place in the conversation, from 1. */
  message_number: number;
  previousMessageId?: number;
  /** The newest message that its writer had in sight; 0 for none. */
  seen_message_id?: number;
  /** Who may read it: two people, or a group's active members. */
  user1_id?: number;
  user2_id?: number;
  group_id?: number;
  /** Markup of lines and tagged names; see message-text.ts. */
  message_text: string;
  plain_text: string;
  message_type: LookupRef;
  message_file_path?: string;
  message_file_name?: string;
  message_file_thumbnail_path?: string;
  /** The file's name on the sender's device. */
  file_title?: string;
  parent_message_id?: number;
  /** In replies: the quoted message as it is now. */
  parent_message?: ChatMessage;
  taggedusers?: NamedPerson[];
  /** It has been edited. */
  editSend?: boolean;
  is_forwarded?: boolean;
  is_deleted?: boolean;
  deleteDate?: string;
  is_archive?: boolean;
  offline_msg_id?: string;
}

export const LONGEST_MESSAGE = 10_000;
export const MOST_FORWARDED = 30;
export const MESSAGE_FILE = 'messageFile';

export const chatMessage = core<ChatMessage>({
  path: 'conversationmessages',
  display: 'plain_text',
  search: ['plain_text', 'file_title'],
  json: 'messageData',
  fields: {
    message_room: text({ required: true, max: 40 }),
    message_text: text({ max: LONGEST_MESSAGE * 10 }),
    message_type: object(),
    message_file_path: file(MESSAGE_FILE, 'message_file_name', { anyKind: true }),
    file_title: text({ max: 255 }),
    parent_message_id: number(),
    seen_message_id: number(),
    taggedusers: list(),
    is_deleted: flag(false),
    offline_msg_id: text({ max: 80 }),
  },
  indexed: ['message_room', 'user1_id', 'user2_id', 'group_id', 'offline_msg_id', 'message_type.lookup_name'],
});

export const kindOf = (message: Pick<ChatMessage, 'message_type'>) => message.message_type.lookup_name as MessageKind;
export const isFrom = (message: ChatMessage, profileId: number) => message.created_by?._id === profileId;
/** Whether nobody wrote unseen while it waited for a connection. An older app doesn't say what it had in sight. */
export const hasSeenAll = ({ seen_message_id: seen, previousMessageId = 0 }: ChatMessage) =>
  seen === undefined || seen >= previousMessageId;
export const tags = (message: ChatMessage, profileId: number) =>
  !!message.taggedusers?.some(({ user_profile_id }) => user_profile_id === profileId);

/** Others' words, once forwarded, stay as they were written. */
export const mayEdit = (message: ChatMessage, me: number) =>
  isFrom(message, me) && !message.is_deleted && !message.is_forwarded;
export const mayDelete = (message: ChatMessage, me: number) => isFrom(message, me) && !message.is_deleted;

/** A run of messages in ascending order. `hasMore`: older ones that the request asked for were left out. */
export interface MessagePage {
  rows: ChatMessage[];
  hasMore: boolean;
}

/** The most messages that one request for newer ones gets. */
export const LARGEST_PAGE = 300;

export interface MessageFilter {
  search?: string;
  /** "ACTIVITY_7" and so on: the last so many days. */
  period?: string;
  sender?: number;
  kind?: MessageKind;
}

/** The statistics tiles, with the days that each looks back. */
export const MESSAGE_TILES: Readonly<Record<string, number>> = {
  TOTAL_MESSAGES: 0,
  ...Object.fromEntries([7, 30, 60, 120, 365].map((days) => [`TOTAL_MESSAGES_IN_LAST_${days}_DAYS`, days])),
};
