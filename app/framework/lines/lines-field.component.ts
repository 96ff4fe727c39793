import { Component, computed, inject, input, linkedSignal, viewChild } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { LinesSpec } from '../../../domain/records/fields.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { Fault } from '../../../domain/records/rules.ts';
import type { FieldMessage } from '../controls/field-control.ts';
import { BoundControl } from '../forms/bound-control.ts';
import type { Values } from '../forms/form-field.ts';
import { LineTableComponent } from './line-table.component.ts';
import type { LinesDeclaration } from './lines-declaration.ts';

const NONE: readonly Values[] = [];

/** A `lines()` field. Its value stands in the form, so rules and derived fields see every change. */
@Component({
  selector: 'app-lines-field',
  imports: [LineTableComponent],
  template: `
    <app-line-table
      [table]="declared()"
      [form]="field().form()"
      [title]="field().label()"
      [entries]="listed()"
      [stored]="stored()"
      [mandatory]="least() > 0"
      [viewonly]="field().locked()"
      [emptyText]="emptyText()"
      [(message)]="message"
      (entriesChange)="field().change($event)"
    />
  `,
})
export class LinesFieldComponent extends BoundControl {
  readonly table = input.required<LinesDeclaration>();
  readonly #texts = inject(TranslateService);

  protected readonly dialogs = viewChild.required<LineTableComponent<Values>>(LineTableComponent);
  protected readonly declared = computed(() => ({ core: this.field().declared().spec as LinesSpec, ...this.table() }));
  protected readonly lines = computed(() => (this.field().value() || NONE) as readonly Values[]);
  protected readonly stored = computed(() => {
    const { record, mode } = this.field().form().place();
    return ((mode === 'edit' && valueAt(record, this.field().declared().name)) || NONE) as readonly Values[];
  });
  protected readonly listed = computed(() => {
    const keyOf = this.field().locked() && this.table().listedOnce;
    return keyOf ? [...Map.groupBy(this.lines(), keyOf).values()].map(([first]) => first!) : this.lines();
  });
  protected readonly emptyText = computed(() => {
    const form = this.field().form();
    const asksFirst = form.place().mode !== 'view' && this.field().locked();
    return (asksFirst && form.follow(this.field().declared().missing)) || 'LINES.EMPTY';
  });
  protected readonly least = computed(() => Math.max(Number(this.field().min() ?? 0), this.field().required() ? 1 : 0));
  protected readonly message = linkedSignal({ source: this.lines, computation: () => '' });

  override isValid(): boolean {
    if (this.field().locked()) return true;
    const least = this.least();
    const tooFew = this.table().tooFew ?? (this.#texts.instant('LINES.TOO_FEW', { least }) as string);
    this.message.set(this.lines().length < least ? tooFew : '');
    return !this.message();
  }
  /** Leads to the line that it is about: its form opens, with the message at its field. */
  override showMessage(message: FieldMessage, at: string): void {
    const [place = '', ...field] = at.split('.');
    const fault: Fault = { ...message, ...(field.length && { field: field.join('.') }) };
    if (!at) this.message.set(this.#texts.instant(message.text, message.values) as string);
    else this.dialogs().refuse(this.lines()[Number(place)]!, fault);
  }
  othersTexts(stored: unknown, at: readonly string[]): string {
    return this.dialogs().othersTexts(stored as readonly Values[], at) ?? '';
  }
  override focus(): void {
    if (this.message()) this.dialogs().focus();
  }
  /** The ids of the stored lines that are gone. */
  sent(): object | undefined {
    const { removed } = this.declared().core;
    if (!removed || this.field().form().place().mode !== 'edit' || this.field().locked()) return undefined;
    const kept = new Set(this.lines().map(({ _id }) => _id));
    return { [removed]: this.stored().flatMap(({ _id }) => (kept.has(_id) ? [] : [_id])) };
  }
}
