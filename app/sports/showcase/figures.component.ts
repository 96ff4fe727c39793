/*
 * Draws pairs of label and value as a grid that fits as many columns as the width allows. Labels
 * go through translation, numbers through `textOf`, and `hasWords` picks a smaller type for values
 * that are text. With `wide` set, the columns are broader and on narrow screens the pairs become
 * rows.
 */
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { shownPlainly } from '../../../domain/records/written-number.ts';
import { amountSample } from '../../core/amounts.ts';

export interface Figure {
  /** A translation key, or a fixed text. */
  readonly label: string;
  /**
   * Null and undefined leave the cell empty, but its label stays; a caller who wants the pair gone
   * has to filter it out.
   */
  readonly value?: string | number | null;
  /**
   * Appears beside a truthy value, so an empty cell shows no stray unit.
   */
  readonly unit?: string;
}

/** Labelled values side by side, as many as fit: four in a row on a phone, or one when they are `wide`. */
@Component({
  selector: 'app-figures',
  imports: [TranslatePipe],
  template: `
    <dl [class.wide]="wide()">
      @for (figure of figures(); track $index) {
        <div>
          <dt>{{ figure.label | translate }}</dt>
          <dd [class.words]="hasWords(figure)">
            {{ textOf(figure) }}
            @if (figure.unit && figure.value) {
              <small>{{ figure.unit }}</small>
            }
          </dd>
        </div>
      }
    </dl>
  `,
  styles: `
    dl {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 4.75rem), 1fr));
      gap: 8px;
      margin: 0;
    }
    div {
      padding: 8px 2px;
      border-radius: var(--radius-small);
      background: var(--quiet-color);
      text-align: center;
      overflow-wrap: anywhere;
    }
    /* Values stay in line where a label takes two. */
    dl:not(.wide) div {
      display: grid;
      grid-row: span 2;
      grid-template: subgrid / minmax(0, 1fr);
      align-items: center;
      row-gap: 0;
    }
    dt {
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
    dd {
      min-height: 1lh;
      margin: 0;
      font-size: 1.375rem;
      font-weight: 700;
      font-variant-numeric: tabular-nums;

      &.words {
        font-size: 0.875rem;
        font-weight: 600;
      }
    }
    small {
      font-size: 0.8125rem;
      font-weight: 400;
    }
    .wide {
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 8.75rem), 1fr));

      dd {
        font-size: inherit;
        font-weight: 600;
      }
    }
    @media (max-width: 767px) {
      .wide {
        grid-template-columns: 1fr;
        gap: 2px;

        div {
          display: flex;
          align-items: baseline;
          justify-content: space-between;
          gap: 16px;
          padding-inline: 12px;
          text-align: end;
        }
        dt {
          flex: none;
        }
      }
    }
  `,
})
export class FiguresComponent {
  readonly figures = input.required<readonly Figure[]>();
  /** For words and dates rather than numbers. */
  readonly wide = input(false);

  /**
   * Numbers are formatted with the sample from `amountSample()`. Text is shown as it comes, so a
   * caller who passes a date or an amount as text must have formatted it already.
   */
  protected textOf({ value }: Figure): string {
    return typeof value === 'number' ? shownPlainly(String(value), amountSample()) : (value ?? '');
  }
  /**
   * Looks for three letters in a row, or one letter of a script without upper and lower case, such
   * as Chinese. "Final" counts as words, while "12 km" and "3:2" keep the large type. In the wide
   * layout the answer is false, as its type is already smaller.
   */
  protected hasWords({ value }: Figure): boolean {
    return !this.wide() && /\p{L}{3}|\p{Lo}/u.test(String(value ?? ''));
  }
}
