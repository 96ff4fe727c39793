/*
 * Shows what a project has collected against its target, as text and as a bar. All figures are
 * computed together from the record, and the template draws nothing until there is one. Gifts in
 * other currencies are listed in a line of their own and do not count towards the bar.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { DonateProject } from '../../../domain/commerce/donations/donate-project.ts';
import { moneyText } from './receipt.ts';

/** How much of its target a project has collected. */
@Component({
  selector: 'app-project-progress',
  imports: [TranslatePipe],
  template: `
    @if (figures(); as figures) {
      <p id="project-progress">
        <strong>{{ figures.given }}</strong>
        &ngsp;<span>{{ 'DONATE_PROJECTS.OF_TARGET' | translate: figures }}</span>
      </p>
      <progress aria-labelledby="project-progress" [value]="figures.share"></progress>
      @if (figures.others) {
        <p>{{ 'DONATE_PROJECTS.OTHER_CURRENCIES' | translate: figures }}</p>
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 8px;
    }
    p {
      margin: 0;
      color: var(--muted-text-color);
    }
    span {
      display: inline-block;
    }
    strong {
      margin-inline-end: 4px;
      color: var(--accent-text-color);
      font-size: 1.5rem;
    }
    progress {
      width: 100%;
      height: 10px;
      overflow: hidden;
      appearance: none;
      border: 0;
      border-radius: 5px;
      background: var(--line-color);
    }
    progress::-webkit-progress-bar {
      background: none;
    }
    progress::-webkit-progress-value {
      background: var(--accent-text-color);
    }
    progress::-moz-progress-bar {
      background: var(--accent-text-color);
    }
  `,
})
export class ProjectProgressComponent {
  readonly mode = input<string>();
  /**
   * May be missing or null, for instance while a page is still loading.
   */
  readonly record = input<DonateProject | null>();

  protected readonly figures = computed(() => {
    const project = this.record();
    if (!project) return undefined;
    // A project without gifts may lack these two, so they default to nothing collected and no
    // other currencies.
    const { amount_donated = 0, target_amount, currency, other_amounts = [] } = project;
    // A fraction, because a progress bar without `max` runs from 0 to 1: 250 of 1000 gives 0.25.
    // Above the target the browser simply shows a full bar.
    const share = amount_donated / target_amount;
    // The percentage is rounded down, so 999 of 1000 reads 99 and 100 appears once the target is
    // reached. `others` is an empty text if there are none, which hides its line.
    return {
      given: moneyText(amount_donated, currency.lookup_name),
      target: moneyText(target_amount, currency.lookup_name),
      share,
      percent: Math.floor((amount_donated * 100) / target_amount),
      others: other_amounts.map((other) => moneyText(other.amount, other.currency)).join(', '),
    };
  });
}
