import { Component, computed, inject, input, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import type { Group } from '../../../domain/social/groups/group.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { Screen } from '../../core/screen.ts';
import { DropdownMultiselectV2Component } from '../../framework/controls/dropdown-multiselect-v2.component.ts';
import type { PageTitleItem } from '../../framework/header/page-header-items.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { RecordListComponent } from '../../framework/lists/record-list.component.ts';
import { RecordUnreadComponent } from '../../framework/views/record-unread.component.ts';
import { groupAddress } from './group-actions.ts';
import { groupOfRoute } from './group-of-route.ts';
import { GroupsService, subjectOf } from './groups-service.ts';
import { asOption, memberOptions } from './member-options.ts';
import { PeoplePicker } from './people/people-picker.ts';
import { peopleTable, type ListedPerson } from './people/people-table.ts';

const SOURCE = 'GroupsInviteMembersComponent';

/** Invites people of the enterprise into a group: from a table on wide windows, from a drop-down on phones. */
@Component({
  selector: 'app-groups-invite-members',
  imports: [
    DropdownMultiselectV2Component,
    MatButtonModule,
    PageheaderComponent,
    RecordListComponent,
    RecordUnreadComponent,
    TranslatePipe,
  ],
  templateUrl: './invite-members.component.html',
  styleUrls: ['../../framework/views/record-page.scss', './member-choice.scss'],
  host: { class: 'whole-form' },
})
export class GroupsInviteMembersComponent {
  readonly id = input.required<string>();
  readonly #groups = inject(GroupsService);
  readonly #picker = inject(PeoplePicker);
  readonly #router = inject(Router);
  readonly #navigation = inject(PageNavigation);
  readonly #notices = inject(UiUtilsService);
  readonly #refusals = inject(Refusals);
  readonly #logger = inject(LoggerService);
  protected readonly isPhone = inject(Screen).phoneWindow;

  protected readonly candidates = peopleTable;
  protected readonly group = groupOfRoute(this.id, SOURCE);
  protected readonly query = computed(() => [['invitableTo', this.id()] as const]);
  protected readonly users = signal<readonly ListedPerson[]>([]);
  protected readonly selectedOptions = computed(() => this.users().map(asOption));
  protected readonly error = signal('');
  protected readonly disableSubmitBtn = signal(false);
  protected readonly dropDown = memberOptions(
    computed(() =>
      this.isPhone() && this.group.hasValue() && this.group.value().is_manager ? this.query() : undefined,
    ),
    (line) => this.error.set(line),
  );
  protected readonly titles = computed((): PageTitleItem[] => [
    { value: this.group.hasValue() ? this.group.value().group_name : '' },
    { key: '', value: '-' },
    { key: 'COMMON_BUTTONS.BUTTON_INVITE_MEMBERS' },
  ]);

  protected choose(people: readonly object[]): void {
    this.users.set(people as ListedPerson[]);
    this.error.set('');
  }

  protected async browse(group: Group): Promise<void> {
    const target = { group_id: group._id, enterprise_id: group.enterprise.enterprise_id };
    const chosen = await this.#picker.open({ test: 'Group', 0: target, groupName: group.group_name });
    if (chosen) await this.inviteMembers(group, chosen.members);
  }

  protected async inviteMembers(group: Group, picked: readonly number[] = []): Promise<void> {
    if (this.disableSubmitBtn()) return;
    const user_profile_ids = [...new Set([...this.users().map(({ _id }) => _id), ...picked])];
    if (!user_profile_ids.length) return this.error.set('COMMON_VALIDATION_MESSAGES.VALID_ATLEAST_ONE_MEMBER_GROUP');
    const participatedInfoUsers = this.users().flatMap((one) =>
      one.participated_groups_info?.length ? [one._id] : [],
    );
    this.disableSubmitBtn.set(true);
    try {
      this.error.set((await this.#groups.refusalWhenFull(group)) || '');
      if (this.error()) return;
      await this.#groups.inviteMembersGroup(
        { ...subjectOf(group), user_profile_ids, participatedInfoUsers },
        group._id,
      );
      this.#notices.displaytoastMessage('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_INVITE');
      this.#navigation.changeEvent('groups');
      await (this.isPhone()
        ? this.#router.navigateByUrl(groupAddress(group._id, 'mobileview'), { replaceUrl: true })
        : this.leave());
    } catch (error) {
      this.#logger.setLoggerError(SOURCE, this.isPhone() ? 'inviteMembersMobile' : 'inviteMembersWeb', error);
      this.error.set(this.#refusals.explain(error));
    } finally {
      this.disableSubmitBtn.set(false);
    }
  }

  protected leave(): Promise<void> {
    return this.#navigation.returnOr(groupAddress(this.id(), 'view'));
  }
}
