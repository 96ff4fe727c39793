import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { figureCell } from '../../../framework/charts/figure-cell.ts';

const CHEERS_TARGET = 1_000_000_000;

/** The latest cheers, all of them, and how far they have come. */
@Component({
  selector: 'app-cheers-count',
  imports: [TranslatePipe],
  template: `
    <div class="pair">
      <p><strong>{{ text(latest()) }}</strong> {{ latestLabel() | translate }}</p>
      <p><strong>{{ text(total()) }}</strong> {{ 'DASHBOARDS.TOTAL_CHEERS' | translate }}</p>
    </div>
    <label class="range"><progress [value]="share()"></progress> {{ 'DASHBOARDS.CHEERS_TARGET' | translate }}</label>
  `,
  styleUrls: ['../view/widget-body.scss', './live-widget.component.scss'],
})
export class CheersCountComponent {
  readonly latest = input<number>();
  readonly total = input<number>();
  readonly latestLabel = input('DASHBOARDS.LATEST_CHEERS');

  protected readonly text = figureCell;
  /** On a scale of digits: a linear bar towards a billion would never be seen to move. */
  protected readonly share = computed(() => Math.log1p(this.total() ?? 0) / Math.log1p(CHEERS_TARGET));
}
