/*
 * Joins the stored messages of ChatRoom with the outbox entries still waiting to be sent into one
 * list of lines, and handles scrolling, search, menus and choosing around it. The room is provided
 * here, so it lives as long as this component, and the composer injects the same instance. A
 * change in the room's signals makes the lines recompute; scrolling feeds back into the room by
 * asking for older messages and clearing the first unread id.
 */
import {
  afterRenderEffect,
  Component,
  computed,
  inject,
  input,
  signal,
  viewChild,
  type ElementRef,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatProgressSpinner } from '@angular/material/progress-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import {
  isFrom,
  MOST_FORWARDED,
  type ChatMessage,
  type MessageStatus,
} from '../../../domain/messaging/chat/chat-message.ts';
import { friendOf, statusOf } from '../../../domain/messaging/chat/conversation.ts';
import { piecesOf, plainText } from '../../../domain/messaging/chat/message-text.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { Outbox, type Waiting } from '../../core/outbox/outbox.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';
import { FoundCountComponent } from '../../framework/table/found-count.component.ts';
import { faceOf } from './chat-labels.ts';
import { ChatMenus } from './chat-menus.ts';
import { ChatRoom } from './chat-room.ts';
import { ChatTimes } from './chat-times.ts';
import { ComposerComponent } from './composer.component.ts';
import { MessageBubbleComponent } from './message-bubble.component.ts';
import { MessageSearchComponent } from './message-search.component.ts';

/**
 * Only a placeholder has a waiting entry, and openMenu picks the sheet by it. A stored message
 * from someone else has no status.
 */
interface Line {
  readonly message: ChatMessage;
  readonly status?: MessageStatus;
  readonly waiting?: Waiting;
}

const AWAY_PX = 200;
/** Older messages are asked for before the top is reached. */
const NEAR_TOP_PX = 400;
const SEPARATOR_MS = 400;
/** After such a pause a sender's messages start a new run. */
const RUN_MS = 10 * 60_000;

/** The chat room: a page of its own on phones, the right column of the web chat page elsewhere. */
@Component({
  selector: 'app-chatdetails',
  imports: [
    FoundCountComponent,
    AvatarComponent,
    ComposerComponent,
    MatButtonModule,
    MatProgressSpinner,
    MessageBubbleComponent,
    MessageSearchComponent,
    TranslatePipe,
  ],
  providers: [ChatMenus, ChatRoom, ChatTimes],
  templateUrl: './chatdetails.component.html',
  styleUrl: './chatdetails.component.scss',
  host: { class: 'fills-page' },
})
export class ChatdetailsComponent {
  readonly #times = inject(ChatTimes);
  readonly #names = inject(LookupNames);
  readonly #online = inject(Outbox).online;
  readonly room = inject(ChatRoom);
  protected readonly menus = inject(ChatMenus);
  protected readonly pages = inject(PageNavigation);

  readonly inWebChat = input(false);

  protected readonly content = viewChild.required<ElementRef<HTMLElement>>('content');
  protected readonly separator = viewChild<ElementRef<HTMLElement>>('separator');
  protected readonly isSearching = signal(false);
  protected readonly scrollToUpFlag = signal(false);

  protected readonly face = computed(() => this.room.conversation() && faceOf(this.room.conversation()!));
  protected readonly role = computed(() =>
    this.#names.lookupLanguageTranslations(friendOf(this.room.conversation()!)?.user_role?.lookup_id),
  );
  /** Why nothing can be written. */
  protected readonly blockStatusMessage = computed(() => {
    // A group decides by its own permission alone; a block or being out of reach matters just in
    // chats between two people. There a block comes first, and its text depends on which side of
    // it the person stands.
    const { group, blocked_user_profile_id: blocked, is_out_of_reach } = this.room.conversation() ?? {};
    if (group) return group.isAllowedToSendMessage ? '' : 'VALIDATION_MESSAGES.2111';
    if (!blocked) return is_out_of_reach ? 'VALIDATION_MESSAGES.2112' : '';
    return blocked.user_profile_id === this.room.me
      ? 'COMMON_VALIDATION_MESSAGES.VALID_YOU_HAVE_BEEN_BLOCKED'
      : 'COMMON_VALIDATION_MESSAGES.VALID_PLEASE_UNBLOCK_TO_MESSAGE';
  });

  protected readonly lines = computed(() => {
    const { me, messages, conversation, waiting, filter } = this.room;
    // Waiting entries follow the stored messages, and are left out while a filter is set.
    const all: Line[] = [
      ...messages().map((message) => ({
        message,
        status: isFrom(message, me) ? statusOf(message._id, conversation()!) : undefined,
      })),
      ...(filter() ? [] : waiting().map((entry) => this.#placeholder(entry))),
    ];
    return all.map((line, i) => {
      const [{ createdAt, created_by, offline_msg_id, _id }, before] = [line.message, all[i - 1]?.message];
      // The first line has no predecessor and so opens a day. That also guards the reads of before
      // further down, which are reached only when a predecessor exists. With RUN_MS at 600000, a
      // sender's messages at 10:00 and 10:10 share a run, while 10:00 and 10:11 do not.
      const isNewDay = !before || this.#times.day(before.createdAt) !== this.#times.day(createdAt);
      return {
        ...line,
        // A placeholder keeps its element when the stored message replaces it.
        key: (line.status && offline_msg_id) || _id,
        day: isNewDay ? this.#times.separator(createdAt) : '',
        startsRun:
          isNewDay ||
          before.created_by?._id !== created_by?._id ||
          Date.parse(createdAt) - Date.parse(before.createdAt) > RUN_MS,
      };
    });
  });

  constructor() {
    // This waits until the separator is rendered and runs again when another element takes its
    // place. With nearest, the area stays still if the separator is already in view.
    afterRenderEffect(() => this.separator()?.nativeElement.scrollIntoView({ block: 'nearest' }));
  }

  /** The area is laid out from the bottom: its position is 0 there, and negative above. */
  protected onScroll(): void {
    const { scrollTop, scrollHeight, clientHeight } = this.content().nativeElement;
    this.scrollToUpFlag.set(-scrollTop > AWAY_PX);
    // The sum is what is left above the view: with 3000 of content, a view of 800 and a position
    // of -1900, 300 remain and older messages are requested.
    if (scrollHeight - clientHeight + scrollTop < NEAR_TOP_PX) void this.room.loadOlderMessages();
    // Positions can be fractions, so anything above -1 counts as the bottom.
    if (scrollTop > -1 && this.room.firstUnreadId())
      setTimeout(() => this.room.firstUnreadId.set(undefined), SEPARATOR_MS);
  }

  protected scrollToBottom(): void {
    this.content().nativeElement.scrollTo({ top: 0 });
  }

  protected clearAdvancedSearch(): void {
    this.isSearching.set(false);
    if (this.room.filter()) void this.room.narrow(undefined);
    this.scrollToBottom();
  }

  protected openMenu({ message, waiting }: Line): void {
    if (!this.room.chosen().length)
      void (waiting ? this.menus.waitingSheet(message) : this.menus.ActionSheetsmes(message));
  }

  protected toggle({ _id }: ChatMessage): void {
    // Past the limit the oldest choice drops out: were it 3, choosing 4 after 1, 2 and 3 would
    // leave 2, 3 and 4.
    this.room.chosen.update((ids) =>
      ids.includes(_id) ? ids.filter((id) => id !== _id) : [...ids, _id].slice(-MOST_FORWARDED),
    );
  }

  #placeholder(waiting: Waiting<object, ChatMessage | undefined>): Line {
    const { id, record, shown, writtenAt } = waiting;
    // The type is only a default: the record is spread after it, so a type of its own wins.
    const written = { message_type: { lookup_name: 'TEXT' }, ...record } as ChatMessage;
    const message = {
      ...written,
      plain_text: plainText(piecesOf(written.message_text)),
      offline_msg_id: id,
      parent_message: shown,
      createdAt: writtenAt,
      created_by: { _id: this.room.me },
    } as ChatMessage;
    // Because lines calls this method, it tracks the connection state too, and placeholders change
    // status as soon as the connection comes or goes.
    return { message, waiting, status: this.#online() ? 'IN-PROCESS' : 'OFFLINE' };
  }
}
