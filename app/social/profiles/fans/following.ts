/*
 * Reads one page of what a fan follows and gives every entry the action that opens it. The rows
 * and the enterprise's sports are fetched together, because the sports are needed to work out the
 * pages of a row. Each row then becomes an entry that opens a page directly, asks for a sport
 * first, or can't be opened.
 */
import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import {
  followedEntry,
  pagesOf,
  sportChoices,
  type FollowedEntry,
  type SportsById,
} from '../../../../domain/social/profiles/followed-entries.ts';
import { follow, type FollowedKind, type FollowRow } from '../../../../domain/sports/teams/follow.ts';
import { sportsIndex } from '../../../../domain/sports/teams/sports-index.ts';
import { ActionSheet } from '../../../core/dialogs/action-sheet.ts';
import { LoggerService } from '../../../core/logger.ts';
import { MenuNavigation } from '../../../core/navigation/menu-navigation.ts';
import { AppRouteReuseStrategy } from '../../../core/navigation/route-reuse.ts';
import { Collections } from '../../../core/rest/collections.ts';
import { session } from '../../../core/session/session.ts';
import { EnterpriseSports } from '../enterprise-sports.ts';

export interface ShownEntry extends FollowedEntry {
  /** Missing when the app has no page for it. */
  readonly open?: () => unknown;
}

/**
 * The operation's name in the log for either kind.
 */
const OPERATIONS = { users: 'getFollowingUsers', teams: 'getFollowingTeams' } as const;

/** Whom and what a fan follows, and where each entry leads. */
@Injectable({ providedIn: 'root' })
export class Following {
  readonly #follows = inject(Collections).of(follow);
  readonly #sports = inject(EnterpriseSports);
  readonly #menus = inject(MenuNavigation);
  readonly #router = inject(Router);
  readonly #kept = inject(AppRouteReuseStrategy);
  readonly #sheet = inject(ActionSheet);
  readonly #logger = inject(LoggerService);

  /**
   * The page goes out as skip and counts from 1: the slider asks for its first entries with page
   * 1.
   */
  async read(kind: FollowedKind, fanId: string, page: number, limit: number) {
    // Taken once, so that the rows and the sports belong to the same enterprise.
    const enterpriseId = session.selectedEnterpriseId;
    try {
      const query = [
        ['enterprise.enterprise_id', enterpriseId],
        ['follower.user_profile_id', fanId],
        ['assettype', kind],
        ['skip', page],
        ['limit', limit],
      ] as const;
      // Only the list of follows can make this fail: getUserSportslist answers a failure with an
      // empty list.
      const [{ rows, ...counts }, sports] = await Promise.all([
        this.#follows.list(query, true),
        this.#sports.getUserSportslist(enterpriseId),
      ]);
      return { ...counts, rows: (rows as FollowRow[]).map((row) => this.#shown(row, sportsIndex(sports))) };
    } catch (error) {
      this.#logger.setLoggerError('Following', OPERATIONS[kind], error);
      // The callers show the failure and offer another try, so it must reach them.
      throw error;
    }
  }

  #shown(row: FollowRow, sports: SportsById): ShownEntry {
    const entry = followedEntry(row);
    // Pages that the menus don't lead to are passed over; the first that remains is the one to
    // open.
    const path = pagesOf(row, sports).find((one) => this.#menus.leads(one));
    const choices = sportChoices(row, sports).filter((one) => this.#menus.leads(one.path));
    const go = (url: string) => {
      // Happens before navigating. A row with a team_id clears the cache of teams, any other that
      // of athletes.
      this.#kept.clearModuleRouteCache(row.team_id ? 'teams' : 'athletes');
      return this.#router.navigateByUrl(url);
    };
    if (!path) return entry;
    // A question needs at least two reachable choices, and the page found above must be one of
    // them. With pages A and B both as choices the sheet is shown; with A alone, or with choices
    // that don't include it, A opens at once.
    if (choices.length < 2 || !choices.some((one) => one.path === path)) return { ...entry, open: () => go(path) };
    const sheet = choices.map((one) => ({ text: one.title, handler: () => go(one.path) }));
    return { ...entry, open: () => this.#sheet.present(sheet, entry.name) };
  }
}
