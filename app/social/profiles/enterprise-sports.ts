import { inject, Injectable } from '@angular/core';
import type { UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { enterpriseFolder, PublishedFiles } from '../../core/configuration/published-files.ts';
import { LoggerService } from '../../core/logger.ts';
import { SportNames } from './sport-names.ts';

export type SportOption = {
  readonly _id: number;
  readonly ID: number;
  readonly NAME: string;
  readonly sport_id: number;
  readonly sport: { readonly sport_name: string; readonly display_name: string };
};

@Injectable({ providedIn: 'root' })
export class EnterpriseSports {
  readonly #files = inject(PublishedFiles);
  readonly #logger = inject(LoggerService);
  readonly #names = inject(SportNames);

  /** Somebody's sports for a form, with their names: one that is switched off is no longer among the options. */
  chosenBy({ sports = [] }: Pick<UserProfile, 'sports'>) {
    return sports.map(({ sport_id, sport_name }) => ({ sport_id, sport_name: this.#names.of(sport_name) }));
  }

  /** The sports that an enterprise plays, as options; none when its file can't be read. */
  async getUserSportslist(enterpriseId: number | string): Promise<SportOption[]> {
    try {
      const folder = `${enterpriseFolder(enterpriseId)}sports/`;
      const sports = await this.#files.getDynamicJsonByPath<SportOption[]>(folder, 'sports.json');
      return sports.map((one) => ({
        ...one,
        ID: one._id,
        sport_id: one._id,
        NAME: this.#names.of(one.sport.display_name),
      }));
    } catch (error) {
      this.#logger.setLoggerError('EnterpriseSports', 'getUserSportslist', error);
      return [];
    }
  }
}
