import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { displayStatusOf, isOpenEvent, seatAllowance, seatsGivenUp } from '../../domain/events/event-rules.ts';
import type { EventRegistration } from '../../domain/events/event-registration.ts';
import type { Event, EventPerson, PersonCard } from '../../domain/events/event.ts';
import { feeFor, hasDeclined, isPaidOnline, owesFee } from '../../domain/events/member-rules.ts';
import type { LookupRef } from '../../domain/records/references.ts';
import { amountText } from '../core/amounts.ts';
import { DatesService } from '../core/dates/dates-service.ts';
import { FieldTexts } from '../framework/views/field-texts.ts';

export const fullName = (person: EventPerson | undefined) => (person ? `${person.f_name} ${person.l_name}` : '');

/** Without a picture where only the id is known. */
export const cardOf = ({ user_profile_id: card, f_name, l_name }: EventPerson): PersonCard =>
  typeof card === 'object' ? card : { _id: card, f_name, l_name };

export function pictureOf(person: EventPerson): string | undefined {
  const { user_image_path, user_image_name } = cardOf(person);
  return user_image_path && user_image_name ? `${user_image_path}/${user_image_name}` : undefined;
}

/** How an event reads in lists and on its page. */
@Injectable({ providedIn: 'root' })
export class EventTexts {
  readonly #texts = inject(TranslateService);
  readonly #dates = inject(DatesService);
  readonly #fields = inject(FieldTexts);

  text(key: string, values?: object): string {
    return this.#texts.instant(key, values) as string;
  }
  lookup(code: LookupRef | undefined): string {
    return this.#fields.ofValue(code, 'lookup').text;
  }
  duration(minutes: number): string {
    return this.#fields.ofValue(minutes, 'duration').text;
  }
  status(event: Event, now: Date): string {
    return this.text(`EVENTS.STATUS_${displayStatusOf(event, now)}`);
  }
  fee(event: Event, own?: EventRegistration): string {
    const { amount, currency } = feeFor(event, own);
    if (!amount) return this.text('EVENTS.FREE');
    const fee = `${amountText(amount)} ${currency?.lookup_name ?? ''}`.trim();
    return event.series_id ? this.text('EVENTS.FEE_PER_DATE', { fee }) : fee;
  }
  /** All who have or hold a seat, and of how many: those who have given theirs up still hold it. */
  seats(event: Event): string {
    const held = [
      ['INVITED', event.count_invited_registrations],
      ['WAITING', event.count_requested_registrations],
      ['NOT_COMING', seatsGivenUp(event)],
    ] as const;
    const count = seatAllowance(event);
    return [
      this.text('EVENTS.TAKING_PART', { count: event.count_active_registrations ?? 0 }),
      ...held.flatMap(([key, people]) => (people ? this.text(`EVENTS.SEATS_${key}`, { count: people }) : [])),
      this.text('EVENTS.SEATS', { count }),
    ].join(', ');
  }
  place({ event_location_type: type, address }: Event): string {
    return (type?.lookup_name !== 'ONLINE' && address?.venue) || this.lookup(type);
  }

  /** In the person's time zone, with its code. */
  moment(instant: string | undefined): string {
    const { timeZoneCode } = this.#dates.getLoginUserTimeZoneDateFormat();
    return instant ? `${this.#dates.dbTimezoneFormatWithHours(instant)} ${timeZoneCode}`.trim() : '';
  }
  /** An end on the day of the start is given by its time alone. */
  span({ start_datetime, end_datetime }: Event): string {
    const [start, end] = [this.#dates.dbTimezoneFormatWithHours(start_datetime), this.moment(end_datetime)];
    const day = start.slice(0, start.lastIndexOf(' ') + 1);
    return `${start} – ${end.startsWith(day) ? end.slice(day.length) : end}`;
  }

  /** Whether the fee has come, or is awaited. */
  payment(event: Event, own: EventRegistration): string {
    const { payment, registration_status_field: standing } = own;
    const isDue = payment?.status === 'PAID' || standing === 'is_requested';
    if (!payment || !isDue || !feeFor(event, own).amount) return '';
    const isOver = standing === 'is_canceled';
    return this.text(isOver ? 'EVENTS.CANCELLED_PAID' : `EVENTS.FEE_${payment.status}`);
  }

  /** Where the person stands with the event. */
  standing(event: Event, now: Date): string {
    const own = event.eventRegistrationData;
    if (!own || !(own.check_in_datetime || isOpenEvent(event, now))) return '';
    if (own.check_in_datetime) return this.text(own.check_out_datetime ? 'EVENTS.CHECKED_OUT' : 'EVENTS.CHECKED_IN');
    if (own.registration_status_field === 'is_requested' && isPaidOnline(own) && owesFee(event, own))
      return this.text('EVENTS.OWN_UNPAID');
    if (hasDeclined(own)) return this.text('EVENTS.OWN_SELF_REJECTED');
    return this.text(`EVENTS.OWN_${own.registration_status_field.slice('is_'.length).toUpperCase()}`);
  }
}
