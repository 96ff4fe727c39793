/*
 * Splits the minutes of one form field into days, hours and minutes, and joins them again on each
 * entry. `parts` is derived from the field's value but can also be written: `change` puts the new
 * part there first and then hands the total to the field. That total comes back as the source of
 * `parts`, where equal minutes keep the entered parts. A value that the form sets to another total
 * is split anew.
 */
import { Component, computed, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type Duration, durationMinutes, durationParts } from '../../../domain/dates/duration.ts';
import { amountSample } from '../../core/amounts.ts';
import { BoundControl } from '../forms/bound-control.ts';
import { DropdownSingleselectComponent } from './dropdown-singleselect.component.ts';
import { InputnumberComponent } from './input-number.component.ts';

/**
 * Gives twelve choices, 00 to 55. A stored 47 is listed as well, between 45 and 50, until another
 * minute is chosen.
 */
const MINUTE_STEP = 5;
/**
 * The ID stays a number, so that it can be compared with the parts; the name is padded, 5 to "05".
 */
const choice = (count: number) => ({ ID: count, NAME: String(count).padStart(2, '0') });

/** A number of minutes, entered as days, hours and minutes. */
@Component({
  selector: 'app-duration-field',
  imports: [DropdownSingleselectComponent, InputnumberComponent, TranslatePipe],
  styles: `
    div {
      display: grid;
      grid-template-columns: minmax(0, 4fr) minmax(0, 5fr) minmax(0, 5fr);
      gap: 8px;
    }
    @media (max-width: 19.9rem) {
      div {
        grid-template-columns: repeat(2, minmax(0, 1fr));
      }
    }
    p {
      margin: 0 0 12px;
      color: var(--muted-text-color);
      font-size: 0.75rem;
    }
    /* Three labels share one column: they may run above the arrows, and a 0 is no missing value. */
    div ::ng-deep .mat-mdc-form-field .mdc-notched-outline .mdc-notched-outline__notch {
      max-width: calc(100% - 16px);
    }
    div ::ng-deep .mat-mdc-form-field-required-marker {
      display: none;
    }
  `,
  template: `
    @if (captioned()) {
      <p aria-hidden="true">{{ field().label() | translate }}</p>
    }
    <div role="group" [attr.aria-label]="field().label() | translate">
      <app-inputnumber
        #control
        label="COMMON_FIELDS.DAYS"
        figure
        [amtfrmt]="pattern"
        [value]="parts().days"
        [maxlength]="5"
        [disabled]="field().locked()"
        (valueChange)="change('days', $event.value)"
        (focusin)="selectAll($event.target)"
      />
      <app-dropdown-singleselect
        label="COMMON_FIELDS.HOURS"
        mandatory
        [options]="hours"
        [defaultValue]="parts().hours"
        [disabled]="field().locked()"
        (valueChange)="change('hours', $event.value)"
      />
      <app-dropdown-singleselect
        label="COMMON_FIELDS.MINUTES"
        mandatory
        [options]="minutes()"
        [defaultValue]="parts().minutes"
        [disabled]="field().locked()"
        (valueChange)="change('minutes', $event.value)"
      />
    </div>
  `,
})
export class DurationFieldComponent extends BoundControl {
  /** Shows the label, where the duration is not plainly that of the times beside it. */
  readonly captioned = input(false);
  /** The minutes of a first proposal, which give way to the hours or days that are chosen instead. */
  readonly proposed = input<number>();
  protected readonly pattern = amountSample();
  /** As they were entered: days that can't be read count as none, but stay blank, so that the text stays as typed. */
  protected readonly parts = linkedSignal<unknown, Duration>({
    source: () => this.field().value(),
    computation: (value, previous) => {
      // An empty, missing or unreadable value counts as 0 minutes.
      const minutes = Number(value) || 0;
      // Without this test, days that were just emptied would come back from `durationParts` as a
      // figure, because the total is the same as with 0 days.
      return previous && durationMinutes(previous.value) === minutes ? previous.value : durationParts(minutes);
    },
  });
  /**
   * Set by the first choice of minutes and never taken back: from then on the minutes are the
   * person's own and stay when hours or days change.
   */
  #isChosen = false;
  protected readonly hours = Array.from({ length: 24 }, (_, hour) => choice(hour));
  /** A stored duration may lie between the steps. */
  protected readonly minutes = computed(() =>
    Array.from({ length: 60 }, (_, minute) => choice(minute)).filter(
      ({ ID }) => ID % MINUTE_STEP === 0 || ID === this.parts().minutes,
    ),
  );

  protected change(part: 'days' | 'hours' | 'minutes', count: string | number): void {
    const isNew = this.field().form().place().mode === 'create';
    // Has to be worked out before the two updates below, as it compares the total from before this
    // entry with the proposal.
    const isProposal = isNew && !this.#isChosen && durationMinutes(this.parts()) === this.proposed();
    this.#isChosen ||= part === 'minutes';
    // With a proposal of 30, choosing 2 hours gives 120 minutes and not 150. Choosing 0, or
    // emptying the days, leaves the 30 in place.
    const rest = isProposal && part !== 'minutes' && Number(count) ? { minutes: 0 } : {};
    this.parts.update((parts) => ({ ...parts, ...rest, [part]: count }));
    // Reads the parts that were updated just above, so the order of these two steps matters.
    this.field().change(durationMinutes(this.parts()));
  }
  protected selectAll(input: EventTarget | null): void {
    // `focusin` bubbles, so the target is the element inside the number control that received the
    // focus.
    (input as HTMLInputElement).select();
  }
}
