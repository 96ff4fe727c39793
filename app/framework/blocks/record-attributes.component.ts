import { Component, computed, inject, input, signal } from '@angular/core';
import type { AttributeDefinition, AttributePage } from '../../../domain/admin/config/attribute-definition.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { LoggerService } from '../../core/logger.ts';
import { AttributeDefinitions } from '../../core/records/attribute-definitions.ts';
import { sameId } from '../controls/option.ts';
import type { BlockContext } from '../forms/embedded-block.ts';
import { EmbeddedPartComponent } from '../forms/embedded-part.component.ts';
import { storedId } from '../forms/stored-choice.ts';
import { AttributeValuesComponent } from './attribute-values.component.ts';
import type { Attribute, StoredAttributeValue } from './attribute-values.ts';
import { DefinedAttributes } from './defined-attributes.ts';

/** The attributes that an enterprise has defined for the records of a page, with what this record has for them. */
@Component({
  selector: 'app-record-attributes',
  imports: [AttributeValuesComponent],
  template: `<app-attribute-values
    [attributes]="attributes()"
    [savedattributes]="saved()"
    [viewAttributes]="viewed()"
  />`,
})
export class RecordAttributesComponent extends DefinedAttributes {
  readonly #definitions = inject(AttributeDefinitions);
  readonly #logger = inject(LoggerService);
  readonly page = input.required<AttributePage>();
  /** The values are only shown, also in a form. */
  readonly viewonly = input(false);
  /** The name of an attribute that the page asks for in a field of its own. */
  readonly without = input<string>();
  #asked = 0;
  readonly #reference = signal<number | undefined>(undefined);
  readonly #host = inject(EmbeddedPartComponent, { optional: true });
  readonly #all = signal<readonly AttributeDefinition[]>([]);
  readonly isReading = signal(true);
  /** A field-level attribute comes and goes with the choice in its field. Typed values stay while the set does. */
  protected readonly attributes = computed(
    (): readonly Attribute[] => {
      const values = this.#host?.form().context().values;
      return this.#all().filter(
        ({ is_field_level_attribute, ref_field = '', ref_field_value }) =>
          !is_field_level_attribute ||
          sameId(this.#reference() ?? storedId(valueAt(values, ref_field)), ref_field_value),
      );
    },
    { equal: (a, b) => a.length === b.length && a.every((one, at) => one === b[at]) },
  );

  override load(stored: readonly StoredAttributeValue[] = [], context: BlockContext): void {
    super.load(stored, this.viewonly() ? { mode: 'view' } : context);
    // A copy starts with the values of its model.
    if (!this.viewonly() && context.mode === 'create' && stored.length) this.saved.set(stored);
    void this.attributesList(context.enterpriseId, context.reference);
  }
  override check(): boolean {
    return this.viewonly() || super.check();
  }

  async attributesList(enterpriseId: number | string = 0, reference?: number): Promise<void> {
    const asked = ++this.#asked;
    try {
      const definitions = await this.#definitions.all(this.page(), enterpriseId);
      if (asked !== this.#asked) return;
      this.#reference.set(reference);
      this.#all.set(definitions.filter(({ attribute_name }) => attribute_name !== this.without()));
    } catch (error) {
      this.#logger.setLoggerError('RecordAttributesComponent', 'attributesList', error);
    } finally {
      if (asked === this.#asked) this.isReading.set(false);
    }
  }
}
