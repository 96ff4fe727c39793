import { inject, Injectable } from '@angular/core';
import { showDate } from '../../../domain/dates/date-text.ts';
import { offsetMinutes, offsetText } from '../../../domain/dates/utc-offset.ts';
import { displayStatusOf } from '../../../domain/events/event-rules.ts';
import { nameIn, type PublicEvent, type PublicPlace } from '../../../domain/events/public/public-event.ts';
import { durationOf, minutesToGo, timeToGo } from '../../../domain/events/public/time-spans.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { session } from '../../core/session/session.ts';
import { type Tone, toneOf } from '../../framework/table/record-state.ts';
import { EventTexts } from '../event-texts.ts';

const STATUS_WORDS = { CANCELED: 'Canceled', CLOSED: 'Closed', IN_PROGRESS: 'Started', YET_TO_START: '' } as const;

/** A public event with what the pages show of it. */
export interface ShownEvent extends PublicEvent {
  readonly facilityObj: PublicPlace & { readonly facilityName: string };
  readonly userStartTimeZone: string;
  readonly duration: string;
  /** The time to go, or how the event stands once there is none. */
  readonly togodate: string;
  readonly isUpcoming: boolean;
  /** Of an event that has begun, is over or was cancelled. */
  readonly tone?: Tone;
  /** One of these three picks a list line's layout: it opens the event, names only the place, or names both. */
  readonly eventRegistrationCloseDate?: string;
  readonly facilityName?: { readonly facilityName: string };
  readonly eventObj?: { readonly event_name: string };
}

/** A cancelled event's line leads nowhere, and does not repeat the name of its place. */
function lineOf(event: PublicEvent, event_name: string, facilityName: string) {
  if (!event.is_canceled) return { eventRegistrationCloseDate: event.registration_close_datetime };
  return event_name === facilityName ? { facilityName: { facilityName } } : { eventObj: { event_name } };
}

/** How a public event reads, in the person's language and time zone. */
@Injectable({ providedIn: 'root' })
export class PublicEventTexts {
  readonly #texts = inject(EventTexts);
  readonly #dates = inject(DatesService);

  /** Minutes that the person's zone is ahead of UTC. */
  offset(): number {
    return offsetMinutes(offsetText(this.#dates.getLoginUserTimeZoneDateFormat().timeZoneDescription));
  }

  moment(instant: string, clock: 'h:mm a' | 'h:mm A'): string {
    const { dateFormat, timeZoneCode } = this.#dates.getLoginUserTimeZoneDateFormat();
    const local = this.#dates.addMinutesToDate(instant, this.offset());
    return `${showDate(local, `${dateFormat} ${clock}`)} ${timeZoneCode}`.trim();
  }

  getTogoDateandTime(start: string, otherwise: string, now = new Date()): [text: string, minutes: number] {
    const span = timeToGo(start, now);
    return [span ? this.#texts.text(`PUBLIC_EVENTS.TO_GO_${span.unit}`, span) : otherwise, minutesToGo(start, now)];
  }

  getDurationTime(start: string, end: string): string {
    const span = durationOf(start, end);
    return span ? this.#texts.text(`PUBLIC_EVENTS.${span.count === 1 ? 'ONE_OF_' : ''}${span.unit}`, span) : '';
  }

  shown(event: PublicEvent, now = new Date()): ShownEvent {
    const language = session.language;
    const { start_datetime, end_datetime, facility } = event;
    const standing = displayStatusOf(event, now);
    const word = STATUS_WORDS[standing];
    const status = word && this.#texts.text(`PUBLIC_EVENTS.${word}`);
    const Venue = event.Venue || this.#texts.lookup(event.event_location_type);
    const place = facility.facilityObj;
    const event_name = nameIn(language, event.name, event.event_name);
    const facilityName = nameIn(language, place.name, place.facility_name);
    return {
      ...event,
      ...lineOf(event, event_name, facilityName),
      Venue,
      event_name,
      facilityObj: { ...place, facilityName },
      userStartTimeZone: this.moment(start_datetime, 'h:mm a'),
      duration: this.getDurationTime(start_datetime, end_datetime),
      togodate: event.is_canceled ? status : this.getTogoDateandTime(start_datetime, status, now)[0],
      isUpcoming: !word,
      tone: word ? toneOf(standing) : undefined,
    };
  }
}
