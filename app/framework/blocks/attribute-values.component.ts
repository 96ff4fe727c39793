import {
  Component,
  booleanAttribute,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  model,
  signal,
  untracked,
} from '@angular/core';
import { MatSliderModule } from '@angular/material/slider';
import { TranslateService } from '@ngx-translate/core';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { ENTERED } from '../../core/dialogs/entered.ts';
import { DropdownMultiselectV2Component } from '../controls/dropdown-multiselect-v2.component.ts';
import { DropdownSingleselectComponent } from '../controls/dropdown-singleselect.component.ts';
import { asText } from '../controls/field-control.ts';
import { InputComponent } from '../controls/input.component.ts';
import { type Option, optionOf } from '../controls/option.ts';
import type { BlockContext, EmbeddedBlock } from '../forms/embedded-block.ts';
import {
  attributeValues,
  choicesOf,
  editedAttributes,
  hasInput,
  isList,
  isMultiple,
  isRange,
  listOf,
  missingAttribute,
  shownAttributes,
  startedAttributes,
  valuesOf,
  type Attribute,
  type AttributeValue,
  type StoredAttributeValue,
} from './attribute-values.ts';

const keyOf = ({ attribute_name, ref_field_value }: Attribute) => JSON.stringify([attribute_name, ref_field_value]);

/** The attributes that an enterprise has defined for a kind of record, with one record's values. */
@Component({
  selector: 'app-attribute-values',
  imports: [DropdownMultiselectV2Component, DropdownSingleselectComponent, InputComponent, MatSliderModule],
  templateUrl: './attribute-values.component.html',
  styleUrls: ['../views/record-page.scss', './attribute-values.component.scss'],
})
export class AttributeValuesComponent implements EmbeddedBlock<
  readonly StoredAttributeValue[],
  readonly AttributeValue[]
> {
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #texts = inject(TranslateService);
  readonly #names = inject(LookupNames);
  readonly #choicesOf = (attribute: Attribute) =>
    choicesOf(attribute, (id) => this.#names.lookupLanguageTranslations(id));
  readonly attributes = model<readonly Attribute[]>([]);
  /** The record's values, on edit forms. */
  readonly savedattributes = model<readonly StoredAttributeValue[] | undefined>();
  /** The record's values, where they are only shown. */
  readonly viewAttributes = model<readonly StoredAttributeValue[] | undefined>();
  readonly disabled = input(false, { transform: booleanAttribute });

  readonly error = signal('');
  /** What is shown is the first element. */
  readonly editAttributesArry = signal<readonly (readonly Attribute[])[]>([]);
  protected readonly shown = computed(() => this.editAttributesArry()[0] ?? []);
  protected readonly viewed = computed(() => this.viewAttributes() !== undefined);
  protected readonly prefix = computed(() => (this.savedattributes() ? 'editItem' : 'item'));
  protected readonly fields = computed(() =>
    this.shown().map((attribute) => {
      const choices = this.#choicesOf(attribute);
      const chosen = this.viewed() ? valuesOf(attribute) : listOf(attribute);
      const value = chosen[0] ?? '';
      return {
        attribute,
        choices,
        chosen,
        value,
        text: chosen.map((one) => asText(optionOf(choices, one)?.NAME ?? one)).join(', '),
        label: attribute.attribute_display_name || attribute.attribute_name,
        kind: isRange(attribute)
          ? 'range'
          : this.viewed()
            ? 'shown'
            : isList(attribute)
              ? 'list'
              : isMultiple(attribute)
                ? 'several'
                : hasInput(attribute)
                  ? 'text'
                  : 'none',
      };
    }),
  );

  /** What was typed outlasts a change of the definitions, as when a field-level attribute comes or goes. */
  readonly #typed = linkedSignal({
    source: () => this.savedattributes(),
    computation: () => new Map<string, Attribute['default_value']>(),
  });

  constructor() {
    effect(() => {
      const [definitions, stored, viewed] = [this.attributes(), this.savedattributes(), this.viewAttributes()];
      untracked(() => {
        this.clearmessage();
        if (viewed) return this.getViewAttributes(definitions, viewed);
        const started = stored ? editedAttributes(definitions, stored) : startedAttributes(definitions);
        this.editAttributesArry.set([
          started.map((one) => ({ ...one, default_value: this.#typed().get(keyOf(one)) ?? one.default_value })),
        ]);
      });
    });
  }

  getViewAttributes(definitions: readonly Attribute[], stored: readonly StoredAttributeValue[]): void {
    if (definitions.length && stored.length) this.editAttributesArry.set([shownAttributes(definitions, stored)]);
    else this.editAttributesArry.update((lists) => [...lists, stored as unknown as readonly Attribute[]]);
  }

  isValidAttributes(): boolean {
    const missing = missingAttribute(this.shown());
    const name = missing?.attribute_display_name;
    this.error.set(missing ? (this.#texts.instant('REFUSALS.ATTRIBUTE_BLANK', { name }) as string) : '');
    return !missing;
  }
  isValidEditedAttributes(): boolean {
    return this.isValidAttributes();
  }
  getAttributeValues(): readonly AttributeValue[] | { readonly error: string } {
    return this.isValidAttributes() ? attributeValues(this.shown(), false) : { error: this.error() };
  }
  getEditAttributeValues(): readonly AttributeValue[] | { readonly error: string } {
    return this.isValidAttributes() ? attributeValues(this.shown(), true) : { error: this.error() };
  }
  clearmessage(): void {
    this.error.set('');
  }

  load(stored: readonly StoredAttributeValue[] | undefined, { mode }: BlockContext): void {
    this.savedattributes.set(mode === 'edit' ? (stored ?? []) : undefined);
    this.viewAttributes.set(mode === 'view' ? (stored ?? []) : undefined);
  }
  check(): boolean {
    return this.isValidAttributes();
  }
  value(): readonly AttributeValue[] {
    return attributeValues(this.shown(), this.savedattributes() !== undefined);
  }
  othersTexts(stored: readonly StoredAttributeValue[] = [], at: readonly string[]): string | undefined {
    const names = at.map((path) => this.savedattributes()?.[Number.parseInt(path, 10)]?.attribute_name);
    const told = editedAttributes(this.attributes(), stored)
      .filter(({ attribute_name }) => names.includes(attribute_name))
      .map((attribute) => {
        const value = listOf(attribute).map((one) => asText(optionOf(this.#choicesOf(attribute), one)?.NAME ?? one));
        const text = this.#texts.instant('FORMS.CHANGED_TO', { value: value.join(', ') }) as string;
        return `${attribute.attribute_display_name || attribute.attribute_name}: ${text}`;
      });
    return told.join(' ') || undefined;
  }
  clear(): void {
    this.#typed().clear();
    this.editAttributesArry.set([startedAttributes(this.attributes())]);
    this.clearmessage();
  }

  protected readonly idsOf = (options: readonly Option[]) => options.map(({ ID }) => ID);
  protected change(place: number, value: Attribute['default_value']): void {
    // Sliders don't report it themselves.
    this.#host.dispatchEvent(new Event(ENTERED, { bubbles: true }));
    this.#typed().set(keyOf(this.shown()[place]!), value);
    const changed = this.shown().map((attribute, i) =>
      i === place ? { ...attribute, default_value: value } : attribute,
    );
    this.editAttributesArry.update(([, ...others]) => [changed, ...others]);
    this.clearmessage();
  }
}
