/*
 * Edits a poll's options as a column of inputs, or lists them as plain text when the field is
 * locked. The form's value is the only store of the options: the texts are computed from it, and
 * typing, removing and adding write a whole new list back. One fault signal holds the message
 * below the inputs; edits refresh it and the full check on validation sets it anew.
 */
import { afterNextRender, Component, computed, inject, Injector, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import {
  FEWEST_OPTIONS,
  LONGEST_OPTION,
  type PollOption,
  REPEATED_OPTION,
  repeatsAnOption,
} from '../../../domain/engagement/polls/poll.ts';
import { ButtonComponent } from '../../framework/controls/button.component.ts';
import { InputComponent } from '../../framework/controls/input.component.ts';
import { BoundControl } from '../../framework/forms/bound-control.ts';

const BLANK = 'COMMON_VALIDATION_MESSAGES.VALID_FILL_OPTION_FIELD';

/** A poll's options, to write or to read. */
@Component({
  selector: 'app-options-field',
  imports: [ButtonComponent, InputComponent, MatButtonModule, TranslatePipe],
  template: `
    @if (field().locked()) {
      <div>
        <p class="quiet">{{ field().label() | translate }}</p>
        <ul>
          @for (text of texts(); track $index) {
            <li>{{ text }}</li>
          }
        </ul>
      </div>
    } @else {
      @for (text of texts(); track $index) {
        <div class="row">
          <app-input
            #control
            label="POLL.OPTION"
            [id]="page() + '-AnsValue-' + $index"
            [value]="text"
            [maxlength]="longest"
            (valueChange)="changeOptionName($index, $event.value)"
            (keydown.enter)="$event.preventDefault(); addOption()"
          />
          <button
            matIconButton
            type="button"
            [id]="page() + '-Q-Id' + $index"
            [attr.aria-label]="'POLL.REMOVE_OPTION' | translate: { number: $index + 1 }"
            (click)="removeOptionRow($index)"
          >
            <i class="fas fa-xmark" aria-hidden="true"></i>
          </button>
        </div>
      }
      @if (fault()) {
        <p class="fault" role="alert">{{ fault() | translate }}</p>
      }
      <app-button label="POLL.ADD_OPTION" icon="plus" [primary]="false" (buttonOnClick)="addOption()" />
    }
  `,
  styleUrl: '../consultations/choices.scss',
})
export class OptionsFieldComponent extends BoundControl {
  readonly #injector = inject(Injector);

  protected readonly longest = LONGEST_OPTION;
  protected readonly fault = signal('');
  /**
   * Goes into the ids of the inputs and buttons, for example 'polls-create-AnsValue-0' for the
   * first option.
   */
  protected readonly page = computed(() => `polls-${this.field().form().place().mode}`);
  /**
   * A field without a value counts as having no options.
   */
  protected readonly texts = computed(() =>
    ((this.field().value() ?? []) as PollOption[]).map(({ poll_option }) => poll_option),
  );

  /**
   * Sets the message as well as giving the verdict. The first fault found wins: a blank option,
   * then a repeated one, then too few. So ['Yes', ' '] is reported as blank, since texts are
   * trimmed for this test.
   */
  override isValid(): boolean {
    const texts = this.texts();
    this.fault.set(
      (texts.some((text) => !text.trim()) && BLANK) ||
        (repeatsAnOption(texts) && REPEATED_OPTION) ||
        (texts.length < FEWEST_OPTIONS ? 'POLL.TOO_FEW_OPTIONS' : ''),
    );
    return !this.fault();
  }

  /**
   * Both with and toSpliced return copies, so the list that the signal holds is never altered in
   * place.
   */
  protected changeOptionName(row: number, text: string): void {
    this.#keep(this.texts().with(row, text));
  }
  /**
   * The last remaining row is emptied instead of removed, so ['Yes'] becomes [''] and an input is
   * left to write in.
   */
  protected removeOptionRow(row: number): void {
    this.#keep(this.texts().length > 1 ? this.texts().toSpliced(row, 1) : ['']);
  }
  /**
   * Adds a row only once the question has text and the last option is filled. Just the last row is
   * looked at, and a space is enough to pass; blanks elsewhere are left to isValid.
   */
  protected addOption(): void {
    const question = String(this.field().form().get('question') ?? '');
    if (!question.trim()) return this.fault.set('COMMON_VALIDATION_MESSAGES.VALID_FILL_QUESTION_FIELD');
    if (!this.texts().at(-1)) return this.fault.set(BLANK);
    this.#keep([...this.texts(), '']);
    // The new input doesn't exist until the next render, so the focus has to wait for it. The
    // injector is passed along because an event handler runs outside an injection context.
    afterNextRender(() => this.controls().at(-1)?.focus?.(), { injector: this.#injector });
  }

  /** A repeated text stays in its input, where it may be the start of a longer one, and holds the form back. */
  #keep(texts: readonly string[]): void {
    // Any edit also clears an earlier message about blank or too few options; those come back with
    // the next validation.
    this.fault.set(repeatsAnOption(texts) ? REPEATED_OPTION : '');
    // Ids are handed out anew from the position: removing the second of three options turns the
    // third's id from 2 into 1.
    this.field().change(texts.map((poll_option, poll_option_id) => ({ poll_option_id, poll_option })));
  }
}
