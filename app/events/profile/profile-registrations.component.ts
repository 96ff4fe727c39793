import { Component, computed, inject, input } from '@angular/core';
import { eventRegistration, type EventRegistration } from '../../../domain/events/event-registration.ts';
import { MyProfileService } from '../../core/users/my-profile-service.ts';
import type { ProfileListData } from '../../core/users/profile-lists.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { RecordListComponent } from '../../framework/lists/record-list.component.ts';
import { EventTexts } from '../event-texts.ts';

const registrationsOf = (profileId: number) =>
  kind(eventRegistration, {
    title: 'COMMON_PAGE_TITLES.EVENT_REGISTRATIONS',
    base: '/events/events',
    logAs: 'ProfileRegistrationsComponent',
    fields: {},
    actions: {
      OPEN: {
        only: 'tap',
        right: 'VIEW',
        label: 'COMMON_BUTTONS.BUTTON_VIEW',
        icon: 'eye',
        go: ({ event }) => `/events/events/${event.event_id}/view`,
      },
    },
    list: {
      columns: 'getProfileEventsColumnHeaders',
      cells: {
        'eventdata.start_datetime': ({ eventdata }) => inject(EventTexts).moment(eventdata?.start_datetime),
        'eventdata.duration': ({ eventdata }) => inject(EventTexts).duration(eventdata?.duration ?? 0),
      },
      lines: ['event.event_name', 'eventdata.start_datetime', ['eventdata.address.venue', 'eventdata.duration']],
      empty: 'MY_PROFILE.NO_REGISTRATIONS',
      fetch: () => inject(MyProfileService).viewEventRegData<EventRegistration>(profileId),
    },
  });

/** A person's active registrations, as a section of their profile. */
@Component({
  selector: 'app-profile-registrations',
  imports: [RecordListComponent],
  template: `<app-record-list [kind]="registrations()" [toolbar]="false" />`,
})
export class ProfileRegistrationsComponent {
  readonly data = input.required<ProfileListData>();
  protected readonly registrations = computed(() => registrationsOf(this.data().userId));
}
