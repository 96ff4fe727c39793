import { Component, computed, inject, input, resource, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { TranslatePipe } from '@ngx-translate/core';
import { groupLimits } from '../../../domain/social/groups/group-limits.ts';
import type { Group } from '../../../domain/social/groups/group.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { DropdownMultiselectV2Component } from '../../framework/controls/dropdown-multiselect-v2.component.ts';
import type { PageTitleItem } from '../../framework/header/page-header-items.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { RecordListComponent } from '../../framework/lists/record-list.component.ts';
import { RecordUnreadComponent } from '../../framework/views/record-unread.component.ts';
import { groupOfRoute } from './group-of-route.ts';
import { GroupsService } from './groups-service.ts';
import { asOption, memberOptions } from './member-options.ts';
import { peopleTable, type ListedPerson } from './people/people-table.ts';
import { PersonActions } from './people/person-actions.ts';

/** Chooses the members whom a group call rings. */
@Component({
  selector: 'app-group-members',
  imports: [
    DropdownMultiselectV2Component,
    MatButtonModule,
    MatCheckboxModule,
    PageheaderComponent,
    RecordListComponent,
    RecordUnreadComponent,
    TranslatePipe,
  ],
  templateUrl: './group-call-invite.component.html',
  styleUrls: ['../../framework/views/record-page.scss', './member-choice.scss'],
  host: { class: 'whole-form' },
})
export class GroupMembersComponent {
  readonly id = input.required<string>();
  readonly #groups = inject(GroupsService);
  readonly #people = inject(PersonActions);
  protected readonly lookups = inject(LookupNames);
  protected readonly names = inject(TextForms);

  protected readonly titles: PageTitleItem[] = [
    { key: 'COMMON_PAGE_TITLES.GROUPS' },
    { key: '', value: '-' },
    { key: 'COMMON_FIELDS.GROUP_CALL_INVITE' },
  ];
  protected readonly members = peopleTable;
  protected readonly group = groupOfRoute(this.id, 'GroupMembersComponent');
  protected readonly query = computed(() => [
    ['groupIds', this.id()] as const,
    ['organizer_id', this.#people.me] as const,
    // Fans take no part in the calls of the enterprise's own group.
    ['membersOnly', (this.group.hasValue() && this.group.value().is_everyone) || undefined] as const,
  ]);
  protected readonly users = signal<readonly ListedPerson[]>([]);
  protected readonly selectedOptions = computed(() => this.users().map(asOption));
  protected readonly error = signal('');
  protected readonly dropDown = memberOptions(this.query, (line) => this.error.set(line));
  /** Besides the caller. */
  protected readonly maxLimit = resource({
    loader: async () => (await this.#groups.limits().catch(() => groupLimits())).maxLimit - 1,
  });
  /** All other members, where one call has room for them. */
  protected readonly everybody = computed(() => {
    const all = this.dropDown.options();
    return !this.dropDown.search() && all.length && all.length <= (this.maxLimit.value() ?? 0) ? all : undefined;
  });

  protected seletedmembers(people: readonly object[]): void {
    this.users.set(people as ListedPerson[]);
    this.error.set('');
  }

  protected startCall(group: Group): void {
    const { length } = this.users();
    if (!length) this.error.set('COMMON_VALIDATION_MESSAGES.VALID_ATLEAST_ONE_MEMBER_GROUP');
    else if (length > (this.maxLimit.value() ?? 0)) this.error.set('GROUPS.CALL_LIMIT');
    else void this.#people.callGroup(group, this.users());
  }
}
