import { Component, computed, input, resource } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { figuresOf } from '../../../domain/sports/statistics/sport-figures.ts';
import { careerReader } from './career-reader.ts';

/** An athlete's seven headline figures in a sport, in two rows of four. Nothing for a sport without statistics. */
@Component({
  selector: 'app-career-summary',
  imports: [TranslatePipe],
  template: `
    @if (figures(); as figures) {
      <dl>
        @for (figure of figures.career; track figure.field) {
          <div>
            <dt>{{ figure.label | translate }}</dt>
            <dd [class.remark]="figure.maxLength > 10">{{ stats()[figure.field] }}</dd>
          </div>
        }
        <div aria-hidden="true">
          <dt></dt>
          <dd>--</dd>
        </div>
      </dl>
    }
  `,
  styles: `
    dl {
      display: grid;
      grid-template-columns: repeat(4, minmax(0, 1fr));
      gap: 12px 8px;
      margin: 0;
      text-align: center;
    }
    div {
      display: grid;
      grid-row: span 2;
      grid-template-rows: subgrid;
      gap: 2px;
      overflow-wrap: anywhere;
    }
    dt {
      align-self: end;
      color: var(--muted-text-color);
      font-size: 0.75rem;
    }
    dd {
      min-height: 1.75rem;
      margin: 0;
      font-size: 1.25rem;
      font-weight: 600;

      &.remark {
        align-content: center;
        font-size: 0.875rem;
      }
    }
  `,
})
export class CareerSummaryComponent {
  readonly #read = careerReader('CareerSummaryComponent');

  readonly profileId = input.required<number>();
  readonly sportName = input.required<string | undefined>();

  protected readonly figures = computed(() => figuresOf(this.sportName()));
  readonly #record = resource({
    params: () => this.figures() && ([this.profileId(), this.figures()!.sport] as const),
    loader: ({ params }) => this.#read(...params),
  });
  protected readonly stats = computed(() => (this.#record.hasValue() ? this.#record.value().stats : {}));
}
