import { inject, Injectable } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import type { ReadReceipt } from '../../../domain/messaging/chat/chat-changes.ts';
import {
  chatMessage,
  MESSAGE_FILE,
  type ChatMessage,
  type MessageFilter,
  type MessageKind,
  type MessagePage,
} from '../../../domain/messaging/chat/chat-message.ts';
import type { ChatTarget } from '../../../domain/messaging/chat/chat-rooms.ts';
import {
  conversation,
  friendOf,
  type Conversation,
  type ConversationPage,
  type MessageReader,
  type Participant,
} from '../../../domain/messaging/chat/conversation.ts';
import type { NamedPerson } from '../../../domain/records/references.ts';
import { Outbox } from '../../core/outbox/outbox.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { Collections } from '../../core/rest/collections.ts';
import { queryText, type QueryPart } from '../../core/rest/query-text.ts';

/** What the composer hands over. */
export interface Draft {
  readonly message_text: string;
  readonly taggedusers: NamedPerson[];
  readonly file?: File;
  readonly kind: MessageKind;
}

type MessageBody = Partial<Omit<ChatMessage, 'message_type'>> & { message_type?: { lookup_name: MessageKind } };

const bodyOf = ({ message_text, taggedusers, file, kind }: Draft): MessageBody => ({
  message_text,
  taggedusers,
  ...(file && { file_title: file.name.slice(-255), message_type: { lookup_name: kind } }),
});

/** The chat's requests. Its reads bypass the REST layer's cache: the chat keeps its own in step with the socket. */
@Injectable({ providedIn: 'root' })
export class ChatdetailsService {
  readonly #rest = inject(AuthService);
  readonly #messages = inject(Collections).of(chatMessage);
  readonly #conversations = inject(Collections).of(conversation);
  readonly #handedOver = new BehaviorSubject<Conversation | ''>('');

  /** The messages that the server does not have yet, each with the message that it quotes. */
  readonly queue = inject(Outbox).of<ChatMessage, MessageBody, ChatMessage | undefined>(chatMessage, 'offline_msg_id');
  readonly currentMessage = this.#handedOver.asObservable();

  /** Hands a conversation to the room that is about to open, which can then show it before any reply. */
  changeMessage(one: Conversation): void {
    this.#handedOver.next(one);
  }

  listConversations(page: number, limit: number, search = ''): Promise<ConversationPage> {
    return this.#read(conversation.path, { type: 'mine', skip: page, limit, search });
  }
  getChatInfo({ friendId, groupId }: ChatTarget): Promise<Conversation> {
    return this.#read(conversation.path, { type: 'with', kind: groupId ? 'GROUP' : 'USER', with: groupId ?? friendId });
  }
  members(message_room: string, search: string): Promise<Participant[]> {
    return this.#read(conversation.path, { type: 'members', message_room, search });
  }
  senders(message_room: string): Promise<Participant[]> {
    return this.#read(chatMessage.path, { type: 'senders', message_room });
  }

  getNewMessagesByMessageId(message_room: string, after: number, filter?: MessageFilter): Promise<MessagePage> {
    return this.#read(chatMessage.path, { type: 'room', message_room, after, ...filter });
  }
  /** Without an id, the newest page. */
  getMessagesByMessageId(message_room: string, before?: number, filter?: MessageFilter): Promise<MessagePage> {
    return this.#read(chatMessage.path, { type: 'room', message_room, before, ...filter });
  }
  counts(message_room: string, filter?: MessageFilter): Promise<Record<string, number>> {
    return this.#read(chatMessage.path, { type: 'counts', message_room, ...filter });
  }
  getMessageData(id: number, displayStatus: string, page: number, limit: number) {
    const query = { type: 'readers', displayStatus, skip: page, limit };
    return this.#read<{ messageInfo: { totalCount: number; rows: MessageReader[] } }>(
      `${chatMessage.path}/${id}`,
      query,
    );
  }

  deliveredMessages({ message_room, _id }: ChatMessage): Promise<ReadReceipt> {
    return this.#conversations.run('read', { status: 'MESSAGE_READ', message_room, last_message_id: _id });
  }

  /** Goes through the outbox, online too, so that nothing overtakes a message that waits. */
  create({ enterprise, message_room }: Conversation, draft: Draft, seen: number, parent?: ChatMessage): void {
    this.queue.add(
      { ...bodyOf(draft), enterprise, message_room, seen_message_id: seen, parent_message_id: parent?._id },
      { files: draft.file && { [MESSAGE_FILE]: draft.file }, lane: message_room, shown: parent },
    );
  }
  update(id: number, draft: Draft): Promise<ChatMessage> {
    return this.#messages.update(id, bodyOf(draft), draft.file && { [MESSAGE_FILE]: draft.file });
  }
  delete(id: number): Promise<ChatMessage> {
    return this.#messages.run('delete', {}, id);
  }
  forwardMessages(ids: readonly number[], to: readonly Conversation[]): Promise<unknown> {
    return this.#messages.run('forward', {
      forwardMessages: ids.map((_id) => ({ _id })),
      conversationArr: to.map(({ message_room }) => ({ message_room })),
    });
  }
  blockMessages(one: Conversation, block: boolean): Promise<Conversation> {
    const blocked_user_profile_id = block ? { user_profile_id: friendOf(one)!._id } : '';
    return this.#conversations.run('block', { message_room: one.message_room, blocked_user_profile_id });
  }

  #read<Reply>(path: string, query: Record<string, QueryPart[1]>): Promise<Reply> {
    return this.#rest.read<Reply>(`api/v1/${path}?${queryText(Object.entries(query))}`, { quiet: true });
  }
}
