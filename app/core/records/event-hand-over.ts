import { Injectable } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

/** ACTIVE accepts an invitation, REQUESTED asks for a place. */
export type EventWish = { readonly status: 'ACTIVE' | 'REQUESTED' } | '';

/** Lets another area open an event's page with something to do there. */
@Injectable({ providedIn: 'root' })
export class EventHandOver {
  readonly #wish = new BehaviorSubject<EventWish>('');
  readonly currentEvent = this.#wish.asObservable();

  changeEvent(wish: EventWish): void {
    this.#wish.next(wish);
  }

  /** A wish is used once. */
  take(): EventWish {
    const wish = this.#wish.value;
    this.changeEvent('');
    return wish;
  }
}
