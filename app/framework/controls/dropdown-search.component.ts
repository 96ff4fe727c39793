import { Component, effect, type ElementRef, input, output, signal, untracked, viewChild } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatAutocompleteModule } from '@angular/material/autocomplete';
import { MatButtonModule } from '@angular/material/button';
import { MatFormFieldModule } from '@angular/material/form-field';
import { MatInputModule } from '@angular/material/input';
import { TranslatePipe } from '@ngx-translate/core';
import { clearOfButtons } from './clear-of-buttons.ts';
import { asText, isBlank, REQUIRED, type FieldMessage } from './field-control.ts';
import { FieldMessageComponent } from './field-message.component.ts';
import { OptionSearch } from './option-search.ts';
import { optionOf, sameId, type Option, type OptionId } from './option.ts';

/** A choice from a long list, found by typing a part of its name. */
@Component({
  selector: 'app-dropdown-search',
  imports: [
    FieldMessageComponent,
    MatAutocompleteModule,
    MatButtonModule,
    MatFormFieldModule,
    MatInputModule,
    ReactiveFormsModule,
    TranslatePipe,
  ],
  providers: [clearOfButtons],
  templateUrl: './dropdown-search.component.html',
  styleUrls: ['./field-control.scss', './whole-text.scss'],
})
export class DropdownSearchComponent<O extends Option = Option> extends OptionSearch<O, O | string> {
  /** The id of an option, or the text to show while its option is not at hand. */
  readonly defaultValue = input<OptionId | null | undefined>('');
  readonly selectedOption = output<O | undefined>();

  protected readonly nameOf = (choice: O | string | null) =>
    typeof choice === 'string' ? choice : (choice?.NAME ?? '');
  /** Leaving the field chooses nothing, even when the text names one option. */
  readonly picksOnly = input(false);

  /** What the field reads. */
  protected readonly text = signal('');
  protected readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  /** What the host wants chosen and the options don't hold yet. */
  #wanted: OptionId | undefined;
  #chosen: O | string = '';

  constructor() {
    super('');
    const write = (choice: O | string | null) => this.text.set(this.nameOf(choice));
    // The one tells what the form sets, the other what the person types or picks.
    this.control.registerOnChange(write);
    this.control.valueChanges.subscribe(write);
    effect(() => {
      this.#wanted = this.defaultValue() ?? '';
      untracked(() => this.#showWanted());
    });
    effect(() => {
      this.options();
      untracked(() => this.#showWanted());
    });
  }

  override clearSelectInput(): void {
    this.#wanted = undefined;
    this.#chosen = '';
    super.clearSelectInput();
  }

  /** What is typed next takes the place of the choice. A search that was begun can be mended. */
  protected searchAnew(): void {
    const field = this.field().nativeElement;
    // The element itself gets a new text a moment later: a dialog that opens may focus it before.
    const isAtRest = () => this.text() === this.nameOf(this.#chosen);
    if (!isAtRest()) return;
    this.listAll();
    field.select();
    // A click into selected text places the caret there once it has been reported.
    requestAnimationFrame(() => field.matches(':focus') && isAtRest() && field.select());
  }

  protected choose(option: O | undefined): void {
    const before = this.#chosen;
    this.#wanted = undefined;
    this.#chosen = option ?? '';
    this.show(this.#chosen);
    if (typeof before !== 'string' && option && sameId(before.ID, option.ID)) return;
    this.change(this.#chosen);
    this.selectedOption.emit(option);
  }

  /** A click elsewhere takes the focus first and closes the panel then, which still counts as open when it says so. */
  protected isLeft(): boolean {
    const field = this.field().nativeElement;
    return field.ownerDocument.activeElement !== field;
  }

  /** When the field is left: a text that names one option chooses it, an empty one clears, any other goes back. */
  protected settle(): void {
    const text = this.field().nativeElement.value;
    if (text === this.nameOf(this.#chosen)) return;
    if (isBlank(text)) return this.choose(undefined);
    const matches = this.matches();
    const named = matches.filter(({ NAME }) => NAME.toLowerCase() === text.trim().toLowerCase());
    const only = named.length === 1 ? named[0] : matches.length === 1 ? matches[0] : undefined;
    if (only && !this.picksOnly()) this.choose(only);
    else this.control.setValue(this.#chosen, { emitEvent: false });
  }

  protected fault(): FieldMessage | undefined {
    return this.mandatory() && isBlank(this.#chosen) && isBlank(this.#wanted) ? REQUIRED : undefined;
  }

  /** Shows what is wanted, or the same choice again when its options come with other names. */
  #showWanted(): void {
    const chosen = typeof this.#chosen !== 'string' && this.control.value === this.#chosen ? this.#chosen : undefined;
    const wanted = this.#wanted ?? chosen?.ID;
    if (wanted === undefined) return;
    const option = optionOf(this.options(), wanted) ?? this.options().find(({ NAME }) => NAME === wanted);
    if (!option && this.#wanted === undefined) return;
    if (option || isBlank(wanted)) this.#wanted = undefined;
    this.#chosen = option ?? (Number.isNaN(Number(wanted)) ? asText(wanted) : '');
    this.show(this.#chosen);
  }
}
