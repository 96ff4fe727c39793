/*
 * Keeps a list of chosen options as the control's value and lets the person add or drop them in a
 * searchable list. The parent may give options or bare ids, which an effect turns into options
 * before they are shown. A choice passes through choose and toggle, which store and report a new
 * list, and the panel then opens again.
 */
import { Component, computed, effect, type ElementRef, input, untracked, viewChild } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatAutocompleteModule, MatAutocompleteTrigger } from '@angular/material/autocomplete';
import { MatChipGrid, MatChipsModule } from '@angular/material/chips';
import { MatPseudoCheckbox } from '@angular/material/core';
import { MatFormFieldModule } from '@angular/material/form-field';
import { TranslatePipe } from '@ngx-translate/core';
import { clearOfButtons } from './clear-of-buttons.ts';
import { isBlank, REQUIRED, type FieldMessage } from './field-control.ts';
import { FieldMessageComponent } from './field-message.component.ts';
import { OptionSearch } from './option-search.ts';
import { optionOf, sameId, type Option, type OptionId } from './option.ts';

/**
 * One list may mix whole options and ids.
 */
type Chosen<O> = readonly (O | OptionId)[];

/** Several choices from a list. They stand in the field, and are chosen or dropped again in its list. */
@Component({
  selector: 'app-dropdown-multiselect-v2, app-dropdown-multiselect',
  imports: [
    FieldMessageComponent,
    MatAutocompleteModule,
    MatChipsModule,
    MatFormFieldModule,
    MatPseudoCheckbox,
    ReactiveFormsModule,
    TranslatePipe,
  ],
  providers: [clearOfButtons],
  templateUrl: './dropdown-multiselect-v2.component.html',
  styleUrl: './field-control.scss',
})
export class DropdownMultiselectV2Component<O extends Option = Option> extends OptionSearch<O, readonly O[]> {
  /** The chosen options, or their ids. */
  readonly selectedOptions = input<Chosen<O> | null | undefined>();
  /** The older name of the same. */
  readonly defaultValue = input<Chosen<O> | null | undefined>();

  protected readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  protected readonly list = viewChild.required(MatAutocompleteTrigger);
  protected readonly grid = viewChild.required(MatChipGrid);
  /**
   * An empty list in the first input counts as given, so the second is used only when the first is
   * null or undefined.
   */
  readonly #wanted = computed(() => this.selectedOptions() ?? this.defaultValue() ?? []);
  protected readonly nothing = () => '';

  constructor() {
    super([]);
    // As an attribute it would bring its own validator, and an untouched field would be read out as invalid.
    effect(() => {
      this.grid().required = this.mandatory();
    });
    effect(() => {
      // Resolving an id reads the options, so the effect runs again when they arrive later. Whole
      // options are taken as they are.
      const chosen = this.#wanted().map((one) => (typeof one === 'object' ? one : optionOf(this.options(), one)));
      // Ids without an option are left out: of 3 and 9, only 3 is shown if the list has no 9.
      untracked(() => this.show(chosen.filter((option) => option !== undefined)));
    });
  }

  protected isChosen(option: O): boolean {
    // Compared by id, since a chosen option may be a different object from the one in the list.
    return this.control.value.some(({ ID }) => sameId(ID, option.ID));
  }

  protected toggle(option: O): void {
    const chosen = this.control.value;
    // Builds a new list instead of changing the old one, which others may hold. With 1 and 2
    // chosen, toggling 2 leaves 1, and toggling 5 appends it at the end.
    const next = this.isChosen(option) ? chosen.filter(({ ID }) => !sameId(ID, option.ID)) : [...chosen, option];
    this.control.setValue(next, { emitEvent: false });
    this.change(next);
  }

  /** The list stays open for the next choice. */
  protected choose(option: O): void {
    this.toggle(option);
    // The search text has served its purpose; it is removed and the full list restored before the
    // panel opens again.
    this.field().nativeElement.value = '';
    this.listAll();
    // Choosing an option closes the panel, so opening it has to wait until the current event is
    // over.
    setTimeout(() => this.list().openPanel());
  }

  protected fault(chosen: readonly O[]): FieldMessage | undefined {
    return this.mandatory() && isBlank(chosen) ? REQUIRED : undefined;
  }
}
