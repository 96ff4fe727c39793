/*
 * Draws one set of figures twice, as bars and as a pie. Both computed lists copy the figures and
 * add a color by position, so they follow the input and leave it unchanged. The total goes to the
 * bars alone.
 */
import { Component, computed, input } from '@angular/core';
import { ChartCardComponent } from '../../framework/charts/chart-card.component.ts';
import type { Figure } from '../../framework/charts/chart-options.ts';

const PALETTE = [
  'rgb(25, 94, 75)',
  'rgb(255, 180, 0)',
  'rgb(191, 191, 0)',
  'rgb(243, 53, 1)',
  'rgb(45, 64, 89)',
  'rgb(208, 52, 255)',
  'rgb(165, 40, 115)',
  'rgb(255, 137, 120)',
  'rgb(80, 163, 242)',
  'rgb(251, 154, 171)',
  'rgb(15, 202, 197)',
  'rgb(255, 255, 0)',
  'rgb(255, 0, 255)',
  'rgb(255, 125, 255)',
  'rgb(0, 255, 125)',
  'rgb(51, 118, 234)',
  'rgb(194, 54, 234)',
  'rgb(226, 15, 156)',
  'rgb(226, 15, 51)',
  'rgb(226, 117, 15)',
];
/**
 * The pie takes the first 11 of the 20 colors. The figure at index 11 therefore has a bar color
 * but an undefined slice color, and from index 20 on the bars have none either.
 */
const PIE_COLORS = 11;

/** The same counts as bars and as a pie. */
@Component({
  selector: 'app-chart-pair',
  imports: [ChartCardComponent],
  template: `
    <app-chart-card heading="NEW_VARIABLES.BAR_CHART" type="bar" [figures]="bars()" [total]="total()" />
    <app-chart-card heading="NEW_VARIABLES.PIE_CHART" type="pie" [figures]="slices()" />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 320px), 1fr));
      gap: var(--gap);
      align-items: start;
    }
  `,
})
export class ChartPairComponent {
  readonly figures = input.required<readonly Figure[]>();
  /** How many people the counts are of. */
  readonly total = input<number>();

  protected readonly bars = computed(() => this.#colored(PALETTE));
  protected readonly slices = computed(() => this.#colored(PALETTE.slice(0, PIE_COLORS)));

  #colored(palette: readonly string[]): Figure[] {
    // Position alone picks the color, so reordering the figures recolors them, while the first 11
    // match in both charts.
    return this.figures().map((figure, place) => ({ ...figure, color: palette[place] }));
  }
}
