/*
 * Shows one kind of live widget, with its figures taken from the page's LiveBoard. The component
 * holds no figures of its own: it registers as a watcher while it exists, and its rings are
 * recomputed when the board's figures signal changes.
 */
import { Component, computed, DestroyRef, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import { fanMetricPointsEnum } from '../../../../domain/constants/figures.ts';
import type { LiveKind } from '../../../../domain/reports/dashboards/widget-markers.ts';
import { figureCell } from '../../../framework/charts/figure-cell.ts';
import { PageSharing } from '../../../core/notices/page-sharing.ts';
import { session } from '../../../core/session/session.ts';
import { SponsorAdBannerComponent } from '../../../framework/banners/sponsor-ad-banner.component.ts';
import { GaugeComponent } from '../../../framework/charts/gauge.component.ts';
import { AvatarComponent } from '../../../framework/table/avatar.component.ts';
import { CheersCountComponent } from './cheers-count.component.ts';
import { FansLeaderboardComponent } from './fans-leaderboard.component.ts';
import { LiveBoard } from './live-board.ts';

/** A built-in widget that runs on the page. */
@Component({
  selector: 'app-live-widget',
  imports: [
    AvatarComponent,
    CheersCountComponent,
    FansLeaderboardComponent,
    GaugeComponent,
    MatButtonModule,
    SponsorAdBannerComponent,
    TranslatePipe,
  ],
  templateUrl: './live-widget.component.html',
  styleUrls: ['../view/widget-body.scss', './live-widget.component.scss'],
})
export class LiveWidgetComponent {
  /**
   * A required input cannot be read before Angular has set it, so the constructor must not use it.
   */
  readonly kind = input.required<LiveKind>();
  readonly #sharing = inject(PageSharing);

  /**
   * LiveBoard is not provided in root, so a page above this widget has to provide it; widgets
   * under the same provider share one board.
   */
  protected readonly board = inject(LiveBoard);
  protected readonly figures = this.board.figures;
  protected readonly text = figureCell;
  protected readonly cheersPerWhistle = fanMetricPointsEnum.WHISTLES;
  protected readonly adPlacement = { page: 'WEB_DASHBOARD', position: 'LIST' };
  /**
   * Each ring carries its own max: 5,000 steps are half of 10,000. A figure without a reading
   * stays undefined and is not turned into 0.
   */
  protected readonly fitnessRings = computed(() => [
    { label: 'DASHBOARDS.STEPS', value: this.figures().steps, max: 10_000, radius: 60, color: '#f97f06' },
    { label: 'DASHBOARDS.DISTANCE', value: this.figures().distance, max: 500, radius: 90, color: '#e5b900' },
  ]);
  protected readonly fanRings = computed(() => [
    { label: 'DASHBOARDS.FAN_METRIC', value: this.figures().fanMetric, max: 30, radius: 65, color: '#f97f06' },
    { label: 'DASHBOARDS.FAN_AVERAGE', value: this.figures().averageFanMetric, max: 30, radius: 90, color: '#6a30b5' },
  ]);

  constructor() {
    // watch() runs at once and returns the function that ends the watch, which is what gets
    // registered. With two widgets the count is 2, and destroying one leaves 1.
    inject(DestroyRef).onDestroy(this.board.watch());
  }

  protected picture(folder?: string, name?: string): string | undefined {
    // Without a name the result is falsy instead of a path ending in "undefined". Folder "a/b" and
    // name "c.png" give "a/b/c.png".
    return name && `${folder}/${name}`;
  }

  protected share(): void {
    const { title, location } = document;
    // Passes path and query only, without origin or fragment, and does not wait for the outcome.
    void this.#sharing.share(session.selectedEnterpriseId, location.pathname + location.search, { title });
  }
}
