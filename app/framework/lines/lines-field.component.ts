import { Component, computed, ElementRef, inject, input, linkedSignal, viewChild } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { sumOf } from '../../../domain/records/amounts.ts';
import { formatOf } from '../../../domain/records/field-specs.ts';
import type { LinesSpec } from '../../../domain/records/fields.ts';
import { canEditLine, canRemoveLine, lineKey } from '../../../domain/records/line-rules.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { storedAs } from '../../../domain/records/reference-values.ts';
import type { Fault } from '../../../domain/records/rules.ts';
import { LoggerService } from '../../core/logger.ts';
import { type FieldMessage, isBlank } from '../controls/field-control.ts';
import { BoundControl } from '../forms/bound-control.ts';
import type { FormContext, Following, Mode } from '../forms/form-context.ts';
import type { FormField, Values } from '../forms/form-field.ts';
import { withValue } from '../forms/form-store.ts';
import { asNewRecord } from '../forms/new-record.ts';
import { FormFields } from '../kinds/form-fields.ts';
import { OUTER_VALUES } from '../references/reference-picker.ts';
import { FieldTexts } from '../views/field-texts.ts';
import { InlineLinesComponent } from './inline-lines.component.ts';
import { LineTableComponent } from './line-table.component.ts';
import type { LineTable } from './line-table.ts';
import type { LinesDeclaration } from './lines-declaration.ts';
import { othersLines } from './others-lines.ts';

const NONE: readonly Values[] = [];

/** A `lines()` field. Its value stands in the form, so rules and derived fields see every change. */
@Component({
  selector: 'app-lines-field',
  imports: [InlineLinesComponent, LineTableComponent],
  template: `
    @if (table().inline && !field().locked()) {
      <app-inline-lines
        #inline
        [table]="lineTable()"
        [title]="field().label()"
        [entries]="lines()"
        [message]="message()"
        [mandatory]="least() > 0"
        (entriesChange)="field().change($event)"
      />
    } @else {
      <app-line-table
        [table]="lineTable()"
        [title]="field().label()"
        [entries]="listed()"
        [mandatory]="least() > 0"
        [viewonly]="field().locked()"
        [emptyText]="emptyText()"
        [(message)]="message"
        (entriesChange)="field().change($event)"
      />
    }
  `,
})
export class LinesFieldComponent extends BoundControl {
  readonly table = input.required<LinesDeclaration>();
  readonly #fields = inject(FormFields);
  readonly #texts = inject(FieldTexts);
  readonly #translate = inject(TranslateService);
  readonly #logger = inject(LoggerService);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly inline = viewChild<InlineLinesComponent>('inline');
  protected readonly dialogs = viewChild<LineTableComponent<Values>>(LineTableComponent);
  protected readonly lines = computed(() => (this.field().value() || NONE) as readonly Values[]);
  protected readonly listed = computed(() => {
    const keyOf = this.field().locked() && this.table().listedOnce;
    return keyOf ? [...Map.groupBy(this.lines(), keyOf).values()].map(([first]) => first!) : this.lines();
  });
  protected readonly emptyText = computed(() => {
    const { missing } = this.field().declared();
    return this.#form().place().mode !== 'view' && this.field().locked() && missing ? missing : 'LINES.EMPTY';
  });
  protected readonly least = computed(() => Math.max(Number(this.field().min() ?? 0), this.field().required() ? 1 : 0));
  protected readonly message = linkedSignal({ source: this.lines, computation: () => '' });
  readonly #spec = computed(() => this.field().declared().spec as LinesSpec);
  readonly #columnNames = computed(() => this.#form().follow(this.table().columns), {
    equal: (a, b) => String(a) === String(b),
  });
  readonly #most = computed(() => this.#form().follow(this.table().most));
  protected readonly lineTable = computed((): LineTable<Values> => {
    const [
      {
        name,
        fields,
        duplicate,
        ids,
        bodyClass,
        searchable,
        folded,
        removeQuestion,
        order,
        phone,
        totals,
        start,
        switches,
        editable = true,
        sameOnEdit = true,
        may,
        link,
        sheet,
        action,
      },
      spec,
    ] = [this.table(), this.#spec()];
    const { reopened, isReadOnly, onAdd, onEdit, primary, editedInPlace, rules = [] } = this.table();
    const columns = this.#layout('view', this.#columnNames());
    const onPhone = typeof phone === 'object' ? this.#layout('view', phone) : columns;
    const cell = (field: { name: string }) => `$${field.name.replaceAll('.', '_')}`;
    return {
      name,
      duplicate,
      ids,
      bodyClass,
      onAdd: onAdd && ((others, added) => this.#form().follow(() => onAdd(others, added))),
      onEdit,
      sortBy: this.table().sortBy,
      editedInPlace,
      primary: primary && {
        ...primary,
        is: (line) => line[primary.field] === true,
        without: (line) => ({ ...line, [primary.field]: false }),
      },
      isReadOnly: isReadOnly && ((line) => this.#form().follow((context) => isReadOnly(line, context))),
      searchable,
      folded,
      removeQuestion,
      most: this.#most() ?? spec.max,
      columns: columns.map((field) => ({
        header: field.label,
        field: cell(field),
        // A number that is chosen by name is no figure.
        class: field.spec?.kind === 'number' && !('options' in fields[field.name]!) ? 'text-end' : '',
      })),
      phone:
        typeof phone === 'function'
          ? (row) => this.#form().follow(() => phone((name) => String(row[cell({ name })] ?? '')))
          : onPhone.map((field) => [field.label, cell(field)]),
      switches: switches ? { column: cell({ name: switches }), flag: switches } : undefined,
      row: (line) => Object.fromEntries([...columns, ...onPhone].map((one) => [cell(one), this.#text(one, line)])),
      totals: (lines) => {
        const summed = this.#layout('view', totals ?? []);
        const valuesOf = ({ name }: FormField) => lines.map((line) => valueAt(line, name) as number);
        // Amounts that nobody has entered don't add up to nothing.
        if (summed.flatMap(valuesOf).every(isBlank)) return undefined;
        return Object.fromEntries(
          summed.map((field) => {
            const sum = sumOf(valuesOf(field));
            return [cell(field), this.#texts.ofValue(sum, formatOf(field.spec)).text];
          }),
        );
      },
      fields: (action) => this.#layout(action === 'ADD' ? 'create' : action === 'VIEW' ? 'view' : 'edit'),
      place: () => ({
        ...this.#form().place(),
        parent: this.#form().values() as never,
        kind: { core: spec, fields },
      }),
      order: () => order,
      rules,
      values: (line) => ({
        ...(line ?? { ...asNewRecord(spec), ...this.#form().follow(start) }),
        ...(line && this.#form().follow((context) => (isReadOnly?.(line, context) ? {} : reopened?.(line, context)))),
        [OUTER_VALUES]: this.#outerValues(),
      }),
      entry: (values) => this.#line(values),
      same: (a, b) => lineKey(spec, a) !== undefined && lineKey(spec, a) === lineKey(spec, b),
      sameOnEdit,
      sheet,
      picture: this.table().picture,
      may: may && ((action) => this.#form().follow(() => may(action))),
      link: link && {
        ...link,
        column: cell({ name: link.column }),
        to: (line) => this.#form().follow(() => link.to(line)),
      },
      canEdit: (line) => editable && (!this.#stored(line) || canEditLine(spec, this.#stored(line)!)),
      canRemove: (line) => !this.#stored(line) || canRemoveLine(spec, this.#stored(line)!),
      action: action && { ...action, run: (lines, place) => this.#form().follow(() => action.run(lines, place)) },
      afterTake: (line, before) => this.#form().follow((context) => this.table().taken?.(line, context, before)),
      afterRemove: (line) => void this.#afterRemove(line),
    };
  });

  override isValid(): boolean {
    if (this.field().locked()) return true;
    if (this.inline()?.isValid() === false) return false;
    const least = this.least();
    const tooFew = this.table().tooFew ?? (this.#translate.instant('LINES.TOO_FEW', { least }) as string);
    this.message.set(this.lines().length < least ? tooFew : '');
    return !this.message();
  }
  /** Leads to the line that it is about: its form opens, with the message at its field. */
  override showMessage(message: FieldMessage, at: string): void {
    const [place = '', ...field] = at.split('.');
    const fault: Fault = { ...message, ...(field.length && { field: field.join('.') }) };
    if (!at) this.message.set(this.#translate.instant(message.text, message.values) as string);
    else if (this.inline()) this.inline()!.refuse(Number(place), fault);
    else this.dialogs()?.refuse(this.lines()[Number(place)]!, fault);
  }
  othersTexts(stored: unknown, at: readonly string[]): string {
    const own = this.lines();
    return othersLines(this.#translate, at, {
      own,
      shown: this.dialogs()?.value() ?? own,
      stored: (stored || NONE) as readonly Values[],
      fields: this.#layout('view'),
      textOf: (field, line) => this.#text(field, line),
      same: this.lineTable().same,
    });
  }
  override focus(): void {
    if (this.message()) this.#host.querySelector<HTMLElement>('button')?.focus();
  }
  /** The ids of the stored lines that are gone. */
  sent(): object | undefined {
    const { removed } = this.#spec();
    if (!removed || this.#form().place().mode !== 'edit' || this.field().locked()) return undefined;
    const kept = new Set(this.lines().map(({ _id }) => _id));
    return { [removed]: this.#storedLines().flatMap(({ _id }) => (kept.has(_id) ? [] : [_id])) };
  }

  #form() {
    return this.field().form();
  }
  #outerValues(): Values {
    const values = this.#form().values();
    return { ...(values[OUTER_VALUES] as Values), ...values };
  }
  #storedLines(): readonly Values[] {
    const { record, mode } = this.#form().place();
    return ((mode === 'edit' && valueAt(record, this.field().declared().name)) || NONE) as readonly Values[];
  }
  #stored({ _id }: Values): Values | undefined {
    return _id === undefined ? undefined : this.#storedLines().find((line) => line['_id'] === _id);
  }

  #layout(mode: Mode, only?: readonly string[]): FormField[] {
    const laidOut = { core: this.#spec(), fields: this.table().fields };
    const fields = this.#fields.layout(laidOut, mode, { only }) as FormField[];
    return only ? only.flatMap((name) => fields.filter((field) => field.name === name)) : fields;
  }

  #text(field: FormField, line: Values): string {
    const form = this.#form();
    const ofLine = (context: FormContext) =>
      ({ ...context, values: line, record: line, parent: context.values, mode: 'view' }) as unknown as FormContext;
    const { text, isKey } = this.#texts.of(field, {
      values: () => line,
      follow: <R>(hook: Following<R>) =>
        typeof hook === 'function' ? form.follow((context) => (hook as (c: FormContext) => R)(ofLine(context))) : hook,
    });
    return isKey ? (this.#translate.instant(text) as string) : text;
  }

  /** Without the form's own values, and without copies whose reference was emptied: the server would look it up by them. */
  #line(values: Values): Values {
    const emptied = Object.entries(this.#spec().fields).flatMap(([name, spec]) =>
      spec?.kind === 'reference' && spec.flat && isBlank(valueAt(values, name)) ? storedAs(spec, name, []) : [],
    );
    const own = Object.fromEntries(Object.entries(values).filter(([name]) => !name.startsWith('$')));
    return emptied.reduce<Values>((line, [name, value]) => withValue(line, name, value), own);
  }

  async #afterRemove(line: Values): Promise<void> {
    try {
      const submits = await this.#form().follow((context) => this.table().removed?.(line, context));
      if (submits) this.#host.closest('form')?.requestSubmit();
    } catch (error) {
      this.#logger.setLoggerError('LinesFieldComponent', this.field().declared().name, error);
    }
  }
}
