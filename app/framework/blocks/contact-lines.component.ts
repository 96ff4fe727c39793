import { Component, computed, inject, input, model, signal, viewChild } from '@angular/core';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import type { BlockContext, EmbeddedBlock } from '../forms/embedded-block.ts';
import { FormStore } from '../forms/form-store.ts';
import { LineTableComponent } from '../lines/line-table.component.ts';
import { contactLines, type ContactEntry } from './contact-lines.ts';

/** The contact persons of a record, as a part of its forms. */
@Component({
  selector: 'app-contact-lines',
  imports: [LineTableComponent],
  template: `<app-line-table
    [table]="table()"
    [form]="form"
    [title]="title()"
    mandatory
    [(entries)]="contactsData"
    [viewonly]="viewFlag()"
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
  readonly #enterprise = signal(inject(RecordLookups).getSelcetedEnterpriseObj());
  protected readonly message = signal('');

  readonly title = input<string>();
  readonly contactsData = model<readonly ContactEntry[]>([]);
  readonly viewFlag = model(false);
  /** The kind of record, which is part of the ids of buttons. */
  readonly objectType = input('');
  protected readonly table = computed(() => contactLines(this.objectType()));
  protected readonly form = new FormStore({}, () => ({ enterprise: this.#enterprise() }));

  contactCommonDetails(): readonly ContactEntry[] {
    return this.contactsData();
  }
  displayPrimaryAddrValidation(): void {
    this.message.set('CONTACT_LINES.MISSING');
  }

  load(stored: readonly ContactEntry[] | undefined, { mode, enterpriseId }: BlockContext): void {
    this.#enterprise.update((one) => ({ ...one, enterprise_id: Number(enterpriseId ?? one.enterprise_id) }));
    this.viewFlag.set(mode === 'view');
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
