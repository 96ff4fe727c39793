import { Component, computed, effect, inject, input, linkedSignal, output, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { MatPaginator, MatPaginatorIntl, type PageEvent } from '@angular/material/paginator';
import { debounceTime, startWith } from 'rxjs';
import { pageOf } from '../../../domain/admin/config/pick-lists.ts';
import { paginationCountsEnum } from '../../../domain/constants/figures.ts';
import type { SubmenuItem } from '../../../domain/admin/config/menu.ts';
import { displayViewsEnum } from '../../../domain/constants/vocabulary.ts';
import { type RowAction, rowActions } from '../../../domain/row-actions/row-actions.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { Screen } from '../../core/screen.ts';
import { session } from '../../core/session/session.ts';
import { SharedService } from '../../core/shared-service.ts';
import type { ColumnDefinition, ColumnLists } from '../columns/column-definition.ts';
import { type DependencyChoice, PageDependencyMenuComponent } from '../header/page-dependency-menu.component.ts';
import { StatsComponent } from '../tiles/stats.component.ts';
import type { ListStatTile } from '../tiles/list-stats.ts';
import type { ActionsMenu, MenuChoice } from './actions-menu.component.ts';
import { CellLinks } from './cell-links.ts';
import { FoundCountComponent } from './found-count.component.ts';
import { GridViewComponent } from './grid-view.component.ts';
import { ListNoticeComponent, type NoticeReason } from './list-notice.component.ts';
import type { ListRow, RowActionEvent, RowActionRights } from './list-row.ts';
import type { ListingVariables, LoadPageDataEvent } from './listing-variables.ts';
import { PaginatorTexts } from './paginator-texts.ts';
import { PhoneListComponent } from './phone-list.component.ts';
import { RowDrawing } from './row-drawing.ts';
import { bannerPlaces, SponsoredRows } from './sponsored-rows.ts';
import { StatusChanges } from './status-changes.ts';
import { TableViewComponent, type TableSort } from './table-view.component.ts';

/** A request for rows, for pages that count their pages themselves. */
export interface PagingRequest {
  readonly first: number;
  readonly rows: number;
  readonly selectedFilterType?: string;
  readonly selectedAdvancedSearchObj?: object;
  readonly isLoadMoreClicked?: boolean;
}

/** Callers signal completion; the pull gesture has already ended by then. */
export interface RefreshEvent {
  readonly target: { complete(): void };
}

interface Rows {
  readonly table: readonly ListRow[] | undefined;
  readonly phone: readonly ListRow[] | undefined;
}

const STANDARD_ROWS = 15;
const GRID_ROWS = paginationCountsEnum.GRID_VIEW_PAGINATION_PER_PAGE_COUNT;
/** A failed read never delivers rows, so stop waiting when no request is pending. */
const QUIET_MS = 5000;

const STATUS_SWITCH = rowActions.find(({ key }) => key === 'CHECKBOX')!;

/** By its columns, the widest tablet's window that a table didn't fit: the next visit begins with the phone list. */
const outgrownWidths = new Map<string, number>();

const rowsPerPage = () => session.rowsPerPage ?? STANDARD_ROWS;

/**
 * The list view of pages. The page owns the rows and reads them; the table asks for them, shows them in the chosen view,
 * and reports what is done with them.
 */
@Component({
  selector: 'app-datatable',
  imports: [
    FoundCountComponent,
    GridViewComponent,
    ListNoticeComponent,
    MatPaginator,
    PageDependencyMenuComponent,
    PhoneListComponent,
    StatsComponent,
    TableViewComponent,
  ],
  providers: [CellLinks, RowDrawing, SponsoredRows, { provide: MatPaginatorIntl, useClass: PaginatorTexts }],
  templateUrl: './datatable.component.html',
  styleUrl: './datatable.component.scss',
})
export class DatatableComponent {
  readonly #screen = inject(Screen);
  readonly #drawing = inject(RowDrawing);
  readonly #links = inject(CellLinks);
  readonly #dialogs = inject(Dialogs);
  readonly #router = inject(Router);
  readonly #sponsored = inject(SponsoredRows);

  readonly header = input<Readonly<ColumnLists> | undefined>();
  readonly data = input<readonly ListRow[] | undefined>([]);
  readonly mobileListData = input<readonly ListRow[] | undefined>([]);
  /** Pages without one count their pages themselves. */
  readonly listingVariables = input<ListingVariables>();
  readonly totalRecords = input<number>();
  readonly totalPages = input<number>();
  readonly actions = input<RowActionRights>();
  readonly expand = input(false);
  /** Empty for the list; nothing while the page does not know it yet. */
  readonly selectedDisplayViewType = input<string | undefined>('');
  readonly selectedFilterType = input<string>();
  readonly selectedAdvancedSearchObj = input<object>();
  readonly pageName = input('');
  /** The page's sponsor banners stand between the rows. */
  readonly sponsored = input(true);
  /** The rows are the page's own records, so the pages that hang below it open from them. */
  readonly offersRelatedPages = input(true);
  readonly selectedMenuId = input<number | string>();
  readonly selectedSubMenuId = input<number | string>();
  readonly paginator = input<boolean>();
  readonly ignoreDisplayView = input(false);
  readonly enablethreedots = input<boolean | ((row: ListRow) => boolean)>();
  /** Off for pages that hand over all their rows at once. */
  readonly lazy = input(true);
  readonly lazyLoadOnInIt = input(true);
  readonly statsShow = input(false);
  readonly showRights = input(false);
  /** The search that the counts follow; pages count anew by themselves. */
  readonly statsSearch = input<string>();
  readonly statsDisplay = input<readonly ListStatTile[]>([]);
  readonly statData = input<Readonly<Record<string, number>>>({});
  readonly statusDisplay = input<string>();
  readonly syncPublishEnabled = input(false);
  readonly mobileListChexkBox = input<string>();
  /** The page is reading by itself, as after a search. */
  readonly isLoading = input(false);
  readonly failure = input<NoticeReason>();
  /** The next page of a growing list could not be read. */
  readonly isCutShort = input(false);
  /** What an empty list means: nothing yet, no match, or a choice still to be made. */
  readonly emptyReason = input<NoticeReason>('empty');
  readonly emptyText = input<string>();
  readonly emptyLogo = input<boolean>();

  readonly loadPageData = output<LoadPageDataEvent>();
  readonly valueChange = output<PagingRequest>();
  readonly sortChange = output<TableSort>();
  readonly infiniteScrollCalled = output<number>();
  readonly doRefresh = output<RefreshEvent>();
  readonly actionClicked = output<RowActionEvent>();
  readonly itemClickEvent = output<ListRow>();
  readonly redirectionEvent = output<ListRow>();
  readonly retried = output<void>();
  readonly changeStats = output<{ value: string }>();

  protected readonly first = signal(0);
  protected readonly question = signal(0);
  readonly pageSize = input<number>();
  protected readonly rows = computed(() => this.pageSize() ?? rowsPerPage());
  protected readonly sort = signal<TableSort | undefined>(undefined);
  /** Loading lasts until rows arrive: the page clears its phone rows when it starts reading, which is not a reply. */
  protected readonly enabledSpineer = linkedSignal<Rows, boolean>({
    source: () => ({ table: this.data(), phone: this.mobileListData() }),
    computation: ({ table, phone }, before) => {
      if (!before) return this.lazy() && !table?.length && !phone?.length;
      return before.value && table === before.source.table && (phone === before.source.phone || !phone?.length);
    },
  });
  /** Rows are changed in place, here and by pages. */
  readonly #version = signal(0);
  #isShown = false;
  #isAsking = false;
  readonly #statusChanges = new StatusChanges();

  protected readonly view = computed(() =>
    this.ignoreDisplayView() ? displayViewsEnum.LIST_VIEW : this.#chosenView(),
  );
  readonly #chosenView = computed(() => {
    const chosen = this.selectedDisplayViewType();
    return chosen === undefined ? undefined : chosen || displayViewsEnum.LIST_VIEW;
  });
  protected readonly total = computed(() => {
    const shown = this.data()?.length ?? 0;
    return this.lazy() ? (this.totalRecords() ?? this.listingVariables()?.totalRecords ?? shown) : shown;
  });
  /** Pages that hand over all their rows leave sorting and paging to the table. */
  readonly #shownRows = computed(() => {
    const rows = this.data() ?? [];
    if (this.lazy()) return rows;
    const [sort, size] = [this.sort(), this.rows()];
    const page = this.paginator() === false ? undefined : this.first() / size + 1;
    return pageOf(rows, undefined, undefined, sort && `${sort.field}$${sort.order}`, page, size).data;
  });
  protected readonly columns = computed(() => this.header()?.[0] ?? []);
  protected readonly drawnRows = computed(() => {
    this.#version();
    const details = this.expand() ? (this.header()?.[1] ?? []) : [];
    return this.#drawing.draw(this.#shownRows(), this.columns(), details, this.actions() ?? {});
  });
  protected readonly phoneRows = computed(() => {
    this.#version();
    return this.#drawing.drawForPhone(this.mobileListData() ?? []);
  });
  readonly #columnNames = computed(() =>
    this.columns()
      .map(({ header }) => header)
      .join(),
  );
  /** The widest tablet's window that these columns didn't fit; a wider one is measured anew. */
  readonly #outgrown = linkedSignal(() => outgrownWidths.get(this.#columnNames()) ?? 0);
  /** On phones, and on tablets where the columns don't fit, rows stand below each other. */
  protected readonly isPhone = computed(
    () => this.#screen.phoneWindow() || (this.#screen.tablet() && this.#screen.width() <= this.#outgrown()),
  );
  /** Pages that pass no rights offer what they do with a row on a sheet of their own. */
  protected readonly hasMenu = computed(() => {
    const [rights, dots] = [this.actions(), this.enablethreedots()];
    if (typeof dots === 'function' && this.isPhone()) return dots;
    return (row: ListRow) =>
      dots !== false &&
      (!rights || (typeof rights === 'function' ? this.#hasActions(row) : Object.values(rights).some(Boolean)));
  });
  protected readonly hasMorePhoneRows = computed(() => {
    const shown = this.phoneRows().length;
    const listing = this.listingVariables();
    // The shown rows don't tell: a record that moved to the next page meanwhile is shown once.
    const hasPages = listing
      ? (listing.pageNumbers ?? 1) < (this.totalPages() ?? listing.totalpages ?? 1)
      : shown % this.rows() === 0;
    return shown > 0 && hasPages && shown < this.total() && !this.#router.url.toUpperCase().startsWith('/MYPROFILE');
  });
  protected readonly isBusy = computed(() => this.isLoading() || this.enabledSpineer());
  protected readonly notice = computed((): NoticeReason | undefined => {
    const view = this.view();
    const failure = this.failure();
    if (failure) return failure;
    if (!view || this.isBusy()) return undefined;
    // An empty month speaks for itself, unless it waits for a choice.
    if (view === displayViewsEnum.CALENDAR_VIEW) return this.emptyReason() === 'unasked' ? 'unasked' : undefined;
    if ((view === displayViewsEnum.LIST_VIEW && this.isPhone() ? this.phoneRows() : this.#shownRows()).length)
      return undefined;
    return this.emptyReason();
  });
  /** The notice stands in place of the rows, not above those that could not be read again. */
  protected readonly isBare = computed(() => !!this.notice() && !this.data()?.length);
  protected readonly hasPages = computed(
    () =>
      !this.isBare() &&
      this.view() === displayViewsEnum.LIST_VIEW &&
      !this.isPhone() &&
      this.paginator() !== false &&
      this.total() > this.rows(),
  );
  protected readonly dependencySubMenusList = signal<readonly SubmenuItem[]>([]);
  protected readonly chosenDependency = signal<DependencyChoice | undefined>(undefined);

  constructor() {
    inject(SharedService)
      .changeEmittedLoader.pipe(startWith(false), debounceTime(QUIET_MS), takeUntilDestroyed())
      .subscribe((isBusy) => isBusy || this.enabledSpineer.set(false));
    let shown = '';
    effect(() => {
      const [view, isPhone] = [this.view(), this.isPhone()];
      const asked = `${view} ${this.#screen.phoneWindow()}`;
      // The rows of a table that a tablet has no room for serve its phone list, too.
      const hasRows = isPhone && asked === shown;
      shown = asked;
      if (view && !hasRows) untracked(() => this.#showView());
    });
    effect(() => {
      const isGrid = this.view() === displayViewsEnum.GRID_VIEW;
      if (this.sponsored() && (isGrid || this.isPhone())) void this.#sponsored.load(this.pageName(), isGrid);
    });
    effect(() => {
      if (!this.#sponsored.hasBanners()) return;
      const isGrid = this.view() === displayViewsEnum.GRID_VIEW;
      const rows = (isGrid ? this.data() : this.mobileListData()) ?? [];
      const places = bannerPlaces(
        rows.length,
        isGrid ? GRID_ROWS : this.rows(),
        !isGrid && rows.length >= this.total(),
      );
      if (this.#sponsored.place(rows, places, this.rows())) untracked(() => this.redraw());
    });
  }

  /** Back to the first page, since something else is asked; the page brings its rows by itself. */
  reset(): void {
    this.question.update((question) => question + 1);
    this.first.set(0);
  }

  /** Puts a status switch back when the change could not be stored. */
  restoreSwitch(row: ListRow): void {
    this.#statusChanges.undo(row);
    this.redraw();
  }

  /** Reload when the view or the window class changes; simultaneous changes cause one request. */
  #showView(): void {
    const isAtStart = !this.#isShown;
    this.#isShown = true;
    if (this.#isAsking || (this.ignoreDisplayView() && (!this.lazy() || (isAtStart && !this.lazyLoadOnInIt())))) return;
    this.#isAsking = true;
    queueMicrotask(() => {
      this.#isAsking = false;
      const view = this.view();
      if (view === displayViewsEnum.CALENDAR_VIEW) return;
      this.first.set(0);
      this.paginate(0, view === displayViewsEnum.GRID_VIEW ? GRID_ROWS : this.rows());
    });
  }

  protected paginate(first: number, rows: number, isLoadMoreClicked?: boolean): void {
    this.enabledSpineer.set(true);
    const request = { ...this.#question(), isLoadMoreClicked };
    const listingVariables = this.listingVariables();
    if (!listingVariables) {
      this.valueChange.emit({ first, rows, ...request });
      return;
    }
    listingVariables.pageNumbers = Math.floor((first + rows) / rows);
    listingVariables.rowsPerPage = rows;
    this.loadPageData.emit({
      listingVariables,
      forceRefresh: false,
      clearMobileData: first === 0,
      isPaginationChange: true,
      ...request,
    });
  }

  /** The grid grows by a page of cards. */
  protected loadMore(): void {
    const size = this.view() === displayViewsEnum.GRID_VIEW ? GRID_ROWS : this.rows();
    this.paginate(Math.ceil((this.data()?.length ?? 0) / size) * size, size, true);
  }

  /** The phone list grows as it is read. */
  protected nextPhonePage(): void {
    if (this.isBusy()) return;
    const listingVariables = this.listingVariables();
    this.enabledSpineer.set(true);
    if (!listingVariables) {
      this.infiniteScrollCalled.emit(this.phoneRows().length / this.rows() + 1);
      return;
    }
    listingVariables.pageNumbers = (listingVariables.pageNumbers ?? 1) + 1;
    this.loadPageData.emit({
      ...this.#question(),
      listingVariables,
      forceRefresh: false,
      clearMobileData: false,
      isPaginationChange: false,
      isLoadMoreClicked: true,
    });
  }

  /** Pulling the phone list down. */
  protected refreshList(): void {
    const listingVariables = this.listingVariables();
    this.enabledSpineer.set(true);
    if (!listingVariables) {
      this.doRefresh.emit({ target: { complete: () => this.enabledSpineer.set(false) } });
      return;
    }
    listingVariables.pageNumbers = 1;
    this.loadPageData.emit({
      ...this.#question(),
      listingVariables,
      forceRefresh: true,
      clearMobileData: true,
      isPaginationChange: true,
    });
  }

  /** A phone's list begins with the first page, so on the others a table that is too wide scrolls sideways. */
  protected onOutgrown(): void {
    if (!this.#screen.tablet() || this.first()) return;
    this.#outgrown.set(this.#screen.width());
    outgrownWidths.set(this.#columnNames(), this.#screen.width());
  }

  protected turnPage({ pageIndex, pageSize }: PageEvent): void {
    this.first.set(pageIndex * pageSize);
    if (this.lazy()) this.paginate(this.first(), pageSize);
  }

  protected onSort(column: ColumnDefinition): void {
    const field = column.sortfield || column.field;
    const before = this.sort();
    const sort = { field, order: before?.field === field ? -before.order : 1 };
    this.sort.set(sort);
    this.first.set(0);
    const listing = this.listingVariables();
    if (listing) {
      listing.sortField = listing.sortColumn = field;
      listing.sortOrder = listing.sortOrderAscDsc = sort.order;
      listing.sortOrderColumn = `${field}$${sort.order}`;
    } else this.sortChange.emit(sort);
    if (this.lazy()) this.paginate(0, this.rows());
  }

  protected press(action: RowAction, row: ListRow): void {
    const report = () => this.#report(action.action, row);
    if (action.control === 'tick') row.checked = !row.checked;
    if (action.control === 'switch') this.#statusChanges.change(row, report);
    else report();
    if (action.control !== 'button') this.redraw();
  }

  protected tick(rows: readonly ListRow[], checked: boolean): void {
    for (const row of rows) {
      if (!!row.checked === checked) continue;
      row.checked = checked;
      this.#report('CHECKBOX', row, true);
    }
    this.redraw();
  }

  protected navigate(event: MouseEvent): void {
    this.#links.follow(event);
  }

  /** On phones the page answers with a sheet of its own; elsewhere the table opens its menu. */
  protected openMenu(row: ListRow): void {
    if (this.isPhone()) this.redirectionEvent.emit(row);
    else void this.openActions(row);
  }

  /** Everything that can be done with the row, in a menu at its button. */
  async openActions(row: ListRow): Promise<void> {
    const { ActionsMenuComponent } = await import('./actions-menu.component.ts');
    const controls = this.#drawing.controlsOf(row, this.actions() ?? {});
    // A page about the record may be one of its actions already.
    const entries = this.dependencySubMenusList().filter(
      ({ submenu_display_name }) => !controls.some(({ label }) => label === submenu_display_name),
    );
    const data: ActionsMenu = { row, controls, entries };
    const choice = await this.#dialogs.open<MenuChoice>(ActionsMenuComponent, {
      data,
      width: '280px',
      backdropClass: 'cdk-overlay-transparent-backdrop',
      autoFocus: '.entry',
    });
    if (choice?.action) this.press(choice.action, row);
    if (choice?.entry) this.chosenDependency.set({ entry: choice.entry, recordId: row._id });
  }

  protected pressOnPhone({ action, row }: { action: string; row: ListRow }): void {
    if (action === 'CHECKBOX') this.tick([row], !row.checked);
    else if (action === 'SWITCH') this.press(STATUS_SWITCH, row);
    else this.#report(action, row);
  }

  #hasActions(row: ListRow): boolean {
    return this.dependencySubMenusList().length > 0 || this.#drawing.controlsOf(row, this.actions()!).length > 0;
  }

  #question() {
    return {
      selectedFilterType: this.selectedFilterType(),
      selectedAdvancedSearchObj: this.selectedAdvancedSearchObj(),
    };
  }

  /** Shows what has changed in the rows themselves. */
  redraw(): void {
    this.#version.update((version) => version + 1);
  }

  #report(action: string, row: ListRow, isTick?: boolean): void {
    row.rowIndex = Math.max((this.data() ?? []).indexOf(row), (this.mobileListData() ?? []).indexOf(row));
    this.actionClicked.emit({ action, data: row, isTick });
  }
}
