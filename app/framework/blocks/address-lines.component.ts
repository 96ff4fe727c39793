import { booleanAttribute, Component, computed, inject, input, model, output, signal, viewChild } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { LoggerService } from '../../core/logger.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { session } from '../../core/session/session.ts';
import type { BlockContext, EmbeddedBlock } from '../forms/embedded-block.ts';
import { FormStore } from '../forms/form-store.ts';
import { LineTableComponent } from '../lines/line-table.component.ts';
import { addressLines, type AddressEntry } from './address-lines.ts';

/** The postal addresses of a record, as a part of its forms. */
@Component({
  selector: 'app-address-lines',
  imports: [LineTableComponent],
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
  `,
  template: `
    <app-line-table
      [table]="table"
      [form]="form"
      [title]="title()"
      [mandatory]="!optional() && !mayBeEmpty()"
      [viewonly]="flag() === 'view'"
      [locked]="eanbleAddressActions()"
      [tick]="mobileListChexkBox() === 'true' ? 'COMMON_BUTTONS.BUTTON_INVITE' : ''"
      [entries]="addresses()"
      [(message)]="message"
      (entriesChange)="take($event)"
      (tapped)="itemClickEvent.emit($event)"
      (ticked)="actionClicked.emit({ action: 'CHECKBOX', data: $event })"
      (continued)="infiniteScrollCalled.emit($event)"
    />
  `,
})
export class AddressLinesComponent implements EmbeddedBlock<readonly AddressEntry[]> {
  protected readonly lines = viewChild.required<LineTableComponent<AddressEntry>>(LineTableComponent);
  readonly #records = inject(RecordLookups);
  readonly #logger = inject(LoggerService);
  readonly #route = inject(ActivatedRoute);

  readonly title = input<string>();
  readonly addresses = model<readonly AddressEntry[]>([]);
  /** "users": a person's addresses; "enterprise": those of the person's own enterprise; "view": only to look at. */
  readonly flag = model('');
  /** While set, an address that is clicked does not open. */
  readonly eanbleAddressActions = input(false, { transform: booleanAttribute });
  /** "true": the phone list has a check box for each address. */
  readonly mobileListChexkBox = input('');
  /** For addresses beside a main one that the form asks for itself: none of them need be primary. */
  readonly optional = input(false, { transform: booleanAttribute });
  /** No address at all is fine too. */
  readonly mayBeEmpty = input(false, { transform: booleanAttribute });
  readonly valueChange = output<readonly AddressEntry[]>();
  readonly itemClickEvent = output<AddressEntry>();
  readonly actionClicked = output<{ readonly action: string; readonly data: AddressEntry }>();
  readonly infiniteScrollCalled = output<number>();

  protected readonly message = signal('');
  readonly #ofForm = signal<number | string | undefined>(undefined);
  readonly #enterprise = computed(() => {
    if (this.flag() === 'enterprise') return session.enterprise?._id ?? session.enterprise?.enterprise_id;
    return this.#ofForm() ?? this.#route.snapshot.paramMap.get('id') ?? session.selectedEnterpriseId;
  });
  /** The enterprise's own primary address, where a person's first one may start from. */
  #suggested: AddressEntry | undefined;
  protected readonly table = addressLines(() =>
    this.flag() === 'users' && !this.addresses().length ? this.#suggested : undefined,
  );
  /** Its lookups are those of that enterprise. */
  protected readonly form = new FormStore({}, () => ({
    enterprise: { ...this.#records.getSelcetedEnterpriseObj(), enterprise_id: Number(this.#enterprise()) },
  }));

  addressDetails(): readonly AddressEntry[] {
    return this.addresses();
  }
  displayPrimaryAddrValidation(): void {
    this.message.set('ADDRESS_LINES.PRIMARY_MISSING');
  }

  load(addresses: readonly AddressEntry[] | undefined, { mode, enterpriseId }: BlockContext): void {
    this.#ofForm.set(enterpriseId);
    if (mode === 'view') this.flag.set('view');
    this.addresses.set(addresses ?? []);
    this.message.set('');
    const enterprise = this.#enterprise();
    if (this.flag() === 'users' && enterprise) void this.#suggestFrom(enterprise);
  }
  check(): boolean {
    this.take(this.addresses());
    const isExempt = this.optional() || (this.mayBeEmpty() && !this.addresses().length);
    const valid = isExempt || this.addresses().some(({ primary }) => primary);
    if (!valid) this.displayPrimaryAddrValidation();
    return valid;
  }
  value(): readonly AddressEntry[] {
    return this.addresses();
  }
  othersTexts(stored: readonly AddressEntry[] | undefined, at: readonly string[]): string | undefined {
    return this.lines().othersTexts(stored, at);
  }
  clear(): void {
    this.addresses.set([]);
    this.message.set('');
  }

  /** Where one must be primary, the only address is. */
  protected take(addresses: readonly AddressEntry[]): void {
    const isMissing = !this.optional() && addresses.length === 1 && !addresses[0]!.primary;
    const taken = isMissing ? [{ ...addresses[0]!, primary: true }] : addresses;
    if (taken === this.addresses()) return;
    this.addresses.set(taken);
    this.valueChange.emit(taken);
  }

  async #suggestFrom(enterprise: number | string): Promise<void> {
    try {
      const [first] = (await this.#records.getEnterprisesViewData(enterprise)).address ?? [];
      this.#suggested = first?.primary ? first : undefined;
    } catch (error) {
      this.#logger.setLoggerError('AddressLinesComponent', 'getEnterprisesViewData', error);
    }
  }
}
