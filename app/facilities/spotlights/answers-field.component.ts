/*
 * Edits the list of answers to a question as rows of a text and a target screen. The rows are read
 * from the form's `spotlight_screen` and every edit hands the field a new list, so the form holds
 * the only copy and the rows are derived again from it. A message about an incomplete row is set
 * by a validity check or a refused addition, and it goes away when the content changes. The first
 * row's button adds and the others remove, so the list can't be emptied by hand.
 */
import { afterNextRender, Component, computed, ElementRef, inject, Injector, linkedSignal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import {
  INCOMPLETE_ANSWER,
  isComplete,
  nextAnswer,
  questionFault,
  type ScreenContent,
  type SpotlightAnswer,
} from '../../../domain/facilities/spotlights/spotlight-configuration.ts';
import { DropdownSingleselectComponent } from '../../framework/controls/dropdown-singleselect.component.ts';
import { InputComponent } from '../../framework/controls/input.component.ts';
import { optionOf } from '../../framework/controls/option.ts';
import { BoundControl } from '../../framework/forms/bound-control.ts';

/** The answers to a screen's question, each with the screen to which it leads. There is always one row to fill in. */
@Component({
  selector: 'app-answers-field',
  imports: [DropdownSingleselectComponent, InputComponent, MatButtonModule, TranslatePipe],
  template: `
    @let target = 'FACILITY_SPOTLIGHT_CONFIGURATIONS.ANSWER_SCREEN_ID' | translate;
    @for (row of rows(); track row.answer_id; let i = $index) {
      @let label = i + 1 + '.' + ('COMMON_FIELDS.ANSWER' | translate);
      @if (field().locked()) {
        <dl class="row">
          <div>
            <dt>{{ label }}</dt>
            <dd>{{ row.answer }}</dd>
          </div>
          <div>
            <dt>{{ target }}</dt>
            <dd>{{ nameOf(row.screen_id) }}</dd>
          </div>
        </dl>
      } @else {
        <div class="row" role="group" [attr.aria-label]="label">
          <app-input
            [label]="label"
            [value]="row.answer"
            [maxlength]="120"
            (valueChange)="change(i, { answer: $event.value ?? '' })"
          />
          <app-dropdown-singleselect
            [label]="target"
            [options]="options()"
            [defaultValue]="row.screen_id"
            (valueChange)="change(i, { screen_id: '' + ($event.value ?? '') })"
          />
          <button
            matIconButton
            type="button"
            [attr.aria-label]="'FACILITY_SPOTLIGHT_CONFIGURATIONS.' + (i ? 'REMOVE' : 'ADD') + '_ANSWER' | translate"
            (click)="i ? removeAnswerRow(i) : addAnswer()"
          >
            <i class="fas fa-{{ i ? 'trash-can' : 'plus' }}" aria-hidden="true"></i>
          </button>
        </div>
      }
    }
    @if (error()) {
      <p role="alert">{{ error() | translate }}</p>
    }
  `,
  styles: `
    .row {
      display: grid;
      grid-template-columns: minmax(0, 1fr) minmax(0, 1fr) 40px;
      align-items: start;
      gap: 12px;
      max-width: 840px;
      margin: 0 0 8px;
    }
    @media (max-width: 767px) {
      div.row {
        grid-template-columns: minmax(0, 1fr) 40px;
        margin-bottom: 20px;
      }
      app-dropdown-singleselect {
        grid-row: 2;
      }
    }
    button {
      margin-top: 4px;
      font-size: 1rem;
    }
    dt {
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
    dd {
      margin: 2px 0 0;
      overflow-wrap: anywhere;
    }
    p {
      margin: 0;
      color: var(--danger-color);
    }
  `,
})
export class AnswersFieldComponent extends BoundControl {
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #injector = inject(Injector);
  /**
   * Reads the whole screen, not just the answers, because `questionFault` judges the question and
   * its answers together.
   */
  readonly #content = computed(() => (this.field().form().get('spotlight_screen') ?? {}) as ScreenContent);

  protected readonly rows = computed(() => {
    const answers = this.#content().answers;
    // The placeholder row exists only on the screen: it enters the form with the first edit or
    // addition, not by being shown.
    return answers?.length ? answers : [nextAnswer([])];
  });
  /**
   * Writable, yet reset to empty text each time the content changes, so an old message doesn't
   * outlive the edit that may have cured it.
   */
  protected readonly error = linkedSignal({ source: this.#content, computation: () => '' });
  /** A screen that was disabled since it was chosen is no longer offered, and is shown by its id. */
  protected readonly options = computed(() => {
    const offered = this.field().options();
    // Collects the chosen ids that are no longer offered. With "7" offered and rows leading to
    // "12", "12" and nothing, the set holds only "12", and the list below gains one option with
    // "12" as both id and name.
    const gone = new Set(this.rows().flatMap(({ screen_id: id }) => (id && !optionOf(offered, id) ? [id] : [])));
    return [...offered, ...[...gone].map((id) => ({ ID: id, NAME: id }))];
  });

  override isValid(): boolean {
    // Only an incomplete answer is reported here; another fault of the question leaves this
    // control valid.
    this.error.set(questionFault(this.#content()) === INCOMPLETE_ANSWER ? INCOMPLETE_ANSWER : '');
    return !this.error();
  }
  override focus(): void {
    // Finds the first incomplete row. If there is none the index is -1, no element matches and the
    // focus stays where it is.
    const incomplete = this.rows().findIndex((row) => !isComplete(row));
    // Pairs the row's number with the input's number, which holds only while each row renders
    // exactly one `input` element.
    this.#host.querySelectorAll('input')[incomplete]?.focus();
  }

  protected nameOf(screenId: string): string | undefined {
    // Looks in the extended options, so a disabled screen still shows its id in the locked view.
    return optionOf(this.options(), screenId)?.NAME;
  }
  protected addAnswer(): void {
    // A new row is refused until all present ones are complete, which keeps at most one unfinished
    // row at the end.
    if (!this.rows().every(isComplete)) return this.error.set(INCOMPLETE_ANSWER);
    this.field().change([...this.rows(), nextAnswer(this.rows())]);
    // The new row's input exists only after the next render. The injector is passed because a
    // click handler runs outside an injection context. As the earlier rows are complete, the focus
    // can only land on the new one.
    afterNextRender(() => this.focus(), { injector: this.#injector });
  }
  protected removeAnswerRow(place: number): void {
    // Called only for rows after the first. `toSpliced` returns a copy, so the form sees a new
    // list and the old one stays intact.
    this.field().change(this.rows().toSpliced(place, 1));
  }
  protected change(place: number, changes: Partial<SpotlightAnswer>): void {
    // Replaces one row in a copied list and keeps its other properties, `answer_id` among them, by
    // which the template tracks the row.
    this.field().change(this.rows().with(place, { ...this.rows()[place]!, ...changes }));
  }
}
