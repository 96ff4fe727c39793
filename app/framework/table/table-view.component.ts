import {
  afterRenderEffect,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { TranslatePipe, translate } from '@ngx-translate/core';
import { SafeMarkupPipe } from '../../core/markup/safe-markup.ts';
import { Screen } from '../../core/screen.ts';
import type { RowAction } from '../../../domain/row-actions/row-actions.ts';
import type { ColumnDefinition } from '../columns/column-definition.ts';
import { AvatarComponent } from './avatar.component.ts';
import type { DrawnRow } from './drawn-row.ts';
import { type IconPlaces, placesIn } from './icon-places.ts';
import type { ListRow } from './list-row.ts';
import { MoreBesideDirective } from './more-beside.directive.ts';
import { RowActionsComponent } from './row-actions.component.ts';

export interface TableSort {
  readonly field: string;
  readonly order: number;
}
export interface PressedAction {
  readonly action: RowAction;
  readonly row: ListRow;
}

interface PlacedRows {
  readonly rows: readonly DrawnRow[];
  readonly question: number;
  readonly isLoading: boolean;
}

const ACTIONS = 'COMMON_FIELDS.ACTIONS';
const SKELETON_ROWS = 8;
const BELONGING = /^(object\.)?(enterprise|business_entity)/;
/** The first screenful of rows renders first, the rest right after. */
const FIRST_ROWS = 20;

/** So much of a column differs where it tells the rows apart: two records may have the same name. */
const TELLING = 0.8;

/** Of three lines; what needs more on a tablet reads better below each other. */
const TALLEST_ROW = 84;
/** More letters are a text, which may take as many lines as it likes. */
const LONGEST_NAME = 40;

/** The column is so narrow that a name takes three lines or breaks at its hyphen. */
function isSqueezed(cell: HTMLElement): boolean {
  const range = document.createRange();
  const texts = document.createTreeWalker(cell, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const text = texts.currentNode as Text;
    range.selectNodeContents(text);
    const lines = range.getClientRects().length;
    if (lines < 2 || text.data.trim().length > LONGEST_NAME) continue;
    if (lines > 2) return true;
    for (const { 0: word, index } of text.data.matchAll(/\S+-\S+/g)) {
      range.setStart(text, index);
      range.setEnd(text, index + word.length);
      if (range.getClientRects().length > 1) return true;
    }
  }
  return false;
}

const idOf = ({ row }: DrawnRow) => row._id ?? row;
const widthOf = ({ class: style }: ColumnDefinition) => /\bw-(\d+)\b/.exec(style ?? '')?.[1];

/** Rows in columns, for wide windows. */
@Component({
  selector: 'app-table-view',
  imports: [AvatarComponent, MoreBesideDirective, RowActionsComponent, SafeMarkupPipe, TranslatePipe],
  templateUrl: './table-view.component.html',
  styleUrl: './table-view.component.scss',
})
export class TableViewComponent {
  readonly columns = input.required<readonly ColumnDefinition[]>();
  readonly rows = input.required<readonly DrawnRow[]>();
  readonly sort = input<TableSort>();
  readonly isLoading = input(false);
  /** Changes when the list is asked for something else, such as another tab. */
  readonly question = input(0);
  readonly isPublished = input(false);
  readonly canExpand = input(false);
  /** Rows can be ticked. */
  readonly canSelect = input(false);
  readonly hasMenuEntries = input(false);
  readonly sorted = output<ColumnDefinition>();
  readonly pressed = output<PressedAction>();
  readonly menuOpened = output<ListRow>();
  readonly ticked = output<{ rows: readonly ListRow[]; checked: boolean }>();
  readonly cellClicked = output<MouseEvent>();
  readonly opened = output<ListRow>();
  /** The columns need more room than there is. */
  readonly outgrown = output<void>();

  readonly #isTablet = inject(Screen).tablet;
  protected readonly actionsColumn = ACTIONS;
  protected readonly menuName = translate(ACTIONS);
  protected readonly expanded = signal<ReadonlySet<ListRow>>(new Set());
  protected readonly skeleton = Array.from({ length: SKELETON_ROWS }, (_, row) => row);
  protected readonly heads = computed(() => {
    const sort = this.sort();
    return this.columns().map((column) => ({
      column,
      width: widthOf(column),
      // The sort arrow goes in front, so that the title ends where the values do.
      endsWithValues: !!column.class?.includes('text-end'),
      canSort: column.headersort !== 'disableth' && !!(column.sortfield || column.field),
      order: sort && sort.field === (column.sortfield || column.field) ? sort.order : 0,
    }));
  });
  /** The ids of the rows that are drawn whole. When they are read again, none of them may leave for a moment. */
  readonly #whole = signal<ReadonlySet<unknown>>(new Set());
  protected readonly firstRows = computed(() => {
    const rows = this.rows();
    return rows.some((one) => this.#whole().has(idOf(one))) ? rows : rows.slice(0, FIRST_ROWS);
  });
  /** The column that names what is pictured, if only by a person's first name. Translated names can differ. */
  protected readonly pictured = computed(() => {
    const rows = this.rows().filter(({ row }) => row.imageName && !row.own);
    const naming = (names: (text: string, name: string) => boolean) =>
      this.columns().find(
        (_column, at) =>
          rows.filter(({ row, cells }) => names(cells[at]!.text, row.imageName!)).length * 2 > rows.length,
      );
    return naming((text, name) => text === name) ?? naming((text, name) => name.split(/[\s,]+/).includes(text));
  });
  /** The columns of where a record belongs, and to whom, which tell no rows apart when they say the same in each. */
  protected readonly same = computed(() => {
    const rows = this.rows();
    const isSame = ({ field }: ColumnDefinition, at: number) =>
      (BELONGING.test(field) || rows.every(({ row }) => row.own?.name === field)) &&
      rows.every(({ cells }) => cells[at]!.text === rows[0]!.cells[at]!.text);
    return new Set(rows.length ? this.columns().filter(isSame) : []);
  });
  /** Where no cell is a link, what tells the rows apart opens them. */
  protected readonly opening = computed(() => {
    const rows = this.rows();
    if (rows.some(({ cells }) => cells.some(({ markup }) => markup?.includes('<a ')))) return undefined;
    const isTelling = (column: ColumnDefinition, at: number) =>
      !this.same().has(column) && new Set(rows.map(({ cells }) => cells[at]!.text)).size >= rows.length * TELLING;
    return this.pictured() ?? this.columns().find(isTelling);
  });
  /** The first rows that answer a question decide. Later pages and what an action has changed move no icon. */
  protected readonly places = linkedSignal<PlacedRows, { question: number; given: IconPlaces }>({
    source: () => ({ rows: this.rows(), question: this.question(), isLoading: this.isLoading() }),
    computation: ({ rows, question, isLoading }, before) => {
      const known = before?.value ?? { question, given: [] };
      // The rows of the question before stay until those of the next one come.
      const isNext = question !== known.question && !isLoading;
      const offered = rows.map(({ controls }) => controls);
      return isNext
        ? { question, given: placesIn(offered) }
        : { question: known.question, given: placesIn(offered, known.given) };
    },
  });
  protected readonly allTicked = computed(() => this.rows().length > 0 && this.rows().every(({ row }) => row.checked));

  readonly #hadRows = linkedSignal<number, boolean>({
    source: () => this.rows().length,
    computation: (count, before) => count > 0 || !!before?.value,
  });
  /** On a tablet only the first rows tell whether they fit. Until then, nothing says that they come as a table. */
  protected readonly isUndecided = computed(() => this.#isTablet() && !this.#hadRows());
  protected readonly frame = viewChild.required(MoreBesideDirective);

  constructor() {
    const { width } = inject(Screen);
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Before the rows are painted, as a tablet may show them in another way.
    afterRenderEffect(() => {
      this.heads();
      this.firstRows();
      width();
      if (!this.#isTablet()) return;
      this.frame().measure();
      const rows = [...host.querySelectorAll<HTMLElement>('.row')];
      const cells = [...host.querySelectorAll<HTMLElement>('.row > td:not(.controls)')];
      if (rows.some((row) => row.offsetHeight > TALLEST_ROW) || cells.some(isSqueezed)) this.outgrown.emit();
    });
    effect((onCleanup) => {
      const ids = new Set(this.rows().map(idOf));
      const next = setTimeout(() => this.#whole.set(ids));
      onCleanup(() => clearTimeout(next));
    });
  }

  protected canView({ controls }: DrawnRow): boolean {
    return controls.some(({ action, isInert }) => action.action === 'VIEW' && !isInert);
  }
  protected toggle(row: ListRow): void {
    this.expanded.update((before) => {
      const after = new Set(before);
      if (!after.delete(row)) after.add(row);
      return after;
    });
  }
  /** A press on a control, or one that marks text, means something else. */
  protected open({ target }: Event, row: ListRow): void {
    const isControl = (target as Element).closest('a, button, input, app-row-actions, app-status-switch');
    if (!isControl && !getSelection()?.toString()) this.opened.emit(row);
  }
  protected tick(rows: readonly DrawnRow[], event: Event): void {
    this.ticked.emit({ rows: rows.map(({ row }) => row), checked: (event.target as HTMLInputElement).checked });
  }
}
