import { inject } from '@angular/core';
import { event, type Event } from '../../../domain/events/event.ts';
import type { FacilityReservation } from '../../../domain/facilities/reservations/reservation.ts';
import { tournamentEvent } from '../../../domain/sports/tournaments/tournament-event.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { Collections } from '../../core/rest/collections.ts';
import { windowZone } from '../../framework/field-groups/time-window.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';

export interface ServedEvent {
  readonly name: string;
  readonly link: string;
  /** In the form's time zone, with its code. */
  readonly start: string;
  readonly end: string;
  readonly address: Event['address'];
}

export async function servedEventOf(context: FormContext<FacilityReservation>): Promise<ServedEvent | undefined> {
  const { event: plain, iot_event: match, $zone } = context.values;
  const [collections, dates] = [inject(Collections), inject(DatesService)];
  if (!plain && !match) return undefined;
  const one = await (plain
    ? collections.of(event).get(plain.event_id)
    : collections.of(tournamentEvent).get(match!.iot_event_id));
  const own = dates.getLoginUserTimeZoneDateFormat();
  const { utcMinutes, utcMinutesSign } = dates.getUTCMinuteAndSign(windowZone(context) ?? own.timeZoneDescription);
  const code = ($zone as { NAME?: string } | undefined)?.NAME?.split(' - ')[0] ?? own.timeZoneCode;
  const shown = (instant: string) =>
    `${dates.convertDateToUserFormat(dates.convertDateToUserTimeZone(instant, utcMinutes, utcMinutesSign), 'HH:mm')} ${code}`;
  return {
    name: plain?.event_name ?? match!.iot_event_name,
    link: plain ? `/events/events/${one._id}/view` : `/tournamentevents/tournamentevents/${one._id}/view`,
    start: shown(one.start_datetime),
    end: shown(one.end_datetime),
    address: one.address as Event['address'],
  };
}
