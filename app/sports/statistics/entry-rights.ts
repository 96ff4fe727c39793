import { inject, Injectable, resource } from '@angular/core';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { coaches } from '../../../domain/sports/statistics/coaching.ts';
import { stored } from '../../core/local-storage.ts';
import { Collections } from '../../core/rest/collections.ts';
import { RightsService } from '../../core/rights/rights-service.ts';

/** Who keeps figures: roles with the right, and coaches in their sports. The answers follow a signal. */
@Injectable({ providedIn: 'root' })
export class StatsEntryRights {
  readonly #rights = inject(RightsService);
  readonly #profiles = inject(Collections).of(userProfile);
  /** Guests have no profile to read. Signing in and switching reload the app. */
  readonly #me = resource({
    params: () => (stored(storageKeysEnum.LOGIN_USER_ROLE) === 'GUEST_USER' ? undefined : true),
    loader: () => this.#profiles.get(stored(storageKeysEnum.LOG_IN_USER_ID) ?? '', [], true).catch(() => undefined),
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
