import { inject, Injectable } from '@angular/core';
import { RecordLookups, type EnterpriseOption } from '../../core/records/record-lookups.ts';

@Injectable({ providedIn: 'root' })
export class TournamentsService {
  readonly #lookups = inject(RecordLookups);

  /** Those whose teams can be entered: the host, then its children. */
  async getEnterprises(hostId = this.#lookups.getSelcetedEnterpriseObj().enterprise_id): Promise<EnterpriseOption[]> {
    const all = await this.#lookups.getChildEnterprises(hostId, '', false);
    return all.toSorted((a, b) => Number(b.ID === hostId) - Number(a.ID === hostId));
  }
}
