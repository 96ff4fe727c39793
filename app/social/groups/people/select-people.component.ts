/*
 * Runs the dialog in which people are searched and ticked. The injected data decides whether the
 * ticks become an invitation, whether a limit applies and whom #userSearchList() asks for.
 * PeoplePages holds the rows and PeopleSelection the ticks; they are kept apart, so a new search
 * replaces the rows and leaves the ticks alone.
 */
import { Component, DestroyRef, inject } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import type { PeopleReply, PersonRow } from '../../../../domain/social/groups/person-row.ts';
import { Analytics } from '../../../core/analytics.ts';
import { TimeAgoPipe } from '../../../core/dates/time-ago.pipe.ts';
import { UiUtilsService } from '../../../core/notices/ui-utils.ts';
import { SearchbarComponent } from '../../../framework/header/searchbar.component.ts';
import { AvatarComponent } from '../../../framework/table/avatar.component.ts';
import { PeopleEndComponent } from './people-end.component.ts';
import { PeopleListService } from './people-list-service.ts';
import { PeoplePages } from './people-pages.ts';
import type { InvitationChoice, PeopleChoice } from './people-picker.ts';
import { isInvitation, MOST_COORDINATORS, PeopleSelection } from './people-selection.ts';
import { PersonActions } from './person-actions.ts';
import { PersonTexts } from './person-texts.ts';

const LINE_HEIGHT = 40;
const TYPING_PAUSE_MS = 300;

/** The people picker's dialog. */
@Component({
  selector: 'app-select-people',
  imports: [
    AvatarComponent,
    MatButtonModule,
    MatDialogModule,
    PeopleEndComponent,
    SearchbarComponent,
    TimeAgoPipe,
    TranslatePipe,
  ],
  templateUrl: './select-people.component.html',
  styleUrls: ['./person-lines.scss', './select-people.component.scss'],
})
export class SelectPeopleComponent {
  protected readonly data = inject<InvitationChoice | PeopleChoice>(MAT_DIALOG_DATA);
  protected readonly dialog = inject(MatDialogRef);
  protected readonly texts = inject(PersonTexts);
  protected readonly actions = inject(PersonActions);
  readonly #people = inject(PeopleListService);
  readonly #notices = inject(UiUtilsService);
  readonly #translate = inject(TranslateService);
  /**
   * Fixed while the dialog is open, so that its pages do not overlap or leave gaps: a window 800
   * pixels high gives 20 rows.
   */
  readonly #rowsPerPage = Math.floor(window.innerHeight / LINE_HEIGHT);
  #typing?: ReturnType<typeof setTimeout>;

  /**
   * This and the selection read `data`, so they have to stand below it; fields are initialised in
   * order.
   */
  protected readonly isInvitation = isInvitation(this.data);
  protected readonly selection = new PeopleSelection(this.data);
  protected readonly pages = new PeoplePages({
    read: (page, search) => this.#userSearchList(page, search),
    log: ['SelectPeopleComponent', 'userSearchList'],
  });

  constructor() {
    inject(Analytics).trackView('PEOPLE_SEARCH');
    // A search still waiting would otherwise start after the dialog has closed.
    inject(DestroyRef).onDestroy(() => clearTimeout(this.#typing));
  }

  /**
   * Each call cancels the one still waiting, so only the last text of a burst of typing is
   * searched.
   */
  protected peopleSearch(text: string, delay = 0): void {
    clearTimeout(this.#typing);
    // Unchanged text must not reach restart(), which would reload the list. Going from a searched
    // "an" to "ann" and back within the pause therefore reads nothing.
    if (text !== this.pages.searchValue()) this.#typing = setTimeout(() => this.pages.restart(text), delay);
  }
  protected typed({ target }: Event): void {
    this.peopleSearch((target as HTMLInputElement).value.trim(), TYPING_PAUSE_MS);
  }

  protected getSelectedUsers(person: PersonRow, box: HTMLInputElement): void {
    if (!this.selection.toggle(person))
      this.#notices.displayWarningMessage(
        this.#translate.instant('PEOPLE.TOO_MANY_COORDINATORS', { count: MOST_COORDINATORS }) as string,
      );
    // The browser has already flipped the box by now. After a refusal the selection is unchanged,
    // so a binding would see nothing to update and the box has to be set back by hand.
    box.checked = this.selection.has(person);
  }

  #userSearchList(page: number, search: string): Promise<PeopleReply> {
    const { data } = this;
    // Only a group invitation sends `invitableTo`; it ignores `organizer_id` and `filtergroupId`.
    // Event invitations take the common way below.
    if (data.test === 'Group')
      return this.#people.read([
        ['skip', page],
        ['limit', this.#rowsPerPage],
        ['search', search],
        ['invitableTo', data[0].group_id],
      ]);
    const isOfAll = !isInvitation(data) && data.coordinators === 'GroupCoordinators';
    // Only the choice of group coordinators drops the group filter. Other coordinators, tagged
    // people and guests of an event stay within it.
    const groups = isOfAll ? undefined : data.filtergroupId;
    return this.#people.getSearchUsersList(page, this.#rowsPerPage, search, groups, data.organizer_id);
  }
}
