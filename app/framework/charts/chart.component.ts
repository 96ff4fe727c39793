import { Component, input } from '@angular/core';
import type { EChartsCoreOption } from 'echarts/core';
import { NgxEchartsDirective, provideEchartsCore } from 'ngx-echarts';

/** A bare picture that fills its box. The component that shows it lists its figures as text too. */
@Component({
  selector: 'app-chart',
  imports: [NgxEchartsDirective],
  providers: [provideEchartsCore({ echarts: () => import('./echarts.ts') })],
  template: `<div echarts [options]="options()" [initOpts]="{ renderer: 'svg' }"></div>`,
  styles: `
    :host {
      display: block;
      position: relative;
    }
    div {
      position: absolute;
      inset: 0;
      height: 100%;
    }
  `,
  host: { 'aria-hidden': 'true' },
})
export class ChartComponent {
  readonly options = input.required<EChartsCoreOption>();
}
