import { inject, Injectable } from '@angular/core';
import { event, type Event } from '../../../domain/events/event.ts';
import { tournament } from '../../../domain/sports/tournaments/tournament.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { Option } from '../../framework/controls/option.ts';

@Injectable({ providedIn: 'root' })
export class TournamentEventsService {
  readonly #collections = inject(Collections);

  /** The default tournament comes first. The platform gets its own alone, since a match names no other's. */
  getTournamentList(_type: 'TOURNAMENT', enterpriseId: number): Promise<Option[]> {
    const query = [
      ['enterprise.enterprise_id', enterpriseId],
      ['only_own', enterpriseId === 0 || undefined],
    ] as const;
    return this.#collections.of(tournament).pick<Option>(query, true);
  }

  /** Another event that holds the facility during this time, if the person may see it. */
  async eventHolding(facilityId: number, from: string, to: string, exceptId?: number): Promise<Event | undefined> {
    const { rows } = await this.#collections.of(event).list(
      [
        ['facility.facility_id', facilityId],
        ['is_canceled', false],
        ['period_from', from],
        ['period_to', to],
      ],
      true,
    );
    return rows.find((one) => one._id !== exceptId && one.end_datetime > from && one.start_datetime < to);
  }
}
