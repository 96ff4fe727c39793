/*
 * Shows the people directory and brings it up to date when the page is entered or renewed.
 * PeoplePages holds the rows and calls #read() for each page, which chooses between the plain
 * directory and the narrowed search. Search and group are both parameters of that list, so a
 * change of either reads it anew. The group's name is looked up apart from the rows.
 */
import { Component, computed, inject, input, resource } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { userProfile } from '../../../../domain/admin/users/user-profile.ts';
import type { PeopleReply, PersonRow } from '../../../../domain/social/groups/person-row.ts';
import { ChatOpener } from '../../../core/navigation/chat-opener.ts';
import type { KeptPage } from '../../../core/navigation/route-reuse.ts';
import { TimeAgoPipe } from '../../../core/dates/time-ago.pipe.ts';
import { AuthService } from '../../../core/rest/auth-service.ts';
import { PageheaderComponent } from '../../../framework/header/page-header.component.ts';
import { SearchbarComponent } from '../../../framework/header/searchbar.component.ts';
import { AvatarComponent } from '../../../framework/table/avatar.component.ts';
import { PullToRefreshDirective } from '../../../framework/table/pull-to-refresh.directive.ts';
import { PeopleEndComponent } from './people-end.component.ts';
import { PeopleFilterService } from './people-filter-service.ts';
import { PeopleListService } from './people-list-service.ts';
import { PeoplePages } from './people-pages.ts';
import { PersonActions } from './person-actions.ts';
import { PersonTexts } from './person-texts.ts';

/**
 * Pixels reckoned for one line, used only to estimate how many people a page should hold.
 */
const LINE_HEIGHT = 44;

/** The directory of the enterprise's people. */
@Component({
  selector: 'app-people-list',
  imports: [
    AvatarComponent,
    MatButtonModule,
    PageheaderComponent,
    PeopleEndComponent,
    PullToRefreshDirective,
    RouterLink,
    SearchbarComponent,
    TimeAgoPipe,
    TranslatePipe,
  ],
  templateUrl: './people-list.component.html',
  styleUrls: ['./person-lines.scss', './people-list.component.scss'],
})
export class PeopleListComponent implements KeptPage {
  /** The group filter. It stands in the address, so that it outlasts a reload and a visit to a profile. */
  readonly groupId = input<string>();
  /** Whoever opened the directory to write to somebody gets to the chat by a tap. */
  readonly newChat = input<string>();
  readonly #rest = inject(AuthService);
  readonly #chats = inject(ChatOpener);
  readonly #people = inject(PeopleListService);
  readonly #filters = inject(PeopleFilterService);
  /**
   * Taken once, so that all pages of the list have the same size even if the window is resized: a
   * height of 880 gives 20 rows.
   */
  readonly #rowsPerPage = Math.floor(window.innerHeight / LINE_HEIGHT);
  protected readonly actions = inject(PersonActions);
  protected readonly texts = inject(PersonTexts);

  /**
   * `within` gets the input signal itself, not its present value; otherwise the list would not
   * notice another group in the address.
   */
  protected readonly pages = new PeoplePages({
    read: (page, search) => this.#read(page, search),
    within: this.groupId,
    log: ['PeopleListComponent', 'userList'],
  });
  /**
   * Without a group the params are undefined and nothing is read. A failed read counts as no
   * groups, so only the name is missing and the list works on.
   */
  readonly #groups = resource({ params: this.groupId, loader: () => this.#filters.getGroupsList().catch(() => []) });
  /**
   * Ids are compared as text because the input is text: 7 matches "7". Undefined while the groups
   * load or when none has this id.
   */
  protected readonly groupName = computed(
    () => this.#groups.value()?.find(({ _id }) => String(_id) === this.groupId())?.group_name,
  );

  entered(): void {
    void this.pages.refresh();
  }
  /**
   * Reads again only if a profile was written after the list was last read. Undefined means that
   * there is nothing to wait for.
   */
  renew(): Promise<void> | undefined {
    return this.#rest.lastWrite(userProfile.path) > this.pages.lastRead ? this.pages.refresh() : undefined;
  }

  /**
   * One's own line leads to one's profile even with `newChat` set. Any text but the empty one
   * switches the chat on, "false" included.
   */
  protected addressOf({ user_id }: PersonRow): string {
    return this.newChat() && user_id !== this.actions.me
      ? this.#chats.addressOf(user_id)
      : this.actions.addressOf(user_id);
  }
  /**
   * The callback runs only after a report was sent; restart() without a text then reloads the list
   * under the same search.
   */
  protected openSheet(person: PersonRow): void {
    void this.actions.openSheet(person, () => this.pages.restart());
  }

  /** Only the whole directory shows one's own line. */
  #read(page: number, search: string): Promise<PeopleReply> {
    return search || this.groupId()
      ? this.#people.getSearchUsersList(page, this.#rowsPerPage, search, this.groupId(), this.actions.me)
      : this.#people.getPeopleList(page, this.#rowsPerPage);
  }
}
