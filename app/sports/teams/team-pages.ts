import { inject, Injectable } from '@angular/core';
import { Router, type Params } from '@angular/router';
import { MenuNavigation } from '../../core/navigation/menu-navigation.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { EnterpriseSports } from '../../social/index.ts';

@Injectable({ providedIn: 'root' })
export class TeamPages {
  readonly #sports = inject(EnterpriseSports);
  readonly #lookups = inject(RecordLookups);
  readonly #menus = inject(MenuNavigation);
  readonly #router = inject(Router);

  /** Opens the team's view for its sport where the enterprise plays that, and its record otherwise. */
  async open(teamId: number, sportId: number | undefined, queryParams?: Params): Promise<void> {
    const sports = await this.#sports.getUserSportslist(this.#lookups.getSelcetedEnterpriseObj().enterprise_id);
    const key = sports.find(({ _id }) => _id === sportId)?.sport.sport_name;
    const path = key && `/teamview/view/${teamId}/${key}`;
    await this.#router.navigate([path && this.#menus.leads(path) ? path : `/teams/teams/${teamId}/view`], {
      queryParams,
    });
  }
}
