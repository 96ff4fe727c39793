/*
 * Shows the figures of a run, one row for each employee, with search, pages and totals, and lets
 * the adjustable ones be typed. Typed texts wait in #typed and are laid over the field's stored
 * rows in `rows`, from which the search, the page and the totals follow. Leaving a cell commits
 * them: readable figures enter the field, unreadable texts stay behind as faults. A choice from a
 * list skips this and enters the field at once. Validation commits first, then refuses while a
 * fault is left.
 */
import {
  Component,
  computed,
  ElementRef,
  inject,
  input,
  linkedSignal,
  resource,
  signal,
  viewChild,
} from '@angular/core';
import { MatPaginator, MatPaginatorIntl } from '@angular/material/paginator';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { sumOf } from '../../../../domain/records/amounts.ts';
import { valueAt } from '../../../../domain/records/paths.ts';
import { readTypedNumber } from '../../../../domain/records/written-number.ts';
import { readAdjustment, type RunKind, type RunRow } from '../../../../domain/work/workforce/pay/pay-run.ts';
import { amountSample, amountText, figureText } from '../../../core/amounts.ts';
import { ConfigurationService } from '../../../core/configuration/configuration-service.ts';
import { type ColumnGetter, ColumnHeader } from '../../../framework/columns/column-header.ts';
import { InputComponent } from '../../../framework/controls/input.component.ts';
import { plain } from '../../../framework/controls/option.ts';
import { BoundControl } from '../../../framework/forms/bound-control.ts';
import { EditGridComponent } from '../../../framework/grid/edit-grid.component.ts';
import type { CellChange, GridColumn, RowHead } from '../../../framework/grid/grid.ts';
import { PaginatorTexts } from '../../../framework/table/paginator-texts.ts';
import { FieldTexts } from '../../../framework/views/field-texts.ts';

/** The browser lays out and paints all rows at each keystroke. */
const PAGE_SIZE = 12;

/** How the rows of attendances or payrolls are shown. */
export interface RunGrid {
  readonly run: RunKind;
  /** Its first column names the employee. */
  readonly columns: ColumnGetter;
  /**
   * Decides how a figure is read, how it is formatted and how wide its column is.
   */
  readonly isMoney: (field: string) => boolean;
}

/** A row's texts, by the columns' places. */
interface ShownRow {
  readonly row: RunRow;
  /**
   * Follows the order of #defined, so the text at place 3 belongs to the fourth column there.
   */
  readonly texts: readonly string[];
}
/** Texts that are being typed or can't be taken: by employee, then by field. */
type Typed = ReadonlyMap<number, Readonly<Record<string, string>>>;

/**
 * Row objects are replaced on each change, so a row is recognised by its employee. This takes for
 * granted that an employee has one row in a run.
 */
const keyOf = (row: RunRow) => row.work_resource.work_resource_id;

/** The employees' figures, a page at a time. A typed figure counts at once, and enters the form when its cell is left. */
@Component({
  selector: 'app-run-grid',
  imports: [EditGridComponent, InputComponent, MatPaginator, TranslatePipe],
  providers: [{ provide: MatPaginatorIntl, useClass: PaginatorTexts }],
  templateUrl: './run-grid.component.html',
  styleUrl: './run-grid.component.scss',
})
export class RunGridComponent extends BoundControl {
  readonly grid = input.required<RunGrid>();
  readonly #catalogue = inject(ColumnHeader);
  readonly #texts = inject(FieldTexts);
  readonly #translate = inject(TranslateService);
  readonly #configuration = inject(ConfigurationService);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  private readonly edited = viewChild(EditGridComponent);
  readonly #typed = signal<Typed>(new Map());
  /**
   * Keyed by the row object: a changed row is a new object and is formatted anew, and texts of
   * rows no longer in use can be freed.
   */
  readonly #formatted = new WeakMap<RunRow, ShownRow>();
  protected readonly search = signal('');
  /**
   * A new search starts at the first page again, yet the page can still be set by itself.
   */
  protected readonly page = linkedSignal({ source: this.search, computation: () => 0 });
  protected readonly pageSize = PAGE_SIZE;
  protected readonly editable = computed(() => !this.field().locked());
  readonly #stored = computed(() => (this.field().value() ?? []) as readonly RunRow[]);
  /**
   * Rows with typed texts are recalculated with them. Of the rest, those that are still the very
   * objects of the record keep their totals as read, and the others are totalled again.
   */
  protected readonly rows = computed(() => {
    const [typed, { run }] = [this.#typed(), this.grid()];
    const { record } = this.field().form().place();
    // Compares by object and not by content, so even an equal copy counts as changed. A new record
    // gives an empty set.
    const asRead = new Set(valueAt(record, this.field().declared().name) as RunRow[] | undefined);
    return this.#stored().map((row) => {
      if (typed.has(keyOf(row))) return this.#withTyped(row, typed.get(keyOf(row))!);
      // It may join two people's changes.
      return asRead.has(row) ? row : run.totalled(row);
    });
  });
  protected readonly found = computed(() => {
    const wanted = plain(this.search().trim());
    // Name and number are joined, so either can be searched for, and both sides go through plain
    // before they are compared.
    const isWanted = (row: RunRow) =>
      plain(`${row.work_resource.work_resource_name} ${row.resource_number}`).includes(wanted);
    return wanted ? this.rows().filter(isWanted) : this.rows();
  });

  readonly #choices = resource({
    // With undefined the resource stays idle, so a locked grid doesn't load the choices.
    params: () => (this.editable() ? this.grid().run.choice.type : undefined),
    loader: ({ params }) => {
      const { record, enterprise } = this.field().form().place();
      // The choices are those of the enterprise that owns the record, which may differ from the
      // present one; a new record uses the present one.
      const owner = Number(valueAt(record, 'enterprise.enterprise_id') ?? enterprise.enterprise_id);
      return this.#configuration.lookupOptions(params, '', owner);
    },
  });
  readonly #options = computed(() => (this.#choices.hasValue() ? this.#choices.value() : []));
  /**
   * The employee's number is taken out first, as it stands under the name, and then the first
   * column is dropped, as it is the name itself. The ending .lookup_id is cut off so that a field
   * matches the row's property. The result moves to the front, and the stable sort leaves the
   * others in order.
   */
  readonly #defined = computed(() => {
    const { columns, run } = this.grid();
    const [, ...figures] = this.#catalogue[columns]()[0]!
      .filter(({ field }) => field !== 'resource_number')
      .map(({ field, header }) => ({ field: field.replace(/\.lookup_id$/, ''), header }));
    return figures.toSorted((a, b) => Number(b.field === run.result) - Number(a.field === run.result));
  });
  protected readonly head: RowHead<ShownRow> = {
    header: 'WORK_PROJECTS.WORK_RESOURCE',
    key: ({ row }) => keyOf(row),
    name: ({ row }) => row.work_resource.work_resource_name,
    note: ({ row }) => row.resource_number,
  };
  protected readonly columns = computed(() => {
    const { run, isMoney } = this.grid();
    return this.#defined().map(({ field, header }, place): GridColumn<ShownRow> => {
      // The place in #defined is the column's address; `type` turns it back into the field.
      const column = { field: `texts.${place}`, header };
      if (field === run.choice.field) return { ...column, width: 176, options: this.#options() };
      const isFigure = isMoney(field) || /hours|week_ends/.test(field);
      // It stays in sight.
      const isResult = field === run.result;
      const width = isMoney(field) ? 104 : isResult ? 72 : undefined;
      const looks = { class: isFigure ? 'text-end' : '', width };
      // What isn't an adjustment can't be typed. The result belongs here too, and is frozen at the
      // front.
      if (!(field in run.adjustments))
        return { ...column, ...looks, locked: true, frozen: isResult, leading: isResult };
      const inputMode = isMoney(field) ? 'decimal' : 'numeric';
      return { ...column, ...looks, inputMode, isFaulty: ({ row }) => this.#isFaulty(row, field) };
    });
  });
  /**
   * Page 1 shows the found rows 12 to 23. Only this page is turned into texts.
   */
  protected readonly shown = computed(() =>
    this.found()
      .slice(this.page() * PAGE_SIZE, (this.page() + 1) * PAGE_SIZE)
      .map((row) => this.#shownRow(row)),
  );

  /**
   * The first place is the result's, as #defined sorts it there.
   */
  protected readonly resultHeader = computed(() => this.#defined()[0]!.header);
  /** One sum for each currency. */
  protected readonly total = computed(() => {
    // Adds up all rows, whatever is searched for. Rows without a currency form a group of their
    // own, which is left out when its sum is zero and other groups exist. Sums of 100 in EUR and
    // 50 in USD are joined by a plus sign, not added.
    const { result } = this.grid().run;
    const byCurrency = Map.groupBy(this.rows(), (row) => String(valueAt(row, 'currency_code.lookup_name') ?? ''));
    return [...byCurrency]
      .map(([currency, rows]) => ({ currency, sum: sumOf(rows.map((row) => valueAt(row, result) as number)) }))
      .filter(({ currency, sum }) => currency || sum || byCurrency.size === 1)
      .map(({ currency, sum }) => `${this.#figure(result, sum)} ${currency}`.trim())
      .join(' + ');
  });
  /**
   * Finds the first row, in stored order, with a text that can't be read; `focus` leads to it.
   */
  protected readonly faulty = computed(() => {
    const typed = this.#typed();
    const hasFault = (row: RunRow) => Object.keys(typed.get(keyOf(row)) ?? {}).some((one) => this.#isFaulty(row, one));
    return typed.size ? this.#stored().find(hasFault) : undefined;
  });

  protected type({ row: { row }, field: path, value }: CellChange<ShownRow>): void {
    // A path such as texts.3 gives place 3 in #defined.
    const { field } = this.#defined()[Number(path.split('.')[1])]!;
    if (field === this.grid().run.choice.field) return this.#choose(row, field, value);
    // The map and the employee's texts are copied, since a signal doesn't notice a change made
    // inside the same object.
    this.#typed.update((typed) => new Map(typed).set(keyOf(row), { ...typed.get(keyOf(row)), [field]: value }));
  }

  /** An emptied cell shows its earlier figure again; what is no figure stays to be corrected. */
  protected commit(): void {
    // Leaving a cell without having typed must not count as a change of the form.
    if (!this.#typed().size) return;
    // The faults are gathered while #typed still holds all the texts and the field its earlier
    // rows.
    const faulty = this.#stored().flatMap((row) => {
      const kept = Object.entries(this.#typed().get(keyOf(row)) ?? {}).filter(([field]) => this.#isFaulty(row, field));
      return kept.length ? [[keyOf(row), Object.fromEntries(kept)] as const] : [];
    });
    // This has to come before #typed is replaced: `rows` gets the typed figures from there, and
    // they would be lost.
    this.field().change(this.rows());
    this.#typed.set(new Map(faulty));
  }

  /**
   * A figure may still be waiting in a cell that hasn't been left, so it is committed before the
   * check.
   */
  override isValid(): boolean {
    this.commit();
    return !this.faulty();
  }
  /** What is computed differs wherever both have entered something, and is no clash. */
  othersTexts(stored: unknown, at: readonly string[]): string {
    const { run } = this.grid();
    // Each path is a row's place and a field. The other version of the row is looked up by
    // employee, as its place may differ there. Paths to anything but the choice or an adjustment
    // give no text, nor do rows found on one side only.
    const texts = at.flatMap((path) => {
      const [place, field = ''] = path.split('.');
      const row = this.#stored()[Number(place)];
      const other = (stored as readonly RunRow[]).find((one) => row && keyOf(one) === keyOf(row));
      if (!row || !other || !(field === run.choice.field || field in run.adjustments)) return [];
      const [value, own] = [other, row].map((one) => this.#texts.ofValue(valueAt(one, field), undefined).text || '–');
      return [this.#translate.instant('GRID.CHANGED_TO', { name: row.work_resource.work_resource_name, value, own })];
    });
    return texts.join(' ');
  }
  override focus(): void {
    // The search is cleared first, because it could hide the faulty row and because changing it
    // after the page was set would return to page 0.
    this.search.set('');
    // A fault at place 29 is on page 2, as 29 / 12 is rounded down. Without a fault indexOf gives
    // -1, which is raised to 0.
    this.page.set(Math.floor(Math.max(0, this.#stored().indexOf(this.faulty()!)) / PAGE_SIZE));
    // Waits for the next frame, so that the cells of the new page can be there to take the focus.
    requestAnimationFrame(
      () => this.edited()?.focusFault() || this.#host.querySelector<HTMLElement>('.fault')?.focus(),
    );
  }

  /** Formatting a whole page at each keystroke would be felt. */
  #shownRow(row: RunRow): ShownRow {
    // A row with typed texts is neither taken from the store nor put into it, as its texts can
    // change at the next keystroke.
    const known = this.#typed().has(keyOf(row)) ? undefined : this.#formatted.get(row);
    const shown = known ?? { row, texts: this.#defined().map(({ field }) => this.#text(row, field)) };
    if (!this.#typed().has(keyOf(row))) this.#formatted.set(row, shown);
    return shown;
  }

  #choose(row: RunRow, field: string, id: string): void {
    // An id that isn't among the options, such as that of an emptied choice, stores null.
    const option = this.#options().find(({ ID }) => String(ID) === id);
    const choice = option ? { lookup_id: option.lookup_id, lookup_name: option.lookup_name } : null;
    this.field().change(this.#stored().map((one) => (keyOf(one) === keyOf(row) ? { ...one, [field]: choice } : one)));
  }

  /**
   * Puts the readable figures into a copy of the row and has it totalled. If 12x is typed over 40
   * and can't be read, the total goes on counting with 40 until it is corrected.
   */
  #withTyped(row: RunRow, texts: Readonly<Record<string, string>>): RunRow {
    const { run } = this.grid();
    const figures = Object.entries(texts).map(([field, text]) => [
      field,
      this.#read(row, field, text) ?? valueAt(row, field),
    ]);
    return run.totalled({ ...row, ...Object.fromEntries(figures) });
  }

  /**
   * Blank text is no fault, which lets `commit` drop it and the earlier figure return.
   */
  #isFaulty(row: RunRow, field: string): boolean {
    const text = this.#typed().get(keyOf(row))?.[field]?.trim();
    return !!text && this.#read(row, field, text) === undefined;
  }

  /** Money is read by the person's amount format, else as any other that leaves no doubt. */
  #read(row: RunRow, field: string, text: string): number | undefined {
    const { run, isMoney } = this.grid();
    // Money that can't be read is passed on as an empty text, other figures as they were typed;
    // readAdjustment has the last word on both.
    const figure = isMoney(field) ? (readTypedNumber(text, amountSample()) ?? '') : text;
    return readAdjustment(run, row, figure);
  }

  #text(row: RunRow, field: string): string {
    const { run } = this.grid();
    const value = valueAt(row, field);
    // The editable cell is a list, so it needs the id of the choice; a locked one falls through to
    // the readable text below.
    if (this.editable() && field === run.choice.field) return String(valueAt(value, 'lookup_id') ?? '');
    if (this.editable() && field in run.adjustments)
      return (
        this.#typed().get(keyOf(row))?.[field] ??
        (value && this.grid().isMoney(field) ? amountText(value as number) : String(value ?? 0))
      );
    if (typeof value === 'number') return this.#figure(field, value);
    return this.#texts.ofValue(value, field.endsWith('_date') ? 'date' : undefined).text;
  }

  #figure(field: string, value: number): string {
    // Zero is written as a plain figure even in a money column.
    return value && this.grid().isMoney(field) ? amountText(value) : figureText(value);
  }
}
