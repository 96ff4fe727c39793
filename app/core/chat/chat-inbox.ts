import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { Subject, type Subscription } from 'rxjs';
import { CHAT_EVENT, isNewMessage, isReceipt, type ChatChange } from '../../../domain/messaging/chat/chat-changes.ts';
import { hasSeenAll, isFrom } from '../../../domain/messaging/chat/chat-message.ts';
import { groupSummaryRoom, userSummaryRoom } from '../../../domain/messaging/chat/chat-rooms.ts';
import type { InboxReply } from '../../../domain/messaging/chat/conversation.ts';
import { LoggerService } from '../logger.ts';
import { AuthService } from '../rest/auth-service.ts';
import { session } from '../session/session.ts';
import { SocketService } from '../sockets/socket-service.ts';

/** A burst of messages is acknowledged once. */
const ACKNOWLEDGE_MS = 300;

/** Listens to the person's summary rooms on every page: it counts unread messages and reports their delivery. */
@Injectable({ providedIn: 'root' })
export class ChatInbox {
  readonly #sockets = inject(SocketService);
  readonly #rest = inject(AuthService);
  readonly #logger = inject(LoggerService);
  readonly #listeners = new Map<string, Subscription>();
  readonly #unread = signal<Readonly<Record<string, number>>>({});
  readonly #undelivered = new Map<string, number>();
  #acknowledging?: ReturnType<typeof setTimeout>;

  readonly changes = new Subject<ChatChange>();
  readonly total = computed(() => Object.values(this.#unread()).reduce((sum, count) => sum + count, 0));

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.#acknowledging));
  }

  /** Reads the counts again, and starts to listen to groups that were joined since. */
  async refresh(): Promise<void> {
    this.#listen(userSummaryRoom(session.me));
    try {
      const path = 'api/v1/conversations?type=unread';
      const { rooms, groupIds } = await this.#rest.read<InboxReply>(path, { quiet: true });
      for (const id of groupIds) this.#listen(groupSummaryRoom(id));
      this.#unread.set(Object.fromEntries(rooms.map((room) => [room.message_room, room.unread_count])));
      for (const room of rooms) if (!room.is_delivered) this.#acknowledge(room.message_room, room.last_message_id);
    } catch (error) {
      this.#logger.setLoggerError('ChatInbox', 'socketSubscribe', error);
    }
  }

  #listen(room: string): void {
    if (this.#listeners.get(room)?.closed === false) return;
    const traffic = this.#sockets.subscribeChatSummary<{ msg: ChatChange }>(room);
    this.#listeners.set(
      room,
      traffic.subscribe(({ msg }) => this.#take(msg)),
    );
  }

  #take(change: ChatChange): void {
    const room = change.message_room;
    const count = (unread: number) => this.#unread.update((counts) => ({ ...counts, [room]: unread }));
    if (isReceipt(change)) {
      if (change.conversation_summary) count(change.conversation_summary.unread_count);
    } else if (isNewMessage(change)) {
      const isMine = isFrom(change, session.me);
      if (!isMine) count((this.#unread()[room] ?? 0) + 1);
      else if (hasSeenAll(change)) count(0);
      if (!isMine) this.#acknowledge(room, change._id);
    }
    this.changes.next(change);
  }

  #acknowledge(room: string, messageId: number): void {
    this.#undelivered.set(room, messageId);
    this.#acknowledging ??= setTimeout(() => {
      for (const [message_room, last_message_id] of this.#undelivered)
        this.#sockets.emitEvent(CHAT_EVENT, { msg: { status: 'DELIVERED', message_room, last_message_id } });
      this.#undelivered.clear();
      this.#acknowledging = undefined;
    }, ACKNOWLEDGE_MS);
  }
}
