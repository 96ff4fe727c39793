import { inject, Injectable } from '@angular/core';
import { Router, type Params } from '@angular/router';
import type { Sportsperson, SportspersonType } from '../../../domain/sports/athletes/sportsperson.ts';
import { isCoach, starIdOf, type SquadMember } from '../../../domain/sports/teams/squad-member.ts';
import { ActionSheet } from '../../core/dialogs/action-sheet.ts';
import { AccountGate } from '../../core/rights/account-gate.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { AthleteSports } from '../statistics/athlete-sports.ts';

const VIEWS = { ATHLETES: '/playerview/view', COACHES: '/coachview/view' } as const;

type Star = Pick<Sportsperson, '_id' | 'sports'> & Partial<Pick<Sportsperson, 'user_role' | 'display_name'>>;

/** Opens the pages of athletes and coaches, which are each seen through one sport. */
@Injectable({ providedIn: 'root' })
export class StarPages {
  readonly #router = inject(Router);
  readonly #sports = inject(AthleteSports);
  readonly #sheet = inject(ActionSheet);
  readonly #rights = inject(RightsService);
  readonly #gate = inject(AccountGate);

  /** Without a sport, the id stands in its place. Guests who may not are asked to sign in. */
  open(type: SportspersonType, star: Star, sportName?: string, query?: Params): Promise<unknown> {
    const selectedUserRoleName = type === 'COACHES' ? star.user_role?.lookup_name : undefined;
    const queryParams = sportName ? { ...query, selectedUserRoleName } : undefined;
    const page = this.#router.createUrlTree([VIEWS[type], star._id, sportName ?? star._id], { queryParams });
    return this.#rights.validateAccess() && !this.#rights.can(type, 'VIEW')
      ? this.#gate.accessDeniedPopup(page.toString())
      : this.#router.navigateByUrl(page);
  }

  /** The key of the person's first sport, if the enterprise plays that. */
  async firstSportOf({ sports }: Star): Promise<string | undefined> {
    return (await this.#sports.of({ sports: sports?.slice(0, 1) }))[0]?.sport.sport_name;
  }

  /** Asks which sport, where the person has several. */
  async formatSportsActionSheetData(type: SportspersonType, star: Star, query?: Params): Promise<unknown> {
    const entries = (await this.#sports.of(star)).map(({ NAME, sport }) => ({
      text: NAME,
      handler: () => this.open(type, star, sport.sport_name, query),
    }));
    if (entries.length < 2) return entries[0]?.handler() ?? this.open(type, star);
    if (type === 'ATHLETES') entries.sort((a, b) => a.text.localeCompare(b.text));
    return this.#sheet.present(entries, star.display_name);
  }

  getPlayerProfile(member: SquadMember, sportName: string): Promise<unknown> {
    const star = { _id: starIdOf(member), user_role: member.user_role };
    return this.open(isCoach(member) ? 'COACHES' : 'ATHLETES', star, sportName);
  }
}
