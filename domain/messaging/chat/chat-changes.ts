import type { NamedPerson } from '../../records/references.ts';
import { hasSeenAll, isFrom, tags, type ChatMessage } from './chat-message.ts';
import { lastMessageOf, type Conversation, type UnreadCounts } from './conversation.ts';

/** The app tells the server by it what has reached the device. Everything else the server announces once it is stored. */
export const CHAT_EVENT = 'message$send';

export interface ReadReceipt {
  status: 'MESSAGE_READ' | 'DELIVERED';
  conversation_id: number;
  message_room: string;
  user_profile_id: number;
  last_message_id: number;
  last_read_message_id: number;
  /** For the reader's own devices. */
  conversation_summary?: UnreadCounts;
}

export interface BlockChange {
  blockedUser: true;
  _id: number;
  message_room: string;
  blocked_user_profile_id: NamedPerson | '';
}

/** What a room's listeners get under `msg`. A message comes without the address of its file, which is per session. */
export type ChatChange = ChatMessage | ReadReceipt | BlockChange;

export const isMessage = (change: ChatChange): change is ChatMessage => 'message_number' in change;
export const isReceipt = (change: ChatChange): change is ReadReceipt => 'status' in change;
export const isNewMessage = (change: ChatChange): change is ChatMessage =>
  isMessage(change) && !change.editSend && !change.is_deleted;

export function conversationAfter(one: Conversation, change: ChatChange, me: number): Conversation {
  if (isReceipt(change)) return afterReceipt(one, change, me);
  if (!isMessage(change)) return { ...one, _id: change._id, blocked_user_profile_id: change.blocked_user_profile_id };
  const last = one.last_message_id ?? 0;
  if (!isNewMessage(change)) return (change as ChatMessage)._id === last ? { ...one, ...lastMessageOf(change) } : one;
  if (change._id <= last) return one;
  const { unread_count, unread_tagcount } = one.conversation_summary;
  const isMine = isFrom(change, me);
  const hasRead = hasSeenAll(change);
  return {
    ...one,
    ...lastMessageOf(change),
    _id: change.conversation.conversation_id,
    updatedTime: change.createdAt,
    last_read_message_id: isMine && hasRead ? change._id : one.last_read_message_id,
    conversation_summary: isMine
      ? hasRead
        ? { unread_count: 0, unread_tagcount: 0 }
        : one.conversation_summary
      : { unread_count: unread_count + 1, unread_tagcount: unread_tagcount + Number(tags(change, me)) },
    // Who answers can be answered.
    ...(!isMine && !one.group && { is_out_of_reach: false }),
    ...(!isMine && !one.group && hasRead && { friend_last_read_message_id: change._id }),
  };
}

function afterReceipt(one: Conversation, receipt: ReadReceipt, me: number): Conversation {
  const { last_message_id, last_read_message_id, conversation_summary = one.conversation_summary } = receipt;
  if (receipt.user_profile_id === me) return { ...one, last_read_message_id, conversation_summary };
  return {
    ...one,
    friend_last_read_message_id: Math.max(one.friend_last_read_message_id, last_read_message_id),
    friend_last_delivered_message_id: Math.max(one.friend_last_delivered_message_id, last_message_id),
  };
}

/** The held messages after one was written, edited or deleted. One that would leave a gap is not added. */
export function messagesAfter(held: readonly ChatMessage[], message: ChatMessage): readonly ChatMessage[] {
  const renewed = (old: ChatMessage): ChatMessage => ({
    ...message,
    message_file_path: message.message_file_name ? (message.message_file_path ?? old.message_file_path) : undefined,
    parent_message: message.is_deleted ? undefined : old.parent_message,
  });
  if (isNewMessage(message) && !held.some(({ _id }) => _id === message._id))
    return held.at(-1)?._id === message.previousMessageId ? [...held, message] : held;
  return held.map((one) => {
    if (one._id === message._id) return renewed(one);
    return one.parent_message?._id === message._id ? { ...one, parent_message: renewed(one.parent_message) } : one;
  });
}

/** Whether an announced message must be read from the server before it can be shown. */
export const lacksFile = (message: ChatMessage): boolean =>
  [message, message.parent_message].some((one) => one?.message_file_name && !one.message_file_path);

/** A conversation with a new message moves to the front. */
export function conversationsAfter(
  list: readonly Conversation[],
  change: ChatChange,
  me: number,
): readonly Conversation[] {
  const place = list.findIndex(({ message_room }) => message_room === change.message_room);
  if (place < 0) return list;
  const changed = conversationAfter(list[place]!, change, me);
  const isNewer = changed.last_message_id !== list[place]!.last_message_id;
  return isNewer ? [changed, ...list.toSpliced(place, 1)] : list.with(place, changed);
}
