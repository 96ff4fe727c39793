import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { figureText } from '../../core/amounts.ts';
import type { ListStatTile } from './list-stats.ts';

/** The counts above a list: choosing one asks the page for the records that it counts, choosing it again for all. */
@Component({
  selector: 'app-stats',
  imports: [TranslatePipe],
  template: `
    <div class="tiles strip" role="group" [attr.aria-label]="'LISTS.COUNTS' | translate">
      @for (tile of tiles(); track $index) {
        <button
          type="button"
          [class]="tile.class"
          [attr.aria-pressed]="tile.isChosen"
          [disabled]="!tile.field"
          (click)="changeStats.emit({ value: tile.field! })"
        >
          <strong>{{ tile.count }}</strong>
          <span>{{ tile.title | translate }}</span>
        </button>
      }
    </div>
  `,
  styleUrl: './stats.component.scss',
})
export class StatsComponent {
  /** The tiles, as the page has coloured them. */
  readonly statsDisplay = input<readonly ListStatTile[]>([]);
  /** The counts by the tiles' fields. */
  readonly statData = input<Readonly<Record<string, number>>>({});
  /** The field of the tile that the list is narrowed to. */
  readonly statusDisplay = input<string | undefined>('');
  readonly changeStats = output<{ value: string }>();

  protected readonly tiles = computed(() =>
    this.statsDisplay().map((tile) => {
      const count = this.statData()[tile.field ?? ''];
      return {
        ...tile,
        count: tile.value ?? (count === undefined ? '–' : figureText(count)),
        isChosen: !!tile.field && tile.field === this.statusDisplay(),
      };
    }),
  );
}
