/*
 * Lists the person's conversations and opens the one that is picked. ConversationList, provided
 * here, loads the rows and keeps them current, while this class adds the face of each, passes
 * searches on and offers the ways to start a chat. Opening goes through ChatdetailsService first
 * and ChatOpener second.
 */
import { Component, computed, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import type { Conversation } from '../../../domain/messaging/chat/conversation.ts';
import { ChatInbox } from '../../core/chat/chat-inbox.ts';
import { ActionSheet } from '../../core/dialogs/action-sheet.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { ChatOpener } from '../../core/navigation/chat-opener.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { Screen } from '../../core/screen.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { SearchbarComponent } from '../../framework/header/searchbar.component.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';
import { NearViewDirective } from '../../framework/table/near-view.directive.ts';
import { PullToRefreshDirective } from '../../framework/table/pull-to-refresh.directive.ts';
import { FoundCountComponent } from '../../framework/table/found-count.component.ts';
import { faceOf } from './chat-labels.ts';
import { ChatTimes } from './chat-times.ts';
import { ChatdetailsService } from './chatdetails-service.ts';
import { ConversationLineComponent } from './conversation-line.component.ts';
import { ConversationList } from './conversation-list.ts';
import { MessageFiles } from './message-files.ts';

/**
 * The page is the key for the rights check, and the url is where the sheet's entry leads. The
 * table is filtered once, when the component is created, so the offer stays fixed for that
 * instance.
 */
const NEW_CHAT = [
  { page: 'PEOPLE', text: 'COMMON_PAGE_TITLES.USERS', icon: 'user', url: '/people/list?newChat=true' },
  { page: 'GROUP', text: 'COMMON_PAGE_TITLES.GROUPS', icon: 'users', url: '/groups/groups/newchat' },
] as const;

/** The conversations: a page of its own on narrow windows, else the left column of the web chat page. */
@Component({
  selector: 'app-chatsummary',
  imports: [
    FoundCountComponent,
    AvatarComponent,
    ConversationLineComponent,
    MatButtonModule,
    NearViewDirective,
    PullToRefreshDirective,
    SearchbarComponent,
    TranslatePipe,
  ],
  providers: [ChatTimes, ConversationList],
  templateUrl: './chatsummary.component.html',
  styleUrl: './chatsummary.component.scss',
  host: { '[class.column]': 'inWebChat()' },
})
export class ChatsummaryComponent {
  readonly #service = inject(ChatdetailsService);
  readonly #opener = inject(ChatOpener);
  readonly #router = inject(Router);
  readonly #rights = inject(RightsService);
  readonly #sheet = inject(ActionSheet);
  readonly #files = inject(MessageFiles);
  readonly #media = inject(MediaUrls);
  protected readonly list = inject(ConversationList);

  readonly inWebChat = input<boolean>();
  /** The room that is open beside the list. */
  readonly activeRoom = input<string>();

  /** Where a new chat may start; nowhere for fans. */
  readonly newChats = NEW_CHAT.filter(({ page }) => this.#rights.can(page, 'VIEW'));
  /**
   * Each face is derived once per change of the list, not at every render of the template.
   */
  protected readonly rows = computed(() => this.list.rows().map((one) => ({ one, face: faceOf(one) })));

  constructor() {
    void inject(ChatInbox).refresh();
    // A missing text has to become a string: passed on as undefined, it would select the default
    // parameter of listMsgConversations and repeat the current search. The subscription ends with
    // the component.
    inject(Screen)
      .mobileGlobalSearch.pipe(takeUntilDestroyed())
      .subscribe((text) => void this.list.listMsgConversations(text ?? ''));
  }

  protected chatDetails(one: Conversation): void {
    LocalStorageUtils.removeValue(storageKeysEnum.CHAT_SUMMARY_PAGE);
    // The conversation is handed to the service before the opener is called. Keep that order,
    // because the opener receives nothing but an id.
    this.#service.changeMessage(one);
    const { id } = faceOf(one);
    // faceOf gives a single id for both kinds of chat, so the group field has to decide whether it
    // is read as a group's or a person's.
    void (one.group ? this.#opener.withGroup(id) : this.#opener.withPerson(id));
  }

  protected enlarge(picture: string, title: string): void {
    void this.#files.photoview({ url: this.#media.imageManipulation(picture), title });
  }

  protected actionSheet(): Promise<void> {
    // Navigation waits until an entry is picked, as each handler keeps the url of its own entry.
    return this.#sheet.present(
      this.newChats.map(({ text, icon, url }) => ({ text, icon, handler: () => this.#router.navigateByUrl(url) })),
    );
  }
}
