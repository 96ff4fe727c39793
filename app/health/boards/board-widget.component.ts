import { Component, computed, inject, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { fanMetricPointsEnum as points } from '../../../domain/constants/figures.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { filledWidget } from '../../../domain/health/boards/board-widgets.ts';
import type { Reward } from '../../../domain/health/boards/fan-metric.ts';
import { lastValueKey } from '../../../domain/health/reading-kinds.ts';
import { stored } from '../../core/local-storage.ts';
import { SafeMarkupPipe } from '../../core/markup/safe-markup.ts';
import { session } from '../../core/session/session.ts';
import { BannerCarouselComponent } from '../../framework/banners/banner-carousel.component.ts';
import { GaugeComponent } from '../../framework/charts/gauge.component.ts';
import { LiveWidgetComponent, WidgetComponent } from '../../reports/index.ts';
import { HealthDeviceService } from '../../core/devices/health-device-service.ts';
import { BoardHeartRate } from './board-heart-rate.ts';
import { CardStackComponent, type CardChoice } from './card-stack.component.ts';
import type { PlacedWidget } from './placed-widget.ts';
import { PlayBoard } from './play-board.ts';
import { SponsorAds } from './sponsor-ads.ts';
import { WidgetEffects } from './widget-effects.ts';

const [userFMColor, avgFMColor] = ['#2aa102', '#f7168a'];

/** One widget of a live board. */
@Component({
  selector: 'app-board-widget',
  imports: [
    BannerCarouselComponent,
    CardStackComponent,
    GaugeComponent,
    LiveWidgetComponent,
    RouterLink,
    SafeMarkupPipe,
    TranslatePipe,
    WidgetComponent,
  ],
  templateUrl: './board-widget.component.html',
  styleUrl: './board-widget.component.scss',
  host: { '[class]': 'widget().kind' },
})
export class BoardWidgetComponent {
  readonly widget = input.required<PlacedWidget>();
  readonly index = input.required<number>();
  /** "mobile", "tab" or "web". */
  readonly device = input.required<string>();

  protected readonly board = inject(PlayBoard);
  protected readonly effects = inject(WidgetEffects);
  protected readonly heartRate = inject(BoardHeartRate);
  protected readonly ads = inject(SponsorAds);
  readonly #devices = inject(HealthDeviceService);
  protected readonly apiEndPoint = session.filesUrl ?? stored(storageKeysEnum.API_END_POINT) ?? '';
  protected readonly particleGroups = ['particles_', 'particles-2_', 'particles-3_'];
  protected readonly particlesClasses = [
    'pop-top',
    'pop-top-left',
    'pop-top-right',
    'pop-bottom-right',
    'pop-bottom-left',
  ];

  protected readonly figures = computed(() => this.board.figuresOf(this.widget()) ?? {});
  protected readonly widget_html_value = computed(() => {
    const { widget_html, labels } = this.widget();
    return filledWidget(widget_html, labels, this.figures());
  });
  protected readonly updateDataValue = computed(() => this.board.countOf(this.widget()));
  protected readonly reward = computed(() => this.widget().click_widget_info.wellness_element as Reward);
  /** How many cheers the next reward still takes. */
  protected readonly cheersLeft = computed(() => {
    const each = points[this.reward()];
    return each - (this.board.totalCheerCount() % each);
  });
  protected readonly earned = computed(() => 1 - this.cheersLeft() / points[this.reward()]);

  protected readonly fanRings = computed(() => [
    {
      id: 'fanMetricnumberSlider',
      label: 'PLAY_BOARD.MY_FAN_METRIC',
      name: this.board.labels().my_fan_metric,
      value: this.board.fanMetric(),
      max: points.FANMETRIC_SLIDER_MAX_VALUE,
      radius: 78,
      color: userFMColor,
    },
    {
      id: 'avgfanMetricnumberSlider',
      label: 'PLAY_BOARD.AVERAGE_FAN_METRIC',
      name: this.board.labels().avg_fan_metric,
      value: Number(this.figures()['totalSum']) || 0,
      max: points.FANMETRIC_SLIDER_MAX_VALUE,
      radius: 100,
      color: avgFMColor,
    },
  ]);
  protected readonly fitnessRings = computed(() => [
    {
      id: 'slider',
      label: 'PLAY_BOARD.STEPS',
      value: this.#latest('STEPS', 'Steps'),
      max: 10_000,
      radius: 34,
      color: '#2aa102',
    },
    {
      id: 'slider2',
      label: 'PLAY_BOARD.DISTANCE',
      value: this.#latest('DISTANCE', 'Distance Covered'),
      max: 500,
      radius: 56,
      color: '#e5b900',
    },
  ]);

  /** A card that is thrown to the liked side is cheered, too. */
  protected choose([isLiked, card]: CardChoice): void {
    if (isLiked) this.board.getCheerData(card);
  }

  /** What the wearable synced last, or else what this device took last for the element. */
  #latest(series: 'STEPS' | 'DISTANCE', element: string): number | undefined {
    const value = this.#devices.healthTimeSeriesData()[series][0]?.value || stored(lastValueKey(element));
    return Number(value) || undefined;
  }
}
