import { NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  booleanAttribute,
  ChangeDetectorRef,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import { valueAt } from '../../../domain/records/paths.ts';
import { amountSample } from '../../core/amounts.ts';
import { Screen } from '../../core/screen.ts';
import { AvatarComponent } from '../table/avatar.component.ts';
import {
  cellAfter,
  compareCells,
  type Cell,
  type CellChange,
  type GridColumn,
  type Move,
  type RowHead,
} from './grid.ts';

const HEAD_WIDTH = 220;
const FROZEN_WIDTH = 120;
const SCROLL_MARGIN = 8;

interface RowEdit {
  readonly key: string | number;
  /** By field: the texts that the row had when the edit began. */
  readonly copy: ReadonlyMap<string, string>;
  /** By field: the inputs that were typed into since. */
  readonly typed: Map<string, { value: string }>;
}

function moveOf({ key, shiftKey }: KeyboardEvent, { selectionStart, selectionEnd, value }: HTMLInputElement) {
  const moves: Record<string, Move | false> = {
    Enter: shiftKey ? 'previous' : 'next',
    ArrowUp: 'up',
    ArrowDown: 'down',
    // Inside a text these keys move the caret.
    ArrowLeft: !shiftKey && selectionStart === 0 && 'left',
    ArrowRight: !shiftKey && selectionEnd === value.length && 'right',
  };
  return moves[key];
}

/** Rows of figures to read or to type into: a table with frozen columns, and cards on a phone. The owner keeps the values. */
@Component({
  selector: 'app-edit-grid',
  imports: [AvatarComponent, MatButtonModule, NgTemplateOutlet, TranslatePipe],
  templateUrl: './edit-grid.component.html',
  styleUrl: './edit-grid.component.scss',
})
export class EditGridComponent<Row extends object> {
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #view = inject(ChangeDetectorRef);
  protected readonly isPhone = inject(Screen).phoneWindow;

  readonly rows = input.required<readonly Row[]>();
  /** Other columns end a row's edit, so keep the list while they stay the same. */
  readonly columns = input.required<readonly GridColumn<Row>[]>();
  readonly head = input.required<RowHead<Row>>();
  /** The table's accessible name: a finished text. */
  readonly label = input.required<string>();
  readonly editable = input(false, { transform: booleanAttribute });
  /** At every keystroke, and for each value that a cancelled edit puts back. */
  readonly cellChange = output<CellChange<Row>>();

  protected readonly edit = linkedSignal<unknown, RowEdit | undefined>({
    source: this.columns,
    computation: () => undefined,
  });
  protected readonly sort = linkedSignal<unknown, { column: GridColumn<Row>; direction: 1 | -1 } | undefined>({
    source: this.columns,
    computation: () => undefined,
  });
  readonly #onlyKey = computed(() => (this.rows().length === 1 ? this.head().key(this.rows()[0]!) : undefined));
  /** One card is open at a time. */
  protected readonly openKey = linkedSignal(this.#onlyKey);

  protected readonly shownRows = computed(() => {
    const sort = this.sort();
    if (!sort) return this.rows();
    const sample = amountSample();
    return this.rows().toSorted((a, b) =>
      compareCells(this.text(a, sort.column), this.text(b, sort.column), sort.direction, sample),
    );
  });
  protected readonly leading = computed(() => this.columns().filter(({ leading }) => leading));
  /** Where each frozen column sticks, and where the last one ends. */
  protected readonly frozen = computed(() => {
    let end = HEAD_WIDTH;
    const places = this.columns().map(({ frozen, width = FROZEN_WIDTH }) =>
      frozen ? { start: (end += width) - width, width } : undefined,
    );
    return { places, end };
  });
  protected readonly headWidth = HEAD_WIDTH;

  constructor() {
    afterNextRender(() => {
      const frame = this.#host.querySelector('.frame');
      const first = frame?.querySelector('[data-cell]')?.getBoundingClientRect();
      // Where the first cell to type into is out of sight, start at it.
      if (frame && first && first.right > frame.getBoundingClientRect().right)
        frame.scrollLeft = first.left - frame.getBoundingClientRect().left - this.frozen().end - SCROLL_MARGIN;
    });
  }

  protected text(row: Row, { field }: GridColumn<Row>): string {
    return String(valueAt(row, field) ?? '');
  }
  /** A cell that is only read names its choice. */
  protected shownText(row: Row, column: GridColumn<Row>): string {
    const text = this.text(row, column);
    return (column.options?.find(({ ID }) => String(ID) === text)?.NAME ?? text) || '–';
  }
  protected isOpen(row: Row, { locked }: GridColumn<Row>): boolean {
    return this.editable() && !(typeof locked === 'function' ? locked(row) : locked);
  }
  protected isFaulty(row: Row, column: GridColumn<Row>): boolean {
    return !!column.isFaulty?.(row) || this.text(row, column).length > (column.maxLength ?? Infinity);
  }
  protected isEdited(row: Row): boolean {
    return this.edit()?.key === this.head().key(row);
  }

  protected sortBy(column: GridColumn<Row>): void {
    this.sort.update((sort) => ({ column, direction: sort?.column === column && sort.direction < 0 ? 1 : -1 }));
  }
  protected toggle(row: Row): void {
    const key = this.head().key(row);
    this.openKey.update((open) => (open === key ? undefined : key));
  }

  protected begin(row: Row): void {
    if (this.isEdited(row)) return;
    const copy = new Map(this.columns().map((column) => [column.field, this.text(row, column)]));
    this.edit.set({ key: this.head().key(row), copy, typed: new Map() });
  }
  protected type(row: Row, { field }: GridColumn<Row>, control: { value: string }): void {
    this.begin(row);
    this.edit()!.typed.set(field, control);
    this.cellChange.emit({ row, field, value: control.value });
  }
  protected onRowEditCancel(row: Row): void {
    if (!this.isEdited(row)) return;
    const { copy, typed } = this.edit()!;
    // The last keystroke may not be rendered yet: then neither `row` nor the input's binding knows of it.
    for (const [field, control] of typed) {
      control.value = copy.get(field)!;
      this.cellChange.emit({ row, field, value: control.value });
    }
    this.edit.set(undefined);
  }

  protected staysInText({ key, shiftKey }: KeyboardEvent, { selectionStart, value }: HTMLTextAreaElement): boolean {
    if (key === 'ArrowUp') return selectionStart > 0;
    return key === 'ArrowDown' ? selectionStart < value.length : key === 'Enter' && shiftKey;
  }
  protected press(event: KeyboardEvent, row: Row, cell: Cell): void {
    if (event.altKey || event.ctrlKey || event.metaKey) return;
    if (event.key === 'Escape') {
      this.onRowEditCancel(row);
      const input = event.target as HTMLInputElement;
      // Selecting takes the focus, which may have moved on by then.
      requestAnimationFrame(() => input.matches(':focus') && input.select());
      return;
    }
    const move = moveOf(event, event.target as HTMLInputElement);
    if (!move) return;
    event.preventDefault();
    const open = this.shownRows().map((one) => this.columns().map((column) => this.isOpen(one, column)));
    if (this.isPhone() && move === 'next') return this.#nextInCards(cell, open);
    const next = cellAfter(cell, move, open);
    if (next) this.#inputAt(next)?.focus();
    else if (event.key === 'Enter') this.edit.set(undefined);
  }

  /** Leads to the first cell that is marked as faulty. False when there is none. */
  focusFault(): boolean {
    const faultIn = (row: Row) =>
      this.columns().findIndex((column) => this.isOpen(row, column) && this.isFaulty(row, column));
    const position = this.shownRows().findIndex((row) => faultIn(row) >= 0);
    if (position < 0) return false;
    const row = this.shownRows()[position]!;
    this.openKey.set(this.head().key(row));
    this.#view.detectChanges();
    const input = this.#inputAt({ row: position, column: faultIn(row) });
    input?.closest('details')?.setAttribute('open', '');
    input?.focus();
    return true;
  }

  protected focusRow(position: number): void {
    this.#host.querySelector<HTMLElement>(`[data-cell^="${position}:"]`)?.focus();
  }

  /** Through the card, and on into the next one. */
  #nextInCards(cell: Cell, open: readonly (readonly boolean[])[]): void {
    const next = cellAfter(cell, 'right', open);
    if (next) return this.#inputAt(next)?.focus();
    const position = open.findIndex((cells, row) => row > cell.row && cells.includes(true));
    this.edit.set(undefined);
    if (position < 0) return this.#inputAt(cell)?.blur();
    this.openKey.set(this.head().key(this.shownRows()[position]!));
    // Within the key's own event, or a phone puts its keyboard away.
    this.#view.detectChanges();
    this.focusRow(position);
  }

  #inputAt({ row, column }: Cell): HTMLInputElement | null {
    return this.#host.querySelector(`[data-cell="${row}:${column}"]`);
  }
}
