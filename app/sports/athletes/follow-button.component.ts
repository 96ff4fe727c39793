import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import { follow, type Follow } from '../../../domain/sports/teams/follow.ts';
import { Collections } from '../../core/rest/collections.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { AccountGate } from '../../core/rights/account-gate.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { session } from '../../core/session/session.ts';
import { reading } from './page-reads.ts';

type Followed = Pick<Follow, 'team_id' | 'user_profile_id'>;

@Component({
  selector: 'app-follow-button',
  imports: [MatButtonModule, TranslatePipe],
  template: `
    <button [matButton]="isFollowing() ? 'outlined' : 'filled'" type="button" (click)="toggle()">
      <i class="fas" [class]="isFollowing() ? 'fa-check' : 'fa-plus'" aria-hidden="true"></i>
      {{ (isFollowing() ? 'STAR_PAGES.UNFOLLOW' : 'STAR_PAGES.FOLLOW') | translate }}
    </button>
  `,
})
export class FollowButtonComponent {
  readonly followed = input.required<Followed>();
  readonly #follows = inject(Collections).of(follow);
  readonly #isGuest = inject(RightsService).validateAccess();
  readonly #gate = inject(AccountGate);
  readonly #refusals = inject(Refusals);
  readonly #isBusy = signal(false);

  readonly #stored = reading(
    () => (this.#isGuest ? undefined : this.followed()),
    (followed) => {
      const me = session.me;
      return this.#follows.list([['follower.user_profile_id', me], ...Object.entries(followed)], true);
    },
    ['FollowButtonComponent', 'getFollowState'],
  );
  protected readonly isFollowing = linkedSignal(() => !!this.#stored.value()?.rows.length);

  protected async toggle(): Promise<void> {
    if (this.#isGuest) return this.#gate.accessDeniedPopup();
    if (this.#isBusy()) return;
    const [followed, wanted] = [this.followed(), !this.isFollowing()];
    this.#isBusy.set(true);
    try {
      await this.#follows.run(wanted ? 'follow' : 'unfollow', followed);
      if (followed === this.followed()) this.isFollowing.set(wanted);
    } catch (error) {
      this.#refusals.show(error);
    } finally {
      this.#isBusy.set(false);
    }
  }
}
