/*
 * Shows a tournament's teams as a grid of cards, or a line of text when there are none. Pressing a
 * card opens the team through TeamPages, which picks the address by sport. In a phone window,
 * users with the right to view tournaments get a second button, which opens a sheet leading to the
 * team's record. Both ways work from the same row, and the component changes nothing in the
 * tournament.
 */
import { Component, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import type { EnteredTeam } from '../../../domain/sports/tournaments/entered-team.ts';
import type { Tournament } from '../../../domain/sports/tournaments/tournament.ts';
import { ActionSheet } from '../../core/dialogs/action-sheet.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { Screen } from '../../core/screen.ts';
import type { Mode } from '../../framework/forms/form-context.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';
import { pictureAt } from '../teams/pictures.ts';
import { TeamPages } from '../teams/team-pages.ts';
import { teamRecordPath } from './participant-rows.ts';

/** The teams of a tournament. */
@Component({
  selector: 'app-team-cards',
  imports: [AvatarComponent, MatButtonModule, TranslatePipe],
  template: `
    @if (record()?.participants?.length) {
      <ul>
        @for (row of record()!.participants; track row.team.team_id) {
          @let team = row.team;
          <li>
            <button type="button" class="team" (click)="pages.open(team.team_id, team.sport_id)">
              <app-avatar [picture]="pictureAt(team.team_image_path, team.team_image_name)" [name]="team.team_name" />
              <span>
                <b>{{ team.team_name }}</b>
                <small>
                  {{ team.enterprise.short_name }}
                  @if (!row.is_enabled) {
                    · {{ 'LISTS.INACTIVE' | translate }}
                  }
                </small>
              </span>
            </button>
            @if (isPhone() && hasSheet) {
              <button
                matIconButton
                type="button"
                aria-haspopup="dialog"
                [attr.aria-label]="('COMMON_FIELDS.ACTIONS' | translate) + ': ' + team.team_name"
                (click)="mobileEventActionViewList(team)"
              >
                <i class="fas fa-ellipsis-vertical" aria-hidden="true"></i>
              </button>
            }
          </li>
        }
      </ul>
    } @else {
      <p>{{ 'TOURNAMENTS.NO_PARTICIPANTS' | translate }}</p>
    }
  `,
  styles: `
    ul {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(100%, 260px), 1fr));
      gap: 12px;
      margin: 0;
      padding: 0;
      list-style: none;
    }
    li {
      display: flex;
      align-items: center;
      border: 1px solid var(--line-color);
      border-radius: var(--radius);
    }
    .team {
      display: flex;
      flex: 1;
      align-items: center;
      gap: 12px;
      min-width: 0;
      padding: 12px;
      background: none;
      border: 0;
      border-radius: inherit;
      color: inherit;
      font: inherit;
      text-align: start;
      cursor: pointer;
    }
    .team:hover {
      background: var(--table-header-bg-color);
    }
    app-avatar {
      flex: none;
      width: 48px;
    }
    span {
      display: grid;
      overflow-wrap: anywhere;
    }
    b {
      font-weight: 600;
    }
    small,
    p {
      margin: 0;
      color: var(--muted-text-color);
    }
  `,
})
export class TeamCardsComponent {
  readonly mode = input<Mode>();
  /**
   * Undefined, null and a tournament without participants all end in the text for no participants.
   * The cards are tracked by team id, so the rows should name each team once.
   */
  readonly record = input<Tournament | null>();
  readonly #sheet = inject(ActionSheet);
  /**
   * Kept as a field because the sheet's handler runs later, when inject() would no longer work.
   */
  readonly #router = inject(Router);
  /**
   * Protected rather than private with a hash, since the template calls it and cannot reach hash
   * names.
   */
  protected readonly pages = inject(TeamPages);
  /**
   * Held without calling it; the template calls isPhone(), so the button follows the current
   * window and not the one at creation.
   */
  protected readonly isPhone = inject(Screen).phoneWindow;
  /**
   * Asked once, when the component is created; a later change of rights does not show until it is
   * created anew.
   */
  protected readonly hasSheet = inject(RightsService).can('TOURNAMENTS', 'VIEW');
  /**
   * A template sees members of its class but not imports, so the function is passed on through
   * this field.
   */
  protected readonly pictureAt = pictureAt;

  protected mobileEventActionViewList({ team_id, team_name }: EnteredTeam): void {
    // Nothing is navigated yet: the address is built and opened when the entry is picked, with the
    // team id held by the closure.
    const handler = () => this.#router.navigateByUrl(teamRecordPath(team_id));
    // The sheet has a single entry and bears the team's name as its title. void marks that its
    // promise is deliberately not awaited.
    void this.#sheet.present([{ text: 'TOURNAMENTS.VIEW_TEAM', icon: 'people-group', handler }], team_name);
  }
}
