/*
 * Turns a poll's tally into labelled figures and shows them as the pair of charts, with the number
 * of votes as the total.
 */
import { Component, computed, input } from '@angular/core';
import type { Poll } from '../../../domain/engagement/polls/poll.ts';
import type { Mode } from '../../framework/forms/form-context.ts';
import { ChartPairComponent } from '../consultations/chart-pair.component.ts';

@Component({
  selector: 'app-poll-results',
  imports: [ChartPairComponent],
  template: `<app-chart-pair [figures]="votes()" [total]="record().count_votes" />`,
})
export class PollResultsComponent {
  readonly record = input.required<Poll>();
  readonly mode = input<Mode>();

  protected readonly votes = computed(() => {
    const { poll_options, tally } = this.record();
    // Votes are looked up by option id, not by position. An option missing from the tally, or a
    // poll without one, counts 0 and still gets its label.
    return poll_options.map(({ poll_option, poll_option_id }) => ({
      label: poll_option,
      value: tally?.[poll_option_id!] ?? 0,
    }));
  });
}
