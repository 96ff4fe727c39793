import { inject, Injectable } from '@angular/core';
import type { StoredAttribute } from '../../../domain/admin/tenants/enterprise.ts';
import type { EventRegistration } from '../../../domain/events/event-registration.ts';
import { event, type Event } from '../../../domain/events/event.ts';
import { BEACON_MESSAGES_FILE, type BeaconMessage } from '../../../domain/facilities/visitors/beacon-messages.ts';
import { visitorHistory, type VisitorHistory } from '../../../domain/facilities/visitors/visitor-history.ts';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { Collections } from '../../core/rest/collections.ts';
import { session } from '../../core/session/session.ts';

/** What the Bluetooth screen reads and writes. */
@Injectable({ providedIn: 'root' })
export class BluetoothScreenService {
  readonly #rest = inject(AuthService);
  readonly #events = inject(Collections).of(event);
  readonly #histories = inject(Collections).of(visitorHistory);

  /** The beacons that the enterprise has entered, and those of its own in the file that is packaged with the app. */
  async getBeaconsList(enterpriseId: number): Promise<BeaconMessage[]> {
    const [entered, packaged] = await Promise.all([
      this.#rest.read<BeaconMessage[]>(`api/v1/bluetoothscreen/${enterpriseId}`, { fresh: true }),
      fetch(`assets/${BEACON_MESSAGES_FILE}`).then((reply) => reply.json() as Promise<BeaconMessage[]>),
    ]);
    return [entered, packaged].flat().filter((one) => one.enterprise?.enterprise_id === enterpriseId);
  }

  getKioskId(facilityId: number): Promise<StoredAttribute> {
    return this.#rest.read(`api/v1/facilitytypeattributes/${facilityId}`);
  }
  /** Without an `event` when the person is registered for none. */
  getEventReg(profileId: number): Promise<Partial<EventRegistration>> {
    return this.#rest.read(`api/v1/eventregistrations/${profileId}?type=nearest`, { fresh: true });
  }
  getEvents(eventId: number): Promise<Event> {
    return this.#events.get(eventId);
  }
  getVisitorsHistory(profileId: number, enterpriseId?: number): Promise<ListReply<VisitorHistory>> {
    return this.#histories.list(
      [
        ['visitor.user_profile_id', profileId],
        ['enterprise.enterprise_id', enterpriseId],
      ],
      true,
    );
  }
  create(record: Partial<VisitorHistory>): Promise<VisitorHistory> {
    return this.#histories.create(record);
  }
  /** The server appends the visits. */
  update(record: Partial<VisitorHistory>, id: number): Promise<VisitorHistory> {
    return this.#histories.update(id, record);
  }

  /** Logs the signed-in person's visit. Their first one counts only when they are registered for an event. */
  async logVisit({ beacon_id, beacon_name, facility, facilityId, enterprise }: BeaconMessage): Promise<void> {
    const { user_profile_id, f_name, l_name } = session.user!;
    const [history, kiosk] = await Promise.all([
      this.getVisitorsHistory(user_profile_id, enterprise.enterprise_id),
      this.getKioskId(facilityId._id),
    ]);
    const visitor_activities = [
      {
        beacon: { beacon_id, beacon_name },
        facility: { facility_id: facility._id, facility_name: facility.facility_name },
        kiosk_id: kiosk.attribute_values[0]?.toString(),
      },
    ];
    const [known] = history.rows;
    if (known) return void (await this.update({ visitor_activities }, known._id));
    const { event: registered } = await this.getEventReg(user_profile_id);
    if (!registered) return;
    const { address } = await this.getEvents(registered.event_id);
    await this.create({
      enterprise,
      visitor: { user_profile_id, f_name, l_name },
      visitor_activities,
      event: { ...registered, venue_details: address?.venue },
    });
  }
}
