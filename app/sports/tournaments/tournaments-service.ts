import { inject, Injectable } from '@angular/core';
import { tournament, type Tournament } from '../../../domain/sports/tournaments/tournament.ts';
import { RecordLookups, type EnterpriseOption } from '../../core/records/record-lookups.ts';
import { Collections } from '../../core/rest/collections.ts';

@Injectable({ providedIn: 'root' })
export class TournamentsService {
  readonly #tournaments = inject(Collections).of(tournament);
  readonly #lookups = inject(RecordLookups);

  /** Those whose teams can be entered: the host, then its children. */
  async getEnterprises(hostId = this.#lookups.getSelcetedEnterpriseObj().enterprise_id): Promise<EnterpriseOption[]> {
    const all = await this.#lookups.getChildEnterprises(hostId, '', false);
    return all.toSorted((a, b) => Number(b.ID === hostId) - Number(a.ID === hostId));
  }

  tournamentStatusEdit(change: { is_canceled: true }, id: number): Promise<Tournament> {
    return this.#tournaments.run('cancel', change, id);
  }
}
