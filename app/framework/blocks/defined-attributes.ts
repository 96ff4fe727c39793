import { Directive, signal, viewChild, type Signal } from '@angular/core';
import type { BlockContext, EmbeddedBlock } from '../forms/embedded-block.ts';
import { AttributeValuesComponent } from './attribute-values.component.ts';
import { shownAttributes, type Attribute, type AttributeValue, type StoredAttributeValue } from './attribute-values.ts';

type Stored = readonly StoredAttributeValue[];

/** For parts that read the definitions of attributes, and leave their values to the component that shows them. */
@Directive()
export abstract class DefinedAttributes implements EmbeddedBlock<Stored, readonly AttributeValue[]> {
  protected abstract readonly attributes: Signal<readonly Attribute[]>;
  protected readonly saved = signal<Stored | undefined>(undefined);
  protected readonly viewed = signal<Stored | undefined>(undefined);
  protected readonly values = viewChild.required(AttributeValuesComponent);

  load(stored: Stored = [], { mode }: BlockContext): void {
    this.saved.set(mode === 'edit' ? stored : undefined);
    this.viewed.set(mode === 'view' ? stored : undefined);
  }
  check(): boolean {
    return this.values().check();
  }
  value(): readonly AttributeValue[] {
    return this.values().value();
  }
  othersTexts(stored: Stored | undefined, at: readonly string[]): string | undefined {
    return this.values().othersTexts(stored, at);
  }
  clear(): void {
    this.values().clear();
  }
  isEmpty(): boolean {
    const viewed = this.viewed();
    return !(viewed ? shownAttributes(this.attributes(), viewed) : this.attributes()).length;
  }
}
