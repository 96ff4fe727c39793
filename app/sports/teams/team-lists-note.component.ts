/*
 * Tells the reader whether they are looking at a team's squad or at its plain member list, and
 * links to the other one. The link depends on the team's id and on the user's rights, and is left
 * out when there is no target.
 */
import { Component, computed, inject, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import type { Mode } from '../../framework/forms/form-context.ts';

/** A team has a squad and, apart from it, a plain list of its members. Says which one this is, and leads to the other. */
@Component({
  selector: 'app-team-lists-note',
  imports: [RouterLink, TranslatePipe],
  template: `
    <p [class.above]="!isSquad()">
      {{ (isSquad() ? 'SPORT_PAGES.SQUAD_NOTE' : 'SPORT_PAGES.MEMBERS_NOTE') | translate }}
      @if (other(); as path) {
        <a [routerLink]="path">{{ (isSquad() ? 'SPORT_PAGES.OPEN_MEMBERS' : 'SPORT_PAGES.OPEN_SQUAD') | translate }}</a>
      }
    </p>
  `,
  styles: `
    p {
      max-width: 72ch;
      margin: 0;
      color: var(--muted-text-color);
    }
    .above {
      margin-bottom: var(--gap);
    }
  `,
})
export class TeamListsNoteComponent {
  readonly record = input<StoredRecord>();
  readonly mode = input<Mode>();
  /**
   * Squad is the default, so the plain list has to pass false.
   */
  readonly isSquad = input(true);
  readonly #rights = inject(RightsService);

  /**
   * Without an id, as for a team not yet saved, there is no link. From the squad the link needs
   * the right to view TEAMS. From the list there is always one for a saved team: team 5 leads to
   * /teams/teams/5/edit for those who may edit, and to its view for others.
   */
  protected readonly other = computed(() => {
    const team = this.record()?._id;
    if (!team) return undefined;
    if (this.isSquad()) return this.#rights.can('TEAMS', 'VIEW') ? `/selvano/teams/${team}/teammembers` : undefined;
    return `/teams/teams/${team}/${this.#rights.can('TEAM', 'EDIT') ? 'edit' : 'view'}`;
  });
}
