/*
 * Draws the leaderboard table from the rows it is given, with a column for each name in
 * FAN_COLUMNS. It neither sorts nor limits the rows: the position shown is the row's index plus
 * one, so the caller must deliver them in ranking order.
 */
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FAN_COLUMNS, type LeaderboardEntry } from '../../../../domain/health/boards/board-messages.ts';
import { figureCell } from '../../../framework/charts/figure-cell.ts';
import { AvatarComponent } from '../../../framework/table/avatar.component.ts';

/**
 * Paired with FAN_COLUMNS by position, so both lists must keep the same order and length.
 * Reordering one alone would put the wrong icon over a column of figures.
 */
const FAN_ICONS = ['bullhorn', 'hands-clapping', 'volume-high', 'water', 'heart-pulse', 'trophy'];

/** The fans with the most points. */
@Component({
  selector: 'app-fans-leaderboard',
  imports: [AvatarComponent, TranslatePipe],
  template: `
    <div class="scrolls" tabindex="0">
      <table>
        <caption>
          {{ heading() | translate: { year } }}
        </caption>
        <thead>
          <tr>
            <th scope="col">{{ 'DASHBOARDS.POSITION' | translate }}</th>
            <th scope="col">{{ 'DASHBOARDS.NAME' | translate }}</th>
            @for (column of columns; track column.name) {
              @let title = 'DASHBOARDS.FAN.' + column.name | translate;
              <th scope="col" class="text-end" [title]="title">
                <i class="fas fa-{{ column.icon }}" aria-hidden="true"></i>
                <span class="visually-hidden">{{ title }}</span>
              </th>
            }
          </tr>
        </thead>
        <tbody>
          @for (fan of rows(); track $index) {
            @let person = fan.user_profile;
            <tr>
              <td>{{ $index + 1 }}</td>
              <td>
                <span class="person">
                  <app-avatar
                    [picture]="person.user_image_name && person.user_image_path + '/' + person.user_image_name"
                    [fallback]="fallback()"
                    [name]="person.f_name + ' ' + person.l_name"
                  />
                  {{ person.f_name }} {{ person.l_name }}
                </span>
              </td>
              @for (column of columns; track column.name) {
                <td class="text-end">{{ text(fan[column.name]) }}</td>
              }
            </tr>
          } @empty {
            <tr>
              <td colspan="8">
                <small>{{ 'DASHBOARDS.NO_CHEERS' | translate }}</small>
              </td>
            </tr>
          }
        </tbody>
      </table>
    </div>
  `,
  styleUrls: ['../view/widget-body.scss', './live-widget.component.scss'],
})
export class FansLeaderboardComponent {
  /**
   * Empty by default, so the table shows its "no cheers" row until entries arrive.
   */
  readonly rows = input<readonly LeaderboardEntry[]>([]);
  /**
   * A translation key, not finished text; the translation receives the current year as a
   * parameter.
   */
  readonly heading = input('DASHBOARDS.LEADERBOARD');
  /** Stands in for a missing picture, in place of the initials. */
  readonly fallback = input<string>();

  protected readonly text = figureCell;
  /**
   * Read once when the component is created, so it stays the same while the table is open.
   */
  protected readonly year = new Date().getFullYear();
  /**
   * The name at place 0 gets 'bullhorn', the one at place 1 'hands-clapping'. The empty row spans
   * 8 columns, which is position and name plus six of these; a change in their number has to be
   * carried over to that colspan.
   */
  protected readonly columns = FAN_COLUMNS.map((name, place) => ({ name, icon: FAN_ICONS[place] }));
}
