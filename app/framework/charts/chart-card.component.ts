import { Component, computed, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { NgxEchartsDirective, provideEchartsCore } from 'ngx-echarts';
import { figureText } from '../../core/amounts.ts';
import { chartOptions, type ChartType, colorOf, type Figure } from './chart-options.ts';

/** A chart that folds away, with its figures as a table below it. The library loads with the first chart shown. */
@Component({
  selector: 'app-chart-card',
  imports: [NgxEchartsDirective, TranslatePipe],
  providers: [provideEchartsCore({ echarts: () => import('./echarts.ts') })],
  templateUrl: './chart-card.component.html',
  styleUrl: './chart-card.component.scss',
})
export class ChartCardComponent {
  /** A translation key, or a text. */
  readonly heading = input.required<string>();
  readonly type = input.required<ChartType>();
  readonly figures = input.required<readonly Figure[]>();
  /** What the table's percentages are of. A pie's are of its sum; other charts show none without it. */
  readonly total = input<number>();
  /** With `false` the table is for screen readers only. */
  readonly legend = input(true);
  readonly expanded = model(true);

  protected readonly options = computed(() => chartOptions(this.type(), this.figures()));
  protected readonly isEmpty = computed(() => this.figures().every(({ value }) => !value));
  protected readonly rows = computed(() => {
    const figures = this.figures();
    const total = this.type() === 'pie' ? figures.reduce((sum, { value }) => sum + value, 0) : this.total();
    return figures.map((figure, place) => ({
      name: figure.legend ?? figure.label,
      color: colorOf(this.type(), figure, place),
      value: figureText(figure.value),
      share: total ? `${Math.round((figure.value / total) * 100)}%` : '',
    }));
  });
}
