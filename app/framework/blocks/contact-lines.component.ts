import { Component, computed, inject, input, model, signal, viewChild } from '@angular/core';
import type { BlockContext, EmbeddedBlock } from '../forms/embedded-block.ts';
import { LineTableComponent } from '../lines/line-table.component.ts';
import { contactLines, type ContactEntry } from './contact-lines.ts';
import { LineLookups } from './line-lookups.ts';

/** The contact persons of a record, as a part of its forms. */
@Component({
  selector: 'app-contact-lines',
  imports: [LineTableComponent],
  template: `<app-line-table
    [table]="table()"
    [title]="title()"
    mandatory
    [(entries)]="contactsData"
    [(viewonly)]="viewFlag"
    [(message)]="message"
  />`,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
  `,
})
export class ContactLinesComponent implements EmbeddedBlock<readonly ContactEntry[]> {
  protected readonly lines = viewChild.required<LineTableComponent<ContactEntry>>(LineTableComponent);
  readonly #lookups = inject(LineLookups);
  protected readonly message = signal('');

  readonly title = input('COMMON_BLOCK_TITLES.CONTACT_DETAILS');
  readonly contactsData = model<readonly ContactEntry[]>([]);
  readonly viewFlag = model(false);
  /** The kind of record, which is part of the ids of buttons. */
  readonly objectType = input('');
  readonly table = computed(() =>
    contactLines(
      this.#lookups.of(() => this.#enterprise ?? this.#lookups.ownEnterprise()),
      this.objectType(),
    ),
  );
  #enterprise?: number | string;

  contactCommonDetails(): readonly ContactEntry[] {
    return this.contactsData();
  }
  displayPrimaryAddrValidation(): void {
    this.message.set('CONTACT_LINES.MISSING');
  }

  load(stored: readonly ContactEntry[] | undefined, context: BlockContext): void {
    this.#enterprise = context.enterpriseId;
    this.viewFlag.set(context.mode === 'view');
    this.contactsData.set(stored ?? []);
    this.message.set('');
  }
  check(): boolean {
    const valid = this.contactsData().length > 0;
    if (!valid) this.displayPrimaryAddrValidation();
    return valid;
  }
  value(): readonly ContactEntry[] {
    return this.contactsData();
  }
  othersTexts(stored: readonly ContactEntry[] | undefined, at: readonly string[]): string | undefined {
    return this.lines().othersTexts(stored, at);
  }
  clear(): void {
    this.contactsData.set([]);
    this.message.set('');
  }
}
