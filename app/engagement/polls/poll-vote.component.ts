/*
 * Draws a poll's question as a radio group and hands the picked option, with the question it
 * answers, to the bound form field. The poll is read from the record of the form's place, and the
 * options, the preselected choice and the notice are computed from it. As long as the notice has
 * text, the group is disabled.
 */
import { Component, computed, inject } from '@angular/core';
import { MatRadioModule } from '@angular/material/radio';
import { TranslatePipe } from '@ngx-translate/core';
import { chosenOption, type Poll, type VoteChoice } from '../../../domain/engagement/polls/poll.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { BoundControl } from '../../framework/forms/bound-control.ts';
import { hindranceOf } from '../consultations/consultation-fields.ts';

/** A poll's question to vote on. Its value is the chosen option. */
@Component({
  selector: 'app-poll-vote',
  imports: [MatRadioModule, TranslatePipe],
  template: `
    @if (hindrance(); as text) {
      <p class="notice" role="alert">{{ text | translate }}</p>
    }
    <div class="question">
      <h2 id="poll-question">{{ poll().question }}</h2>
      <mat-radio-group
        class="choices"
        aria-labelledby="poll-question"
        [disabled]="!!hindrance()"
        [value]="chosen()?.poll_option_id"
      >
        @for (option of options(); track option.poll_option_id) {
          <mat-radio-button
            [id]="'votepoll_option_id' + $index"
            [value]="option.poll_option_id"
            (change)="field().change({ ...option, question: poll().question })"
          >
            {{ option.poll_option }}
          </mat-radio-button>
        }
      </mat-radio-group>
      <p class="quiet">
        {{ poll().count_votes }}
        {{ (poll().count_votes === 1 ? 'POLL.VOTE' : 'COMMON_TOTALS.TOTAL_VOTES') | translate }}
      </p>
    </div>
  `,
  styleUrl: '../consultations/choices.scss',
})
export class PollVoteComponent extends BoundControl {
  readonly #texts = inject(TextForms);

  protected readonly poll = computed(() => this.field().form().place().record as unknown as Poll);
  /**
   * The computed value keeps one shuffled order for as long as poll() yields the same record.
   * Shuffling in the template instead would move the options under the pointer at each redraw.
   */
  protected readonly options = computed(() => {
    const { is_randomize, poll_options } = this.poll();
    return is_randomize ? this.#texts.shuffle(poll_options) : poll_options;
  });
  /** Nothing once the poll has changed since: its question may mean the opposite now. */
  protected readonly chosen = computed(() => chosenOption(this.poll(), this.field().value() as VoteChoice | undefined));
  /**
   * The empty string is falsy, so it both hides the notice and leaves the group enabled.
   */
  protected readonly hindrance = computed(() =>
    this.poll().pollVoteEnable ? '' : hindranceOf(this.poll(), 'NEW_VARIABLES.POLL_ALREADY_VOTED'),
  );
}
