import { Component, input, output, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import { teamViewSlidesEnum } from '../../../domain/constants/figures.ts';
import type { TeamMemberEntry } from '../../../domain/sports/teams/team.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';
import { memberCard } from './cards.ts';

const slidesAt = (width: number) =>
  teamViewSlidesEnum[`SLIDES_PERVIEW_${([1024, 640, 480] as const).find((least) => width >= least) ?? 320}`];

/** A team's top players, swiped or moved by arrows. */
@Component({
  selector: 'app-players-slider',
  imports: [AvatarComponent, MatButtonModule, TranslatePipe],
  template: `
    <header>
      <h3>{{ 'COMMON_PAGE_TITLES.TOP_PLAYERS' | translate }}</h3>
      @for (arrow of arrows; track arrow.by) {
        @let to = first() + arrow.by;
        <button
          matIconButton
          type="button"
          [class.gone]="to < 0 || (arrow.by > 0 && to + slidesPerViewList() > players().length)"
          [attr.aria-label]="arrow.label | translate"
          (click)="track.scrollTo({ left: to * stepOf(track) })"
        >
          <i class="fas" [class]="arrow.icon" aria-hidden="true"></i>
        </button>
      }
    </header>
    <ul #track [style.--slides]="slidesPerViewList()" (scroll)="slideDidChange(track)">
      @for (player of players(); track player.ID) {
        @let card = cardOf(player);
        <li>
          <button type="button" (click)="opened.emit(player)">
            <app-avatar [picture]="card.picture" [name]="card.title" />
            <strong>{{ card.title }}</strong>
            <span>{{ card.line }}</span>
          </button>
        </li>
      }
    </ul>
  `,
  styleUrl: './players-slider.component.scss',
  host: { '(window:resize)': 'measure()' },
})
export class PlayersSliderComponent {
  readonly players = input.required<readonly TeamMemberEntry[]>();
  readonly opened = output<TeamMemberEntry>();

  protected readonly cardOf = memberCard;
  protected readonly arrows = [
    { by: -1, label: 'COMMON_BUTTONS.BUTTON_PREVIOUS', icon: 'fa-chevron-left' },
    { by: 1, label: 'COMMON_BUTTONS.BUTTON_NEXT', icon: 'fa-chevron-right' },
  ];
  protected readonly slidesPerViewList = signal(slidesAt(innerWidth));
  protected readonly first = signal(0);

  protected measure(): void {
    this.slidesPerViewList.set(slidesAt(innerWidth));
  }
  protected stepOf(track: HTMLElement): number {
    return track.scrollWidth / Math.max(this.players().length, this.slidesPerViewList());
  }
  protected slideDidChange(track: HTMLElement): void {
    this.first.set(Math.round(track.scrollLeft / this.stepOf(track)));
  }
}
