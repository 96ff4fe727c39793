import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import type { Event, EventAddress, EventPerson } from '../../domain/events/event.ts';
import { mapQueryOf } from '../../domain/events/live/live-event.ts';
import { appConfig } from '../core/environment.ts';
import { TextForms } from '../core/texts/text-forms.ts';
import { Locator } from '../facilities/index.ts';

const CALLS = 'call/';

/** A room of the app's own calls, named after the event. Anyone who knows the name may enter, so its end is random. */
export function onlineAddressOf(name: string): string {
  const words = name.toLowerCase().match(/[a-z\d]+/g) ?? ['event'];
  const key = [...crypto.getRandomValues(new Uint32Array(3))].map((part) => part.toString(36)).join('');
  return `${appConfig.domainUrl}${CALLS}${words.join('-').slice(0, 60)}-${key}`;
}
export const isOwnOnlineAddress = (url: string) => url.startsWith(appConfig.domainUrl + CALLS);

function placeText({ address_line1: line = '', city, state, country, ZIP }: EventAddress): string {
  const street = line?.includes('# ') ? line.slice(line.indexOf('#') + 1) : line;
  const parts = [street?.trim(), city, state?.state_name, country?.lookup_name?.replaceAll('_', ' ')];
  return `${parts.filter(Boolean).join(', ')} ${ZIP ?? ''}`.trim();
}

/** Where somebody lives, for those who are told more than the town. */
export const addressesOf = ({ user_profile_id: card }: EventPerson) =>
  (typeof card === 'object' && card.address?.filter((one) => one.primary && one.address_line1)) || [];

export const canLocate = ({ event_location_type, facility, address }: Event) =>
  event_location_type?.lookup_name !== 'ONLINE' && !!(facility || address?.address_line1 || address?.city);

/** Opens where an event takes place, and where a member lives. */
@Injectable({ providedIn: 'root' })
export class EventPlaces {
  readonly #forms = inject(TextForms);
  readonly #router = inject(Router);
  readonly #locator = inject(Locator);

  async singlelocate({ facility, address }: Event): Promise<void> {
    if (facility) await this.#locator.locate(facility.facility_id);
    else this.#show(mapQueryOf(address ?? {}));
  }

  locateUser(person: EventPerson): void {
    for (const address of addressesOf(person)) this.#show(placeText(address));
  }

  async join({ event_url: url = '' }: Event): Promise<void> {
    if (isOwnOnlineAddress(url)) await this.#router.navigateByUrl(url.slice(appConfig.domainUrl.length - 1));
    else window.open(url, '_blank', 'noopener');
  }

  #show(place: string): void {
    window.open(...this.#forms.getLocationMapUrl(place), 'noopener');
  }
}
