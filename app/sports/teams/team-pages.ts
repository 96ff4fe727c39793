/*
 * Works out the address at which a team opens. fansTeamView gives table rows an action with a
 * fixed address, offered where the menus lead to it. TeamPages fits the address to the sport: it
 * looks the sport up among those of the selected enterprise, builds an address from its name and
 * falls back to another when there is no such sport or no menu leads there. open waits for that
 * answer and then navigates.
 */
import { inject, Injectable } from '@angular/core';
import { Router, type Params } from '@angular/router';
import { MenuNavigation } from '../../core/navigation/menu-navigation.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import type { RecordAction } from '../../framework/actions/record-action.ts';
import { EnterpriseSports } from '../../social/index.ts';

/** A row's action that opens a team's page for fans. */
export function fansTeamView<T>(teamIdOf: (row: T) => number): RecordAction<T> {
  const go = (row: T) => `/omberlay/omberlay/team-view/${teamIdOf(row)}`;
  return {
    only: 'table',
    label: 'TOURNAMENTS.VIEW_TEAM',
    right: 'VIEW',
    icon: 'people-group',
    // Calls inject(), so whoever evaluates this condition must do so in an injection context.
    when: (row) => inject(MenuNavigation).leads(go(row)),
    go,
  };
}

@Injectable({ providedIn: 'root' })
export class TeamPages {
  readonly #sports = inject(EnterpriseSports);
  readonly #lookups = inject(RecordLookups);
  readonly #menus = inject(MenuNavigation);
  readonly #router = inject(Router);

  /** The team's view for its sport where the enterprise plays that, and else its record or another page. */
  async pathOf(teamId: number, sportId?: number, otherwise = `/teams/teams/${teamId}/view`): Promise<string> {
    const sports = await this.#sports.getUserSportslist(this.#lookups.getSelcetedEnterpriseObj().enterprise_id);
    // Without a sportId, or with one that the enterprise's list lacks, key is undefined and the
    // fallback is taken.
    const key = sports.find(({ _id }) => _id === sportId)?.sport.sport_name;
    const path = key && `/teamview/view/${teamId}/${key}`;
    // Team 7 with a sport named Chess gives /teamview/view/7/Chess, if the menus lead there;
    // otherwise the fallback.
    return path && this.#menus.leads(path) ? path : otherwise;
  }

  async open(teamId: number, sportId?: number, queryParams?: Params, otherwise?: string): Promise<void> {
    // An undefined otherwise lets pathOf's own default apply, such as /teams/teams/7/view for team
    // 7.
    await this.#router.navigate([await this.pathOf(teamId, sportId, otherwise)], { queryParams });
  }
}
