import { Directive, effect, input, untracked } from '@angular/core';
import { FieldControl, isBlank, REQUIRED, type FieldMessage } from './field-control.ts';
import { optionOf, type Option, type OptionId } from './option.ts';

/** One of a list, chosen by its id; an empty text when nothing is. */
@Directive()
export abstract class ChoiceControl extends FieldControl<OptionId> {
  readonly options = input<readonly Option[]>([]);
  readonly defaultValue = input<OptionId | null | undefined>('');

  constructor() {
    super('');
    effect(() => {
      const id = this.defaultValue();
      untracked(() => this.#showChoice(id ?? ''));
    });
    effect(() => {
      this.options();
      untracked(() => this.#showChoice(this.control.value));
    });
  }

  /** A choice counts when it is among the options, or while there are none yet. */
  protected fault(id: OptionId): FieldMessage | undefined {
    const chosen = !isBlank(id) && (!this.options().length || optionOf(this.options(), id));
    return this.mandatory() && !chosen ? REQUIRED : undefined;
  }

  /** The id in the form in which its option has it, a number or a text. */
  #showChoice(id: OptionId): void {
    this.show(optionOf(this.options(), id)?.ID ?? id);
  }
}
