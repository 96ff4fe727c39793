import { Component, computed, input, resource } from '@angular/core';
import { figuresOf } from '../../../domain/sports/statistics/sport-figures.ts';
import { shownFigure } from '../../../domain/sports/statistics/figure-values.ts';
import { amountSample } from '../../core/amounts.ts';
import { FiguresComponent } from '../showcase/figures.component.ts';
import { careerReader } from './career-reader.ts';

/** An athlete's seven headline figures in a sport, and a filler that makes two rows of four. */
@Component({
  selector: 'app-career-summary',
  imports: [FiguresComponent],
  template: `
    @if (figures()) {
      <app-figures [figures]="cells()" />
    }
  `,
})
export class CareerSummaryComponent {
  readonly #read = careerReader('CareerSummaryComponent');

  readonly profileId = input.required<number>();
  /** The athlete's own, which may be a child of the selected one. */
  readonly enterpriseId = input<number>();
  readonly sportName = input.required<string | undefined>();

  protected readonly figures = computed(() => figuresOf(this.sportName()));
  readonly #record = resource({
    params: () => this.figures() && ([this.profileId(), this.figures()!.sport, this.enterpriseId()] as const),
    loader: ({ params }) => this.#read(...params),
  });
  protected readonly cells = computed(() => {
    const stats = this.#record.hasValue() ? this.#record.value().stats : {};
    const sample = amountSample();
    const cells = this.figures()!.career.map(({ field, label, maxLength }) => ({
      label,
      value: shownFigure(stats[field], sample, maxLength),
    }));
    return [...cells, { label: '--' }];
  });
}
