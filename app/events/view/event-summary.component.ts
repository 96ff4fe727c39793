import { Component, computed, inject, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { profilePageOf } from '../../../domain/admin/users/managing-people.ts';
import {
  displayStatusOf,
  fullText,
  isOnline,
  isOpenEvent,
  seatsLeft,
  takesRegistrations,
} from '../../../domain/events/event-rules.ts';
import type { Event } from '../../../domain/events/event.ts';
import type { Actor } from '../../../domain/records/actor.ts';
import { WholeDatesPipe } from '../../core/dates/whole-dates.pipe.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { ZoomableDirective } from '../../framework/files/zoomable.directive.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';
import { toneOf } from '../../framework/table/record-state.ts';
import { cardOf, EventTexts, fullName, pictureOf } from '../event-texts.ts';

interface Fact {
  readonly icon: string;
  readonly label: string;
  readonly text: string;
  readonly detail?: string;
}

/** What one wants to know of an event at a glance; its buttons are the page's. */
@Component({
  selector: 'app-event-summary',
  imports: [AvatarComponent, RouterLink, TranslatePipe, WholeDatesPipe, ZoomableDirective],
  templateUrl: './event-summary.component.html',
  styleUrl: './event-summary.component.scss',
})
export class EventSummaryComponent {
  readonly event = input.required<Event>();
  readonly now = input.required<Date>();
  readonly reader = input.required<Pick<Actor, 'me' | 'role'>>();
  protected readonly texts = inject(EventTexts);
  readonly #media = inject(MediaUrls);

  protected readonly tone = computed(() => toneOf(displayStatusOf(this.event(), this.now())));
  protected readonly picture = computed(() => {
    const { event_image_path: folder, event_image_name: file } = this.event();
    return folder && file ? this.#media.imageManipulation(folder, file) : undefined;
  });
  protected readonly owner = computed(() => {
    const { organizer } = this.event();
    const card = cardOf(organizer);
    return {
      name: fullName(organizer),
      picture: pictureOf(organizer),
      page: profilePageOf(card, this.reader()),
    };
  });
  protected readonly facts = computed((): Fact[] => {
    const [event, now, { texts }] = [this.event(), this.now(), this];
    const { address, reason_extend, eventRegistrationData: own } = event;
    const isOpen = isOpenEvent(event, now);
    const seats = seatsLeft(event);
    // Invitations hold a seat, so a full event isn't full for who is invited.
    const saysSeats = isOpen && (seats > 0 || own?.registration_status_field !== 'is_invited');
    const extended = reason_extend && texts.text('EVENTS.EXTENDED', { reason: texts.lookup(reason_extend) });
    const close = texts.text(takesRegistrations(event, now) ? 'EVENTS.REGISTER_UNTIL' : 'EVENTS.REGISTRATION_CLOSED', {
      date: texts.moment(event.registration_close_datetime),
    });
    return [
      {
        icon: 'clock',
        label: 'EVENTS.WHEN',
        text: texts.span(event),
        detail: [texts.duration(event.duration), extended].filter(Boolean).join(' · '),
      },
      {
        icon: isOnline(event) ? 'video' : 'location-dot',
        label: 'EVENTS.WHERE',
        text: texts.place(event),
        detail: isOnline(event)
          ? (event.event_url ?? texts.text('EVENTS.URL_FOLLOWS'))
          : [address?.address_line1, address?.city].filter(Boolean).join(', '),
      },
      {
        icon: 'users',
        label: 'EVENTS.REGISTRATIONS',
        text: texts.seats(event),
        detail: saysSeats ? texts.text(seats ? 'EVENTS.SEATS_LEFT' : fullText(event), { count: seats }) : '',
      },
      {
        icon: 'ticket',
        label: 'EVENTS.REGISTRATION_FEE',
        text: [texts.fee(event, own), own && texts.payment(event, own)].filter(Boolean).join(' · '),
        detail: isOpen ? close : '',
      },
    ];
  });
}
