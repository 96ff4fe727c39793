/*
 * Keeps conversation lists, message pages, drafts and attachments in the shared response cache,
 * under separate keys. Pages store what they fetched and read it back at once, while changes from
 * the chat inbox are worked into entries that exist already. Drafts are also written to local
 * storage without their file. The service remembers the user it was created for, which guards the
 * drafts.
 */
import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  conversationsAfter,
  isMessage,
  lacksFile,
  messagesAfter,
  type ChatChange,
} from '../../../domain/messaging/chat/chat-changes.ts';
import type { MessagePage } from '../../../domain/messaging/chat/chat-message.ts';
import type { Conversation } from '../../../domain/messaging/chat/conversation.ts';
import { ChatInbox } from '../../core/chat/chat-inbox.ts';
import { LocalStorageUtils, storedObject } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { ResponseCache } from '../../core/rest/response-cache.ts';
import { session } from '../../core/session/session.ts';
import { PageCacheSettings } from '../../core/sync/page-cache-settings.ts';
import type { Draft } from './chatdetails-service.ts';

const SUMMARY_SECONDS = 600;
/**
 * Caps a cached page at its latest messages.
 */
const MOST_MESSAGES = 80;

/** Lets lists and rooms show at once, and offline. Socket traffic keeps the entries current, but never creates one. */
@Injectable({ providedIn: 'root' })
export class ChatCache {
  readonly #cache = inject(ResponseCache);
  readonly #me = session.me;
  /**
   * Used until the settings arrive, and kept if they fail or name no frequency.
   */
  #syncFreq = 600;

  constructor() {
    const logger = inject(LoggerService);
    inject(PageCacheSettings)
      .getCacheSettings('MESSAGES')
      .then(({ syncFreq }) => (this.#syncFreq = syncFreq ?? this.#syncFreq))
      .catch((error: unknown) => logger.setLoggerError('ChatCache', 'getCacheSettings', error));
    inject(ChatInbox)
      .changes.pipe(takeUntilDestroyed())
      .subscribe((change) => this.#take(change));
  }

  conversations(): readonly Conversation[] | undefined {
    return this.#cache.get<{ rows: Conversation[] }>(this.#listKey())?.rows;
  }
  storeConversations(rows: readonly Conversation[]): void {
    this.#cache.set(this.#listKey(), { rows }, this.#listKey(), SUMMARY_SECONDS);
  }

  messages(conversationId?: number): MessagePage | undefined {
    return this.#cache.get(String(conversationId));
  }
  storeMessages({ rows, hasMore }: { rows: Readonly<MessagePage['rows']>; hasMore: boolean }): void {
    if (!rows.length) return;
    // Downloaded attachments would stay in memory for as long as the tab.
    this.#cache.clearExpired();
    // Keeps the end of the list, so rows must come oldest first. With 100 rows and hasMore false,
    // the last 80 stay and hasMore turns true, since 20 older ones can still be fetched.
    const kept = { rows: rows.slice(-MOST_MESSAGES), hasMore: hasMore || rows.length > MOST_MESSAGES };
    this.#cache.set(String(rows[0]!.conversation.conversation_id), kept, '', this.#syncFreq);
  }

  /** What was left unsent in a room. Only its text outlasts a reload. */
  draft(room: string): Draft | undefined {
    return this.#cache.get(`${room}/draft`) ?? storedObject(this.#draftKey(room));
  }
  storeDraft(room: string, draft: Draft): void {
    // A room that closes with the session must leave nothing on the device.
    if (session.me !== this.#me) return;
    // Never expires, and holds the attached file as well, which the stored copy below leaves out.
    this.#cache.set(`${room}/draft`, draft, '', Infinity);
    // A draft without text removes the stored one, or old text would return after a reload.
    if (draft.message_text) LocalStorageUtils.storeValue(this.#draftKey(room), { ...draft, file: undefined });
    else LocalStorageUtils.removeValue(this.#draftKey(room));
  }

  /** An attachment's bytes: the cached copy, else a download that is kept. */
  async getMediaFile(url: string): Promise<Blob> {
    const known = this.#cache.get<{ data: Blob }>(url);
    if (known) return known.data;
    const reply = await fetch(url);
    // Thrown before anything is stored, so a failed download is tried again next time.
    if (!reply.ok) throw new Error(`The file is answered with ${reply.status}`);
    const data = await reply.blob();
    this.#cache.set(url, { data }, '', this.#syncFreq);
    return data;
  }

  #draftKey(room: string): string {
    return `${this.#me}/${room}/draft`;
  }
  /**
   * Reads the session's current user on each call, so a list is never found under another person's
   * key.
   */
  #listKey(): string {
    return `${session.me}/conversations`;
  }

  /**
   * Any change can alter the conversation list, but only a message touches a room's page.
   */
  #take(change: ChatChange): void {
    const list = this.conversations();
    if (list) this.storeConversations(conversationsAfter(list, change, session.me));
    if (!isMessage(change)) return;
    const page = this.messages(change.conversation.conversation_id);
    const rows = page && messagesAfter(page.rows, change);
    // If a row lacks its file, the page is left as it was instead of storing an incomplete one.
    if (rows && !rows.some(lacksFile)) this.storeMessages({ ...page, rows });
  }
}
