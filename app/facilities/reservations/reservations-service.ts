import { inject, Injectable } from '@angular/core';
import { reservation, type FacilityReservation } from '../../../domain/facilities/reservations/reservation.ts';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { QueryPart } from '../../core/rest/query-text.ts';

type Booking = Partial<FacilityReservation>;

/** Reservations, for pages that act on them from elsewhere. The server stamps the times of checking in and out. */
@Injectable({ providedIn: 'root' })
export class ReservationsService {
  readonly #reservations = inject(Collections).of(reservation);

  get(id: number): Promise<FacilityReservation> {
    return this.#reservations.get(id, [], true);
  }
  /** What is booked in one facility, whatever its status. */
  getQRScannerReservation(
    enterpriseId: number,
    facilityId: number,
    more: readonly QueryPart[] = [],
  ): Promise<ListReply<FacilityReservation>> {
    const own: QueryPart[] = [
      ['enterprise.enterprise_id', enterpriseId],
      ['facility.facility_id', facilityId],
    ];
    const others = more.filter(([key]) => own.every(([name]) => name !== key));
    return this.#reservations.list([...own, ...others], true);
  }

  create(record: Booking): Promise<FacilityReservation> {
    return this.#reservations.create(record);
  }
  rebookFacility(copy: Booking): Promise<FacilityReservation> {
    return this.create(copy);
  }
  update(record: Booking, id: number): Promise<FacilityReservation> {
    return this.#reservations.update(id, record);
  }
  extendFacility(record: Booking, id: number): Promise<FacilityReservation> {
    return this.#reservations.run('extend', record, id);
  }

  recodeCancelApi(id: number, reason_cancel: LookupRef): Promise<FacilityReservation> {
    return this.#reservations.patch(id, { status: 'CANCELLED', reason_cancel });
  }
  checkInApi(id: number): Promise<FacilityReservation> {
    return this.#reservations.patch(id, { status: 'CHECKED_IN' });
  }
  checkOutApi(id: number): Promise<FacilityReservation> {
    return this.#reservations.patch(id, { status: 'CLOSED' });
  }
  recodeDeleteApi(id: number): Promise<unknown> {
    return this.#reservations.remove(id);
  }
}
