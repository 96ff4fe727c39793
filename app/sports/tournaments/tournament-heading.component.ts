import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Tournament } from '../../../domain/sports/tournaments/tournament.ts';
import type { Mode } from '../../framework/forms/form-context.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';

@Component({
  selector: 'app-tournament-heading',
  imports: [AvatarComponent, TranslatePipe],
  template: `
    @if (record(); as one) {
      <app-avatar [name]="one.tournament_name" [recordId]="one._id" />
      <div>
        <h2>{{ one.tournament_name }}</h2>
        <p>{{ one.enterprise.short_name }} · {{ 'EVENTS.STATUS_' + one.statusDisplay | translate }}</p>
      </div>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 16px;
    }
    app-avatar {
      flex: none;
      width: 56px;
      font-size: 1.25rem;
    }
    h2 {
      margin: 0;
      font-size: 1.25rem;
      font-weight: 600;
      overflow-wrap: anywhere;
    }
    p {
      margin: 0;
      color: var(--muted-text-color);
    }
  `,
})
export class TournamentHeadingComponent {
  readonly mode = input<Mode>();
  readonly record = input<Tournament | null>();
}
