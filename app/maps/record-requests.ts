/*
 * Turns a request name left in local storage into work on a reservation, an event or a person. The
 * caller first takes the waiting name and then has it answered, which checks access and runs the
 * matching entry: opening a page, reaching a person, or performing an action that the record
 * itself offers. Ids come from local storage while the request runs, so the keys must still be in
 * place then. Once an action has been performed, a stored counter goes up.
 */
import { inject, Injectable, Injector } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { reservation } from '../../domain/facilities/reservations/reservation.ts';
import type { PageRequest } from '../../domain/maps/action-bar.ts';
import { mapKeys as keys } from '../../domain/maps/map-keys.ts';
import type { PopupRecord } from '../../domain/maps/popup-record.ts';
import type { NamedPerson, StoredRecord } from '../../domain/records/references.ts';
import { LocalStorageUtils, stored, storedObject } from '../core/local-storage.ts';
import { UiUtilsService } from '../core/notices/ui-utils.ts';
import { Collections } from '../core/rest/collections.ts';
import { Refusals } from '../core/rest/refusals.ts';
import { AccountGate } from '../core/rights/account-gate.ts';
import { RightsService } from '../core/rights/rights-service.ts';
import { loadEvents } from '../events/index.ts';
import { loadReservations } from '../facilities/index.ts';
import { RecordActions } from '../framework/actions/record-actions.ts';
import type { AnyKind } from '../framework/kinds/kind.ts';
import { PageContexts } from '../framework/kinds/page-context.ts';
import { PersonActions } from '../social/index.ts';
import { MapInputs } from './map-inputs.ts';

const RESERVATIONS = '/facilityreservations/reservations';

const idUnder = (key: string) => Number(stored(key));
const recordId = () => idUnder(keys.FACILITY_RESERVATION_ID);
const eventId = () => idUnder(keys.EVENT_RESERVATION_ID);

/** Carries out what the popup's action bar asks for, by the same actions, rules and dialogs as the records' own pages. */
@Injectable()
export class RecordRequests {
  readonly #injector = inject(Injector);
  readonly #router = inject(Router);
  readonly #route = inject(ActivatedRoute);
  readonly #contexts = inject(PageContexts);
  readonly #collections = inject(Collections);
  readonly #people = inject(PersonActions);
  readonly #notices = inject(UiUtilsService);
  readonly #refusals = inject(Refusals);
  readonly #rights = inject(RightsService);
  readonly #gate = inject(AccountGate);
  readonly #inputs = inject(MapInputs);

  /**
   * Functions rather than ready values, so that each id is read when its request is answered and
   * not when the service is created.
   */
  readonly #requests: Readonly<Record<PageRequest, () => Promise<unknown>>> = {
    facilityreservationcreate: () =>
      this.#open(`/facilities/${recordId()}/facilityreservations/facilityreservation-create`),
    facilityreservationupdate: () => this.#open(`${RESERVATIONS}/${recordId()}/edit`),
    facilityreservationextend: () => this.#open(`${RESERVATIONS}/${idUnder(keys.FLEET_RESERVATION_ID)}/extend`),
    facilityreservationcheckin: () => this.#act(loadReservations(), recordId(), 'CHECKIN'),
    facilityreservationcheckout: () => this.#act(loadReservations(), recordId(), 'CHECKOUT'),
    facilityreservationcancel: () => this.#act(loadReservations(), recordId(), 'CANCELLED'),
    eventcreate: () => this.#open(`/events/events/create?facilityId=${recordId()}`),
    eventupdate: () =>
      this.#open(`/events/events/${storedObject<PopupRecord>(keys.FACILITY_INFO)?.event?.event_id}/edit`),
    eventscheckin: () => this.#attend('CHECKIN'),
    eventcheckout: () => this.#attend('CHECKOUT'),
    eventextend: () => this.#act(loadEvents(), eventId(), 'EXTEND'),
    eventcancel: () => this.#act(loadEvents(), eventId(), 'CANCELLED'),
    send_request: () => this.#act(loadEvents(), eventId(), 'REQUEST', 'PAID_REQUEST'),
    event_invite_members: () => this.#act(loadEvents(), eventId(), 'INVITE'),
    messages: () => this.#reach('chat'),
    call: () => this.#reach('call'),
  };

  /** The request that is waiting, which is answered once. Other pages keep their own names under the same key. */
  take(): PageRequest | undefined {
    const name = stored(keys.PAGE_NAME) ?? '';
    // Asks for own keys, so that an inherited name such as toString is no request. A name that
    // isn't in the table stays in storage for its own reader.
    if (!Object.hasOwn(this.#requests, name)) return undefined;
    LocalStorageUtils.removeValue(keys.PAGE_NAME);
    return name as PageRequest;
  }

  async answer(request: PageRequest): Promise<void> {
    // A truthy result means that access is denied: the popup is shown and the request is dropped.
    if (this.#rights.validateAccess()) return void (await this.#gate.accessDeniedPopup());
    try {
      await this.#requests[request]();
    } catch (error) {
      this.#refusals.show(error);
      // Thrown on after it has been shown, so that the caller also learns of the failure.
      throw error;
    }
  }

  #open(address: string): Promise<boolean> {
    // Must come before the navigation, which leaves the map.
    this.#inputs.keepFloor();
    return this.#router.navigateByUrl(address);
  }

  async #reach(tool: 'chat' | 'call'): Promise<unknown> {
    const holder = storedObject<NamedPerson>(keys.ASKED_PERSON);
    // The person's id is stored as user_profile_id; the actions get it as a numeric user_id.
    const person = holder && { ...holder, user_id: Number(holder.user_profile_id) };
    // Nobody stored, or a person for whom the tool isn't offered, ends in the warning.
    return person && this.#people.offers(tool, person) ? this.#people[tool](person) : this.#refuse();
  }

  /** The marker shows the state of the room's reservation, so that follows the person into and out of the event. */
  async #attend(action: 'CHECKIN' | 'CHECKOUT'): Promise<void> {
    const id = eventId();
    const { rows } = await this.#collections.of(reservation).list([['event.event_id', id]], true);
    // Every offer is looked up before one is performed, so a change to the event can't alter what
    // its reservations offer. The results keep their order, with the event first.
    const offers = await Promise.all([
      this.#offer(loadEvents(), id, [action]),
      ...rows.map(({ _id }) => this.#offer(loadReservations(), _id, [action])),
    ]);
    if (!offers.some(Boolean)) this.#refuse();
    // Records without an offer are skipped: with an event that offers nothing and one reservation
    // that does, only the reservation is acted on. The first action that changes nothing, such as
    // one that was called off, stops the rest.
    for (const perform of offers) if (perform && !(await perform())) return;
  }

  async #act(loading: Promise<AnyKind>, id: number, ...names: string[]): Promise<void> {
    const perform = await this.#offer(loading, id, names);
    if (perform) return void (await perform());
    this.#refuse();
    // The popup asked for something that the record doesn't offer, so its picture may be out of
    // date. A performed action redraws by itself.
    redrawMap();
  }

  /** The first of the named actions that the record offers. Performing it is true when that has changed the record. */
  async #offer(loading: Promise<AnyKind>, id: number, names: string[]) {
    const kind = await loading;
    const record = await this.#collections.of<StoredRecord>(kind.core).get(id, [], true);
    // A new instance for each lookup, since attach ties it to one record's context and flag, and
    // several lookups run side by side.
    const actions = Injector.create({ parent: this.#injector, providers: [RecordActions] }).get(RecordActions);
    let isChanged = false;
    actions.attach({ context: () => this.#contexts.of(kind, this.#route), changed: () => (isChanged = true) });
    // The record's own order decides, not that of the names: for REQUEST and PAID_REQUEST,
    // whichever is offered first is taken.
    const offer = actions.offered('view', record).find(({ name }) => names.includes(name));
    if (!offer) return undefined;
    return async () => {
      // The step that follows is replaced in a copy, so the offer itself stays as it was found.
      await actions.perform({ ...offer, steps: { ...offer.steps, after: offer.steps.go ? 'stay' : 'reload' } }, record);
      redrawMap();
      // Read after the action has finished, when the changed callback may have set it.
      return isChanged;
    };
  }

  #refuse(): void {
    this.#notices.displayWarningMessage('MAP_SCREEN.NOT_POSSIBLE');
  }
}

function redrawMap(): void {
  // Counting up gives a new value each time, from nothing to 1 and then 2, so that a repeated
  // change can still be told from the last.
  LocalStorageUtils.storeValue(keys.RECORDS_CHANGED, Number(stored(keys.RECORDS_CHANGED) ?? 0) + 1);
}
