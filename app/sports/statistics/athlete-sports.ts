import { inject, Injectable } from '@angular/core';
import type { UserProfile } from '../../../domain/admin/users/user-profile.ts';
import type { StarCard } from '../../../domain/sports/teams/squad-member.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { EnterpriseSports } from '../../social/index.ts';

export type Athlete = StarCard & Pick<UserProfile, 'enterprise' | 'sports'>;

@Injectable({ providedIn: 'root' })
export class AthleteSports {
  readonly #sports = inject(EnterpriseSports);
  readonly #lookups = inject(RecordLookups);

  /** The athlete's sports that the enterprise plays, in the athlete's order. */
  async of({ sports = [] }: Pick<Athlete, 'sports'>) {
    const played = await this.#sports.getUserSportslist(this.#lookups.getSelcetedEnterpriseObj().enterprise_id);
    return sports.flatMap(({ sport_id }) => played.filter(({ ID }) => Number(ID) === Number(sport_id)));
  }
}
