import { inject, Injectable, resource } from '@angular/core';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { coaches } from '../../../domain/sports/statistics/coaching.ts';
import { Collections } from '../../core/rest/collections.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { session } from '../../core/session/session.ts';

/** Who keeps figures: roles with the right, and coaches in their sports. The answers follow a signal. */
@Injectable({ providedIn: 'root' })
export class StatsEntryRights {
  readonly #rights = inject(RightsService);
  readonly #profiles = inject(Collections).of(userProfile);
  /** Guests have no profile to read. Signing in and switching reload the app. */
  readonly #me = resource({
    params: () => (session.isGuest ? undefined : true),
    loader: () => this.#profiles.get(session.me, [], true).catch(() => undefined),
  });

  /** Without a sport: in any. */
  isCoach(sportId?: number): boolean {
    return coaches(this.#me.value(), sportId);
  }
  mayEnter(sportId?: number): boolean {
    return this.#rights.can('TOURNAMENT_EVENT_STATS', 'EDIT') || this.isCoach(sportId);
  }
  mayEditCareer(sportId?: number): boolean {
    return this.#rights.can('ATHLETES', 'CAREER_STATS') || this.isCoach(sportId);
  }
  maySetGoals(sportId?: number): boolean {
    return this.#rights.can('ATHLETES', 'GOAL_SETTINGS') || this.isCoach(sportId);
  }
}
