import { inject, Injectable } from '@angular/core';
import type { GatewayOrder } from '../../domain/commerce/payment-order.ts';
import type { InviteCandidate, PersonOption } from '../../domain/events/event-people.ts';
import {
  eventRegistration,
  type EventMemberStatus,
  type EventRegistration,
  type FeePayment,
} from '../../domain/events/event-registration.ts';
import { event, type Event } from '../../domain/events/event.ts';
import type { ListReply } from '../../domain/records/list-reply.ts';
import type { NamedPerson } from '../../domain/records/references.ts';
import { AuthService } from '../core/rest/auth-service.ts';
import { Collections } from '../core/rest/collections.ts';
import type { QueryPart } from '../core/rest/query-text.ts';
import type { Option } from '../framework/controls/option.ts';

const TRANSACTIONS = 'api/v1/eventregistrations?Transaction=true';

const about = ({ _id, event_name, enterprise }: Event) => ({ enterprise, event: { event_id: _id, event_name } });

/** The requests of the event pages that the engines don't make by themselves. */
@Injectable({ providedIn: 'root' })
export class EventsService {
  readonly #rest = inject(AuthService);
  readonly #events = inject(Collections).of(event);
  readonly #registrations = inject(Collections).of(eventRegistration);

  /** Never from the cache: others take seats meanwhile. */
  get(id: number | string): Promise<Event> {
    return this.#events.get(id, [], true);
  }

  getOrganizers(enterpriseId: number, groupIds: readonly number[], search = ''): Promise<PersonOption[]> {
    return this.#options('organizers', enterpriseId, search, ['groupIds', groupIds.join()]);
  }
  getOwnerNames(enterpriseId: number, search = ''): Promise<PersonOption[]> {
    return this.getOrganizers(enterpriseId, [], search);
  }
  getCoordinators(enterpriseId: number, groupIds: readonly number[], search = ''): Promise<PersonOption[]> {
    return this.#options('coordinators', enterpriseId, search, ['groupIds', groupIds.join()]);
  }
  getGroupNames(enterpriseId: number, ownerId: number, search = ''): Promise<Option[]> {
    return this.#options('ownergroups', enterpriseId, search, ['owner', ownerId]);
  }
  getInviteMembersList(id: number, query: readonly QueryPart[]): Promise<ListReply<InviteCandidate>> {
    return this.#events.get(id, [['type', 'candidates'], ...query], true) as Promise<never>;
  }

  /** Gives the profile ids of those who had not been invited yet. */
  inviteMembersGroup(to: Event, invitedMembers: readonly NamedPerson[]): Promise<{ invited: number[] }> {
    return this.#registrations.run('invite', { ...about(to), registration_status: 'is_invited', invitedMembers });
  }
  sendRequest(to: Event): Promise<EventRegistration> {
    return this.#registrations.run('request', { ...about(to), registration_status: 'is_requested' });
  }
  cancelEventRequest(eventId: number): Promise<EventRegistration> {
    return this.#registrations.run('withdraw', {}, eventId);
  }
  updatememberstatus(member: EventRegistration, currentStatus: EventMemberStatus): Promise<EventRegistration> {
    return this.#registrations.patch(member._id, { currentStatus, previousStatus: member.registration_status_field });
  }

  /** Pays with a request, or for a registration that exists. An online payment answers with the gateway's order. */
  generateCheckSum(to: Event, payment: Partial<FeePayment>): Promise<Partial<GatewayOrder>> {
    const body = { ...about(to), payment, status: to.eventRegistrationData ? 'ACTIVE' : 'REQUESTED' };
    return this.#rest.write(body.status === 'ACTIVE' ? 'PUT' : 'POST', TRANSACTIONS, body);
  }

  /** Refused when somebody has changed the event since it was read. */
  editstatus({ _id, updatedAt }: Event, extension: object): Promise<Event> {
    return this.#events.run('extend', extension, _id, updatedAt);
  }

  #options<T>(type: string, enterpriseId: number, search: string, more: QueryPart): Promise<T[]> {
    return this.#events.special(type, [['enterprise.enterprise_id', enterpriseId], more, ['search', search]], true);
  }
}
