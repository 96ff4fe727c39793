import { Component, computed, input } from '@angular/core';
import type { ProfileListData } from '../../core/users/profile-lists.ts';
import { mount } from '../../framework/kinds/mount.ts';
import { RecordListComponent } from '../../framework/lists/record-list.component.ts';
import { events } from '../events.ts';

const withoutTabs = mount(events, { base: events.base, paths: events.paths, list: { tabs: [] } });

/** A person's events, as a section of their profile. */
@Component({
  selector: 'app-profile-events',
  imports: [RecordListComponent],
  template: `<app-record-list [kind]="events" [query]="query()" [toolbar]="false" />`,
})
export class ProfileEventsComponent {
  readonly data = input.required<ProfileListData>();
  protected readonly events = withoutTabs;
  protected readonly query = computed(() => [['myProfile', this.data().userId]] as const);
}
