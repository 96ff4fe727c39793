/*
 * Holds the pages of conversations loaded so far, starting from the cached ones, and merges live
 * changes into them. Each request opens a fresh #meanwhile array, which serves both as the
 * request's identity and as a record of what arrives while it runs. When the reply comes, the
 * recorded changes are replayed over it; replies to overtaken requests are dropped.
 */
import { inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { conversationsAfter, isNewMessage, type ChatChange } from '../../../domain/messaging/chat/chat-changes.ts';
import type { Conversation } from '../../../domain/messaging/chat/conversation.ts';
import { ChatInbox } from '../../core/chat/chat-inbox.ts';
import { LoggerService } from '../../core/logger.ts';
import { session } from '../../core/session/session.ts';
import { SocketService } from '../../core/sockets/socket-service.ts';
import { ChatCache } from './chat-cache.ts';
import { ChatdetailsService } from './chatdetails-service.ts';

const ROW_HEIGHT = 40;

/** The person's conversations, the most recent first, kept current by their summary rooms. */
@Injectable()
export class ConversationList {
  readonly #service = inject(ChatdetailsService);
  readonly #cache = inject(ChatCache);
  readonly #logger = inject(LoggerService);
  /**
   * A window 900 high gives 22 rows a page; the lower bound of 1 keeps a tiny window from asking
   * for none.
   */
  readonly #perPage = Math.max(1, Math.floor(window.innerHeight / ROW_HEIGHT));
  #page = 1;
  /** What was announced since the latest request left: its reply may be older. */
  #meanwhile: ChatChange[] | undefined;

  readonly rows = signal(this.#cache.conversations() ?? []);
  readonly search = signal('');
  readonly state = signal<'loading' | 'ready' | 'failed'>('loading');
  readonly hasMore = signal(false);
  /** Earlier messages have been archived, and their conversations left out. */
  readonly isArchived = signal(false);
  /** What a search has found. */
  readonly found = signal<number | undefined>(undefined);

  constructor() {
    inject(ChatInbox)
      .changes.pipe(takeUntilDestroyed())
      .subscribe((change) => this.#take(change));
    inject(SocketService)
      .restored.pipe(takeUntilDestroyed())
      .subscribe(() => void this.listMsgConversations());
    void this.listMsgConversations();
  }

  listMsgConversations(search = this.search()): Promise<void> {
    this.search.set(search);
    return this.getConversations(1);
  }

  async getConversations(page = this.#page + 1): Promise<void> {
    const meanwhile: ChatChange[] = (this.#meanwhile = []);
    this.state.set('loading');
    if (page === 1) this.found.set(undefined);
    try {
      const { rows, totalCount, isArchived } = await this.#service.listConversations(
        page,
        this.#perPage,
        this.search(),
      );
      if (meanwhile !== this.#meanwhile) return;
      // This must be unset before the replay below: #take would otherwise append to the very array
      // being walked, and the loop would not end.
      this.#meanwhile = undefined;
      this.#page = page;
      // Page 1 replaces the list; a later page drops the held copies of what it brings. Holding A,
      // B, C and receiving C, D gives A, B, C, D with the newer C.
      const before = page === 1 ? [] : this.rows().filter((held) => !rows.some(({ _id }) => _id === held._id));
      this.rows.set([...before, ...rows]);
      // With 22 a page and 50 in total, page 2 reaches 44 and there is more; page 3 reaches 66 and
      // there is not.
      this.hasMore.set(page * this.#perPage < totalCount);
      this.isArchived.set(isArchived);
      this.state.set('ready');
      if (this.search()) this.found.set(totalCount);
      for (const change of meanwhile) this.#take(change);
      if (!this.search()) this.#cache.storeConversations(this.rows());
    } catch (error) {
      this.#logger.setLoggerError('ConversationList', 'getConversations', error);
      if (meanwhile !== this.#meanwhile) return;
      this.#meanwhile = undefined;
      this.state.set('failed');
    }
  }

  #take(change: ChatChange): void {
    this.#meanwhile?.push(change);
    const isListed = (one: Conversation) => one.message_room === change.message_room;
    // A new message in a conversation that is not listed reloads page 1. During a search it is
    // passed over, and during a request it waits for the replay, which comes through here again.
    if (this.rows().some(isListed)) this.rows.update((rows) => conversationsAfter(rows, change, session.me));
    else if (isNewMessage(change) && !this.search() && !this.#meanwhile) void this.listMsgConversations();
  }
}
