/*
 * Shows the app's record list for groups inside a profile, without a toolbar and narrowed to the
 * person in `data`.
 */
import { Component, computed, input } from '@angular/core';
import type { ProfileListData } from '../../core/users/profile-lists.ts';
import { RecordListComponent } from '../../framework/lists/record-list.component.ts';
import { ownGroups } from './groups.ts';

/** A person's groups, as a section of their profile. */
@Component({
  selector: 'app-profile-groups',
  imports: [RecordListComponent],
  template: `<app-record-list [kind]="groups" [query]="query()" [toolbar]="false" />`,
})
export class ProfileGroupsComponent {
  readonly data = input.required<ProfileListData>();
  protected readonly groups = ownGroups;
  /**
   * Follows `data`: for user 7 the list gets `[['myProfile', 7]]`, and a new person gives a new
   * query.
   */
  protected readonly query = computed(() => [['myProfile', this.data().userId]] as const);
}
