import { Component, inject, input, signal, viewChild } from '@angular/core';
import type { PageKind } from '../../../domain/constants/pages.ts';
import { LoggerService } from '../../core/logger.ts';
import { AttributeDefinitions } from '../../core/records/attribute-definitions.ts';
import type { BlockContext, EmbeddedBlock } from '../forms/embedded-block.ts';
import { AttributeValuesComponent } from './attribute-values.component.ts';
import { shownAttributes, type Attribute, type AttributeValue, type StoredAttributeValue } from './attribute-values.ts';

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
export class RecordAttributesComponent implements EmbeddedBlock<
  readonly StoredAttributeValue[],
  readonly AttributeValue[]
> {
  readonly #definitions = inject(AttributeDefinitions);
  readonly #logger = inject(LoggerService);
  readonly page = input.required<PageKind>();
  /** The values are only shown, also in a form. */
  readonly viewonly = input(false);
  #asked = 0;
  protected readonly attributes = signal<readonly Attribute[]>([]);
  protected readonly saved = signal<readonly StoredAttributeValue[] | undefined>(undefined);
  protected readonly viewed = signal<readonly StoredAttributeValue[] | undefined>(undefined);
  protected readonly values = viewChild.required(AttributeValuesComponent);

  load(stored: readonly StoredAttributeValue[] = [], context: BlockContext): void {
    const mode = this.viewonly() ? 'view' : context.mode;
    // A copy starts with the values of its model.
    this.saved.set(mode === 'edit' || (mode === 'create' && stored.length) ? stored : undefined);
    this.viewed.set(mode === 'view' ? stored : undefined);
    void this.attributesList(context.enterpriseId, context.reference);
  }
  check(): boolean {
    return this.viewonly() || this.values().check();
  }
  value(): readonly AttributeValue[] {
    return this.values().value();
  }
  clear(): void {
    this.values().clear();
  }
  isEmpty(): boolean {
    const viewed = this.viewed();
    return !(viewed ? shownAttributes(this.attributes(), viewed) : this.attributes()).length;
  }

  async attributesList(enterpriseId: number | string = 0, reference?: number): Promise<void> {
    const asked = ++this.#asked;
    try {
      const definitions = await this.#definitions.of(this.page(), enterpriseId, reference);
      if (asked === this.#asked) this.attributes.set(definitions);
    } catch (error) {
      this.#logger.setLoggerError('record-attributes', 'attributesList', error);
    }
  }
}
