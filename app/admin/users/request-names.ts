import { inject, Injectable } from '@angular/core';
import type { ShownUserTypeRegistration } from '../../../domain/admin/users/user-type-registration.ts';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { session } from '../../core/session/session.ts';
import { SportNames } from '../../social/index.ts';

type TypeNames = Partial<Record<number, { user_type_display_name: string }>>;
interface PlayedSport {
  readonly _id: number;
  readonly sport: { readonly display_name: string };
}

/** What the selected enterprise calls its user types and sports, in the person's language. */
@Injectable({ providedIn: 'root' })
export class RequestNames {
  readonly #files = inject(PublishedFiles);
  readonly #names = inject(SportNames);
  #types: TypeNames = {};
  #sports: readonly PlayedSport[] = [];

  /** A file that can't be read is logged, and leaves its names empty. */
  async load(): Promise<void> {
    const enterpriseId = session.selectedEnterpriseId;
    [this.#types, this.#sports] = await Promise.all([
      this.#files.getDynamicJson<TypeNames>(enterpriseId, 'user_types', 'view'),
      this.#files.getDynamicJsonByPath<PlayedSport[]>(`assets/enterprises/${enterpriseId}/sports/`, 'sports.json'),
    ]);
  }

  typeOf({ user_type_id = 0 }: { readonly user_type_id?: number }): string {
    return this.#types[user_type_id]?.user_type_display_name ?? '';
  }

  /** The person's sports, with those that the request adds once it is approved. */
  sportsOf({ user_profile_id, sports = [] }: Pick<ShownUserTypeRegistration, 'user_profile_id' | 'sports'>): string {
    const ids = new Set([...(user_profile_id.sports ?? []), ...sports].map(({ sport_id }) => Number(sport_id)));
    return this.#sports
      .filter(({ _id }) => ids.has(_id))
      .map(({ sport }) => this.#names.of(sport.display_name))
      .join(', ');
  }
}
