/*
 * Lets a person set a daily goal for steps and one for sleep on two sliders, as a block inside a
 * larger form. Two signals hold the current goals: they start from the stored ones or from the
 * defaults in GOALS, the sliders write to them, and value() hands them back to the form. The form
 * can also refill or clear the block, and ask for a text about goals that were changed elsewhere.
 */
import { Component, inject, input, linkedSignal } from '@angular/core';
import { MatSliderModule } from '@angular/material/slider';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { GOALS, type ActivityGoals } from '../../../../domain/admin/users/user-profile.ts';
import { figureText } from '../../../core/amounts.ts';
import type { EmbeddedBlock } from '../../../framework/forms/embedded-block.ts';

/**
 * The keys have to match the names in ActivityGoals, since othersTexts looks a label up by the
 * goal's name.
 */
const LABELS = { steps: 'STRIVO.STEPS', sleep: 'USER_PROFILES.SLEEP' };

/** The goals for steps and sleep on two sliders; a part of the profile's form. */
@Component({
  selector: 'app-activity-goals',
  imports: [MatSliderModule, TranslatePipe],
  template: `
    <div>
      <p>{{ labels.steps | translate }} <span class="badge">{{ figureText(steps()) }}</span></p>
      <div class="scale">
        <span>1</span>
        <mat-slider [min]="0" [max]="goals.steps.max" step="250">
          <input
            matSliderThumb
            [attr.aria-label]="labels.steps | translate"
            [value]="steps()"
            (input)="changeSteps($event)"
          />
        </mat-slider>
        <span>30,000</span>
      </div>
    </div>
    <div>
      <p>
        {{ labels.sleep | translate }}
        <span class="badge">{{ 'MY_PROFILE.HOURS' | translate: { hours: sleep() } }}</span>
      </p>
      <div class="scale">
        <mat-slider [min]="goals.sleep.min" [max]="goals.sleep.max" step="0.5">
          <input
            matSliderThumb
            [attr.aria-label]="labels.sleep | translate"
            [value]="sleep()"
            (input)="changeSleep($event)"
          />
        </mat-slider>
      </div>
    </div>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 16.25rem), 1fr));
      gap: 8px 32px;
    }
    .badge {
      margin-inline-start: 4px;
      padding: 2px 10px;
      border-radius: 12px;
      background: var(--quiet-color);
      font-weight: 600;
    }
    .scale {
      display: flex;
      gap: 12px;
      align-items: center;
      padding-inline: 4px;
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
    mat-slider {
      flex: 1;
    }
  `,
})
export class ActivityGoalsComponent implements EmbeddedBlock<ActivityGoals> {
  readonly #texts = inject(TranslateService);
  readonly stored = input<ActivityGoals>();
  protected readonly goals = GOALS;
  protected readonly labels = LABELS;
  protected readonly figureText = figureText;
  /**
   * Can be written by the slider, but starts over whenever the stored input changes, which
   * discards a goal that was moved in the meantime. Only a missing goal takes the default; a
   * stored 0 would stay.
   */
  protected readonly steps = linkedSignal<number>(() => this.stored()?.steps ?? GOALS.steps.start);
  protected readonly sleep = linkedSignal<number>(() => this.stored()?.sleep ?? GOALS.sleep.start);

  /** The slider starts at 0 so that its stops are round numbers. */
  protected changeSteps({ target }: Event): void {
    // With steps of 250 from 0 the stops are 0, 250, 500 and so on; starting from 1 they would be
    // 1, 251, 501. The stop at 0 is no valid goal, so it is raised to the least one here.
    this.steps.set(Math.max(GOALS.steps.min, (target as HTMLInputElement).valueAsNumber));
  }
  protected changeSleep({ target }: Event): void {
    // Needs no lower bound of its own, because this slider already starts at the least goal.
    this.sleep.set((target as HTMLInputElement).valueAsNumber);
  }

  /**
   * Sets the signals directly, without touching the stored input; undefined brings both defaults
   * back.
   */
  load(stored: ActivityGoals | undefined): void {
    this.steps.set(stored?.steps ?? GOALS.steps.start);
    this.sleep.set(stored?.sleep ?? GOALS.sleep.start);
  }
  check(): boolean {
    // The sliders bound what can be picked, so there is nothing to refuse.
    return true;
  }
  value(): ActivityGoals {
    return { steps: this.steps(), sleep: this.sleep() };
  }
  /**
   * Tells which stored goals differ, for the names listed in at. With steps 8000 and sleep 7
   * stored and only 'steps' in at, the text speaks of the steps alone.
   */
  othersTexts(stored: ActivityGoals | undefined, at: readonly string[]): string | undefined {
    const told = (['steps', 'sleep'] as const).flatMap((name) => {
      const value = stored?.[name];
      // Compared with undefined so that a goal of 0 is still told. The empty array makes flatMap
      // leave the goal out.
      if (value === undefined || !at.includes(name)) return [];
      const text = this.#texts.instant('FORMS.CHANGED_TO', { value: figureText(value) }) as string;
      return `${this.#texts.instant(LABELS[name])}: ${text}`;
    });
    // An empty text becomes undefined, so the caller can tell that there is nothing to say.
    return told.join(' ') || undefined;
  }
  clear(): void {
    this.load(undefined);
  }
}
