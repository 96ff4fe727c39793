import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { debounceTime, fromEvent, merge, Subject, take } from 'rxjs';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import {
  conversationAfter,
  isMessage,
  isNewMessage,
  lacksFile,
  messagesAfter,
  type ChatChange,
} from '../../../domain/messaging/chat/chat-changes.ts';
import {
  isFrom,
  LARGEST_PAGE,
  type ChatMessage,
  type MessageFilter,
  type MessagePage,
} from '../../../domain/messaging/chat/chat-message.ts';
import { groupRoom, personalRoom, type ChatTarget } from '../../../domain/messaging/chat/chat-rooms.ts';
import type { Conversation } from '../../../domain/messaging/chat/conversation.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { session } from '../../core/session/session.ts';
import { SocketService } from '../../core/sockets/socket-service.ts';
import { ChatCache } from './chat-cache.ts';
import { ChatdetailsService, type Draft } from './chatdetails-service.ts';

const READ_PAUSE_MS = 200;

/** The state of one open conversation. Loads and announcements are taken one after the other, so none undoes another. */
@Injectable()
export class ChatRoom {
  readonly #service = inject(ChatdetailsService);
  readonly #cache = inject(ChatCache);
  readonly #logger = inject(LoggerService);
  readonly #params = inject(ActivatedRoute).snapshot.params;
  readonly #shown = new Subject<void>();
  #steps: Promise<void> = Promise.resolve();

  readonly me = session.me;
  readonly target: ChatTarget = this.#params['groupId']
    ? { groupId: Number(this.#params['groupId']) }
    : { friendId: Number(this.#params['friendId']) };
  readonly name = this.target.groupId ? groupRoom(this.target.groupId) : personalRoom(this.me, this.target.friendId!);

  readonly conversation = signal<Conversation | undefined>(undefined);
  readonly messages = signal<readonly ChatMessage[]>([]);
  readonly hasOlder = signal(false);
  readonly isLoadingOlder = signal(false);
  readonly state = signal<'loading' | 'ready' | 'failed' | 'closed'>('loading');
  readonly filter = signal<MessageFilter | undefined>(undefined);
  /** Where the separator of new messages stands. */
  readonly firstUnreadId = signal<number | undefined>(undefined);
  readonly replyingTo = signal<ChatMessage | undefined>(undefined);
  readonly editing = signal<ChatMessage | undefined>(undefined);
  /** The ids chosen for forwarding. */
  readonly chosen = signal<readonly number[]>([]);

  /** The announcement of a message may come before the reply to its request. */
  readonly waiting = computed(() =>
    this.#service.queue
      .waiting()
      .filter(({ id, lane }) => lane === this.name && !this.messages().some((one) => one.offline_msg_id === id)),
  );

  constructor() {
    this.#recordOpenRoom();
    this.#showKnown();
    const sockets = inject(SocketService);
    const ends = inject(DestroyRef);
    sockets
      .subscribeEvent<{ msg: ChatChange }>(this.name)
      .pipe(takeUntilDestroyed())
      .subscribe(({ msg }) => this.take(msg));
    this.#service.queue.sent
      .pipe(takeUntilDestroyed())
      .subscribe(({ stored }) => stored.message_room === this.name && this.take(stored));
    sockets.restored.pipe(takeUntilDestroyed()).subscribe(() => void this.refresh());
    merge(this.#shown, fromEvent(document, 'visibilitychange'))
      .pipe(debounceTime(READ_PAUSE_MS), takeUntilDestroyed(ends))
      .subscribe(() => void this.#updateCount());
    void this.refresh();
  }

  /** Reads the conversation and all held messages again: edits and deletions may have been missed, too. */
  refresh(): Promise<void> {
    return this.#inTurn('listMessages', async () => {
      const oldest = this.messages()[0];
      try {
        const [conversation, page] = await Promise.all([
          this.#service.getChatInfo(this.target),
          oldest
            ? this.#service.getNewMessagesByMessageId(this.name, oldest._id - 1, this.filter())
            : this.#service.getMessagesByMessageId(this.name, undefined, this.filter()),
        ]);
        this.conversation.set(conversation);
        const rows = this.filter() ? page.rows : await this.#backToUnread(conversation, page.rows);
        this.#show(rows, page.hasMore || (!!oldest && this.hasOlder()));
      } catch (error) {
        if ([403, 404].includes(parseApiError(error).status)) {
          // Whoever has to go sees nothing more of it.
          this.conversation.set(undefined);
          this.messages.set([]);
          this.state.set('closed');
        } else if (!oldest) this.state.set('failed');
        throw error;
      }
    });
  }

  async loadOlderMessages(): Promise<void> {
    if (!this.hasOlder() || this.isLoadingOlder()) return;
    this.isLoadingOlder.set(true);
    await this.#inTurn('loadOlderMessages', async () => {
      const page = await this.#service.getMessagesByMessageId(this.name, this.messages()[0]?._id, this.filter());
      this.#show([...page.rows, ...this.messages()], page.hasMore);
    });
    this.isLoadingOlder.set(false);
  }

  /** Shows only the messages that meet the filter, or all again. */
  narrow(filter: MessageFilter | undefined): Promise<void> {
    void this.#inTurn('listMessages', async () => {
      this.filter.set(filter && Object.values(filter).some(Boolean) ? filter : undefined);
      this.messages.set([]);
      this.hasOlder.set(false);
      this.state.set('loading');
    });
    return this.refresh();
  }

  create(draft: Draft): void {
    this.#service.create(this.conversation()!, draft, this.messages().at(-1)?._id ?? 0, this.replyingTo());
    this.replyingTo.set(undefined);
    this.firstUnreadId.set(undefined);
  }

  take(change: ChatChange): void {
    void this.#inTurn('newMessages', async () => {
      this.conversation.update((one) => one && conversationAfter(one, change, this.me));
      // The server answers again.
      if (this.state() === 'failed') return void this.refresh();
      if (!isMessage(change) || this.state() !== 'ready') return;
      const isNew = isNewMessage(change);
      if (isNew && this.filter()) return;
      if (isNew && document.hidden && !isFrom(change, this.me)) this.firstUnreadId.update((id) => id ?? change._id);
      const held = this.messages();
      const next = messagesAfter(held, change);
      if (next !== held && !next.some(lacksFile)) return this.#show(next, this.hasOlder());
      if (!isNew) return void this.refresh();
      this.#join(held, await this.#service.getNewMessagesByMessageId(this.name, held.at(-1)?._id ?? 0));
    });
  }

  /** Reaches back to the first unread message and marks it, unless that is too far back. */
  async #backToUnread(one: Conversation, newest: ChatMessage[]): Promise<ChatMessage[]> {
    const { last_read_message_id: readUpTo, conversation_summary } = one;
    const count = conversation_summary.unread_count;
    if (!count || count > LARGEST_PAGE) return newest;
    // One's own messages may stand among the unread ones.
    const rows = newest.some(({ _id }) => _id <= readUpTo)
      ? newest
      : (await this.#service.getNewMessagesByMessageId(this.name, readUpTo)).rows;
    const firstUnread = rows.find((message) => message._id > readUpTo && !isFrom(message, this.me));
    this.firstUnreadId.update((id) => id ?? firstUnread?._id);
    return rows;
  }

  #join(held: readonly ChatMessage[], { rows, hasMore }: MessagePage): void {
    this.#show(hasMore ? rows : [...held, ...rows], hasMore || this.hasOlder());
  }

  #show(rows: readonly ChatMessage[], hasMore: boolean): void {
    this.messages.set(rows);
    this.hasOlder.set(hasMore);
    this.state.set('ready');
    if (this.filter()) return;
    this.#cache.storeMessages({ rows, hasMore });
    this.#shown.next();
  }

  /** A message counts as read only while the page is visible. */
  async #updateCount(): Promise<void> {
    const newest = this.messages().at(-1);
    const readUpTo = this.conversation()?.last_read_message_id ?? Infinity;
    if (!newest || newest._id <= readUpTo || document.hidden || this.filter()) return;
    try {
      this.take(await this.#service.deliveredMessages(newest));
    } catch (error) {
      this.#logger.setLoggerError('ChatRoom', 'updateCount', error);
    }
  }

  #showKnown(): void {
    const known = [...(this.#cache.conversations() ?? [])];
    this.#service.currentMessage.pipe(take(1)).subscribe((handed) => handed && known.push(handed));
    this.conversation.set(known.find((one) => one.message_room === this.name));
    const page = this.conversation() && this.#cache.messages(this.conversation()!._id);
    if (!page) return;
    this.messages.set(page.rows);
    this.hasOlder.set(page.hasMore);
    this.state.set('ready');
  }

  #recordOpenRoom(): void {
    const { FIREND_ID, GROUP_ID } = storageKeysEnum;
    const forget = () => [FIREND_ID, GROUP_ID].forEach((key) => LocalStorageUtils.removeValue(key));
    const { groupId, friendId } = this.target;
    forget();
    LocalStorageUtils.storeValue(groupId ? GROUP_ID : FIREND_ID, groupId ?? friendId);
    inject(DestroyRef).onDestroy(forget);
  }

  #inTurn(operation: string, step: () => Promise<void>): Promise<void> {
    const log = (error: unknown) => this.#logger.setLoggerError('ChatRoom', operation, error);
    return (this.#steps = this.#steps.then(step).catch(log));
  }
}
