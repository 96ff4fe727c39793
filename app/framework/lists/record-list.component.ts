import {
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  Injector,
  input,
  model,
  type OnInit,
  output,
  runInInjectionContext,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { MatTabsModule } from '@angular/material/tabs';
import { ActivatedRoute, Router } from '@angular/router';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { EMPTY, filter, merge } from 'rxjs';
import { pageOf } from '../../../domain/admin/config/pick-lists.ts';
import { displayViewsEnum } from '../../../domain/constants/vocabulary.ts';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { tabOfTile, tilesSpanTabs } from '../../../domain/records/tile-tabs.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { Collections } from '../../core/rest/collections.ts';
import { queryText, type QueryPart } from '../../core/rest/query-text.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { Screen } from '../../core/screen.ts';
import { SocketService } from '../../core/sockets/socket-service.ts';
import { PageCacheSettings } from '../../core/sync/page-cache-settings.ts';
import { RecordActions } from '../actions/record-actions.ts';
import { MonthCalendarComponent } from '../calendar/month-calendar.component.ts';
import { ColumnHeader } from '../columns/column-header.ts';
import { SearchbarComponent } from '../header/searchbar.component.ts';
import type { Kind } from '../kinds/kind.ts';
import { labelIn } from '../kinds/label-in.ts';
import { PageContexts } from '../kinds/page-context.ts';
import { DatatableComponent } from '../table/datatable.component.ts';
import type { NoticeReason } from '../table/list-notice.component.ts';
import type { ListRow, RowActionEvent } from '../table/list-row.ts';
import { tilesNow } from '../tiles/list-stats.ts';
import { isStatistic, PageStatistics } from '../tiles/page-statistics.ts';
import { calendarEntriesOf } from './calendar-entries.ts';
import { headerActionsOf } from './header-actions.ts';
import { columnsOf } from './list-columns.ts';
import type { ListContext, ListTab } from './list-declaration.ts';
import { ListFiltersComponent } from './list-filters.component.ts';
import { filtersQuery, isNarrowedBy, lacksRequired } from './list-filters.ts';
import {
  hasAdvancedSearch,
  type ListedPage,
  pagingQuery,
  questionQuery,
  sortQuery,
  tabCountsQuery,
  tabQuery,
} from './list-request.ts';
import { ListRows } from './list-rows.ts';
import { ListState } from './list-state.ts';

const { CALENDAR_VIEW, LIST_VIEW } = displayViewsEnum;
/** In seconds. */
const LONGEST_KEPT = 600;

/** The records of a kind with their tabs, tiles and actions: the body of a list page, or a part of any other page. */
@Component({
  selector: 'app-record-list',
  imports: [
    DatatableComponent,
    ListFiltersComponent,
    MatButtonModule,
    MatTabsModule,
    MonthCalendarComponent,
    SearchbarComponent,
    TranslatePipe,
  ],
  providers: [ListRows, ListState, RecordActions],
  templateUrl: './record-list.component.html',
  styleUrl: './record-list.component.scss',
})
export class RecordListComponent<T extends StoredRecord = StoredRecord> implements OnInit {
  readonly kind = input.required<Kind<T>>();
  /** The record that the list belongs to, for a kind that is declared `under` another. */
  readonly parent = input<StoredRecord>();
  /** More of the request; the list starts over when it changes. */
  readonly query = input<readonly QueryPart[]>([]);
  readonly view = input<string>(LIST_VIEW);
  /** Shows a search box and the header actions; off where the page's header has them. */
  readonly toolbar = input(true, { transform: booleanAttribute });
  /** The list is a list page's own, not embedded in a page about something else. */
  readonly isPageBody = input(false, { transform: booleanAttribute });
  /** The rows that are there wait for something above them. */
  readonly waits = input(false);
  /** In the order of ticking, across pages and searches; an `_id` is enough to preselect a row. */
  readonly ticked = model<readonly (Partial<T> & { _id: number })[]>([]);
  /** Another tab has opened, which drops the search. */
  readonly tabOpened = output<void>();
  /** The header's filters no longer hold. */
  readonly tileChosen = output<void>();

  readonly state = inject(ListState);
  #renewal?: Promise<void>;
  /** Its `fetch` brings all records at once, so the header's filters would do nothing. */
  readonly isFetchedWhole = signal(false);
  protected readonly actions = inject(RecordActions);
  readonly #rows = inject(ListRows);
  readonly #route = inject(ActivatedRoute);
  readonly #router = inject(Router);
  readonly #injector = inject(Injector);
  readonly #contexts = inject(PageContexts);
  readonly #collections = inject(Collections);
  readonly #rest = inject(AuthService);
  readonly #changes = inject(PageCacheSettings);
  readonly #navigation = inject(PageNavigation);
  readonly #accessChanged = inject(SocketService).accessChanged;
  readonly #screen = inject(Screen);
  readonly #columns = inject(ColumnHeader);
  readonly #texts = inject(TranslateService);
  readonly #logger = inject(LoggerService);
  readonly #notices = inject(UiUtilsService);
  readonly #refusals = inject(Refusals);
  readonly #destroyed = inject(DestroyRef);
  readonly #element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly table = viewChild(DatatableComponent);
  protected readonly searchbar = viewChild(SearchbarComponent);
  /** By its name in the template, since it loads later. */
  protected readonly shownFilters = viewChild('shownFilters');

  protected readonly context = computed(() => this.#contexts.of(this.kind(), this.#route, this.parent()));
  protected readonly list = computed(() => this.context().kind.list!);
  protected readonly shownView = computed(() =>
    this.view() === CALENDAR_VIEW && !this.kind().core.period ? LIST_VIEW : this.view(),
  );
  protected readonly tabs = computed(() =>
    (this.list().tabs ?? []).filter(({ when }) => !when || this.#inContext(() => when(this.context()))),
  );
  /** Tabs that only choose columns mean nothing to the month view. */
  protected readonly hasTabs = computed(() =>
    this.tabs().some(({ query }) => this.shownView() !== CALENDAR_VIEW || query?.length !== 0),
  );
  protected readonly tabIndex = computed(() => this.state.question().tab);
  /** The tile of all records or a statistic is chosen, which no single tab holds. */
  protected readonly isAcrossTabs = computed(() => {
    const { tile } = this.state.question();
    return !!tile && (isStatistic(tile) || tilesSpanTabs(this.kind().core));
  });
  protected readonly columns = computed(() =>
    columnsOf(this.tabs()[this.tabIndex()]?.columns ?? this.list().columns, this.kind().core, this.#columns),
  );
  readonly #showsTiles = computed(() =>
    [this.list().tiles ?? false, 'STATS' as const].every((right) => this.#contexts.allows(right, this.context())),
  );
  /** They count over the enterprise, so a list below a parent has none. */
  readonly #statistics = new PageStatistics(() => {
    const { kind, enterprise, parent } = this.context();
    const { search } = this.state.question();
    return this.isPageBody() && !parent
      ? { page: kind.page, enterpriseId: enterprise.enterprise_id, search }
      : undefined;
  });
  readonly #ownTiles = computed(() => (this.#showsTiles() ? Object.keys(this.kind().core.tiles ?? {}) : []));
  /** Own tiles come with the rows, and the statistics stand beside them. */
  protected readonly awaitsTiles = computed(() => !this.#ownTiles().length && this.#statistics.isAwaited());
  protected readonly tiles = computed(() => {
    const { tile } = this.state.question();
    return [...tilesNow(this.#ownTiles(), this.state.stats(), tile), ...this.#statistics.tiles(tile)];
  });
  /** The counts beside the tabs' names come with the first rows. */
  protected readonly awaitsCounts = computed(() => !this.state.tabCounts().length && !this.state.failed());
  protected readonly headerActions = computed(() => Object.entries(headerActionsOf(this.context(), this.#contexts)));
  protected readonly busyAction = signal('');
  protected readonly filters = computed(() => {
    const { filters, calendar } = this.list();
    return (this.shownView() === CALENDAR_VIEW && calendar?.filters) || filters;
  });
  /** Its size is known before its control has loaded, so that the rows needn't wait for it. */
  protected readonly hasOneFilter = computed(() => {
    const filters = this.filters();
    return !!filters && !filters.submit && Object.keys(filters.fields).length === 1;
  });
  protected readonly emptyReason = computed((): NoticeReason => {
    const question = this.state.question();
    const { search, filter, tile, values } = question;
    if (lacksRequired(this.filters(), values)) return 'unasked';
    const isNarrowed = search || filter || tile || hasAdvancedSearch(question) || isNarrowedBy(this.filters(), values);
    return isNarrowed ? 'unmatched' : 'empty';
  });
  /** Nobody is asked to fill in fields that are still to appear. */
  protected readonly awaitsRequired = computed(() => this.emptyReason() === 'unasked' && !this.shownFilters());
  protected readonly emptyText = computed(() => {
    const { empty } = this.list();
    return typeof empty === 'function' ? this.#inContext(() => empty(this.context())) : empty;
  });
  /** An empty tab leads on to the first one that holds records. */
  protected readonly fullerTab = computed(() => {
    const isEmpty = this.emptyReason() === 'empty' && !this.state.failed() && !this.isAcrossTabs();
    const counts = this.state.tabCounts();
    return isEmpty && !counts[this.tabIndex()]
      ? this.tabs().find((tab, index) => counts[index] && !this.isDisabled(tab))
      : undefined;
  });
  protected readonly entries = computed(() =>
    this.#inContext(() => calendarEntriesOf(this.state.rows(), this.context())),
  );

  constructor() {
    const scope = computed(() => queryText([...this.context().parentQuery, ...this.query()]));
    onChange(scope, () => void this.state.ask());
    // The page has read its record again, and the rows may say what they are to it.
    onChange(this.parent, () => void this.state.reload());
    onChange(this.tabIndex, () => {
      this.searchbar()?.clear();
      this.tabOpened.emit();
    });
    effect(() => {
      if (!this.list().ticks) return;
      const ids = new Set(this.ticked().map(({ _id }) => _id));
      for (const row of [...this.state.rows(), ...this.state.phoneRows()]) row.checked = ids.has(row._id);
      untracked(() => this.table()?.redraw());
    });
  }

  ngOnInit(): void {
    const { core, module, logAs } = this.kind();
    const startTab = this.#inContext(() => this.list().startTab?.(this.context()));
    const tab = startTab ? this.tabs().findIndex(({ name }) => name === startTab) : 0;
    if (tab > 0) this.state.question.update((question) => ({ ...question, tab }));
    this.state.source = {
      logAs: logAs ?? `${core.path}.list`,
      read: (page, force) => {
        if (force) this.#statistics.recount();
        // Records are read past the cache, so that they show what others did; their lists must not contradict them.
        return this.#read(page, force || !!this.parent());
      },
      restarted: () => this.table()?.reset(),
    };
    this.actions.attach({
      context: this.context,
      changed: () => this.state.reload(),
      failed: (row) => this.table()?.restoreSwitch(row),
    });
    this.#navigation.currentEvent.pipe(takeUntilDestroyed(this.#destroyed)).subscribe((changed) => {
      if (changed === module) this.state.isStale = true;
    });
    this.#screen.turnedTo
      .pipe(
        filter(() => this.#element.isConnected && !this.state.isLoading()),
        takeUntilDestroyed(this.#destroyed),
      )
      .subscribe(() => void this.refresh());
    const changes = this.#inContext(() => this.list().live?.(this.context())) ?? EMPTY;
    this.state.follow(merge(changes, this.#accessChanged)).pipe(takeUntilDestroyed(this.#destroyed)).subscribe();
  }

  /** Reads again when the records have changed since the last read, here or elsewhere. */
  async refresh(): Promise<void> {
    if (this.#renewal) return this.state.forget();
    if (this.#hasChangedHere() || (await this.#hasChangedElsewhere(this.state.lastRead))) await this.state.reload();
  }
  /** Reads what was changed from here, before the list is shown again. */
  renew(): Promise<void> | undefined {
    if (!this.#hasChangedHere()) return undefined;
    const renewal = this.state.reload().finally(() => {
      if (this.#renewal === renewal) this.#renewal = undefined;
    });
    return (this.#renewal = renewal);
  }
  #hasChangedHere(): boolean {
    const { isStale, lastRead } = this.state;
    return isStale || this.#rest.lastWrite(this.kind().core.path) > lastRead;
  }
  /** Without a connection the old rows are better than none. */
  async #hasChangedElsewhere(since: number): Promise<boolean> {
    const { kind, enterprise } = this.context();
    if (!since || !navigator.onLine) return false;
    // It may show more than the records of its page.
    if (this.state.isOlderThan(LONGEST_KEPT)) return true;
    try {
      return await this.#changes.hasChangedSince(kind.core.page ?? kind.page, enterprise.enterprise_id, since);
    } catch (error) {
      this.#logger.setLoggerError(this.state.source.logAs, 'refresh', error);
      return false;
    }
  }

  async runHeaderAction(name: string): Promise<void> {
    const action = this.headerActions().find(([offered]) => offered === name)?.[1];
    if (!action || this.busyAction()) return;
    if (action.needsTicks && !this.ticked().length) {
      this.#notices.displayWarningMessage(action.needsTicks === true ? 'LISTS.TICK_FIRST' : action.needsTicks);
      return;
    }
    this.busyAction.set(name);
    try {
      const context = this.#listContext();
      const url = this.#inContext(() => action.go?.(context));
      if (url) await this.#router.navigateByUrl(url);
      else if ((await this.#inContext(() => action.run?.(context))) !== false) {
        if (action.needsTicks) this.ticked.set([]);
        await this.refresh();
        if (action.toast) this.#notices.displaytoastMessage(action.toast);
      }
    } catch (error) {
      this.#logger.setLoggerError(this.state.source.logAs, name, error);
      this.#refusals.show(error, (field) => labelIn(this.kind().fields, field));
    } finally {
      this.busyAction.set('');
    }
  }

  protected onActionClicked({ action, data: row, isTick }: RowActionEvent): void {
    if (!isTick) return this.actions.run(action, row);
    const others = this.ticked().filter(({ _id }) => _id !== row._id);
    this.ticked.set(row.checked ? [...others, row as unknown as T] : others);
  }

  protected isDisabled({ disabled }: ListTab<StoredRecord>): boolean {
    return this.#inContext(() => disabled?.(this.context()) ?? false);
  }

  protected selectTab(index: number): void {
    if (index !== this.tabIndex()) void this.state.openTab(index);
  }

  /** While one tile narrows the list, a tap on any of them shows all again. */
  protected changeStats(tile: { value: string }): void {
    const [isChosen, name] = [!!this.state.question().tile, tabOfTile(this.kind().core, tile.value)];
    const tab = name ? this.tabs().findIndex((one) => one.name === name) : -1;
    if (isChosen) return void this.state.ask({ tile: undefined, ...(tab >= 0 && { tab }) });
    if (tab >= 0) return this.selectTab(tab);
    // Tiles count without the header's filters, and list what they count.
    this.tileChosen.emit();
    void this.state.ask({ tile: tile.value, filter: undefined, advanced: undefined });
  }

  protected openDay(day: string): void {
    this.#inContext(() => this.list().calendar?.day?.(day, this.#listContext()));
  }

  protected openEntry(id: number): void {
    const row = this.state.rows().find(({ _id }) => _id === id) as ListRow & StoredRecord;
    const open = this.list().calendar?.open;
    if (open) this.#inContext(() => open(row, this.#listContext()));
    else this.actions.open(row);
  }

  /** What hooks get; its query says which records are listed and in which order, but not which page of them. */
  #listContext(): ListContext<StoredRecord> {
    const { allEnterprises, sortAs, query } = this.list();
    const question = this.state.question();
    const page = this.context();
    const tab = this.tabs()[question.tab];
    const period = this.shownView() === CALENDAR_VIEW ? question.period : undefined;
    const known = {
      ...page,
      tab: tab?.name,
      values: question.values,
      ticked: this.ticked() as readonly StoredRecord[],
    };
    return {
      ...known,
      query: [
        ['enterprise.enterprise_id', allEnterprises ? undefined : page.enterprise.enterprise_id],
        sortQuery(this.state.listing, sortAs),
        ...questionQuery(question),
        ...(this.isAcrossTabs() ? [] : tabQuery(tab)),
        ...filtersQuery(this.filters(), question.values, page.kind.core),
        ['period_from', period?.from],
        ['period_to', period?.to],
        ...page.parentQuery,
        ...this.query(),
        ...this.#inContext(() => query?.(known) ?? []),
      ],
    };
  }

  async #read(page: ListedPage, force: boolean): Promise<ListReply<ListRow>> {
    const context = this.#listContext();
    const isCalendar = this.shownView() === CALENDAR_VIEW;
    const nothing = { rows: [], totalCount: 0, pages: 1 };
    // Counts of an earlier question would contradict the empty list.
    if (lacksRequired(this.filters(), context.values)) return { ...nothing, stats: {} };
    if (isCalendar && !this.state.question().period) return nothing;
    const language = this.#texts.getCurrentLang();
    const query: QueryPart[] = [
      ...(isCalendar ? [] : pagingQuery(page)),
      ...context.query,
      ['recount', force && page.pageNumbers > 1 ? 'true' : ''],
      ['mobileview', this.#screen.isMobileWindow() ? 'true' : ''],
      ['listed_page', context.kind.page === context.kind.core.page ? '' : context.kind.page],
      ['language', language === 'en' ? '' : language],
      tabCountsQuery(this.tabs().some(({ count }) => count) ? [] : this.tabs()),
    ];
    const { fetch } = this.list();
    const found = await (fetch
      ? this.#inContext(() => fetch({ ...context, query }, force))
      : this.#collections.of(context.kind.core).list(query, force));
    this.isFetchedWhole.set(!('rows' in found));
    const reply = 'rows' in found ? found : this.#pageOf(found, isCalendar ? undefined : page);
    const canView = this.actions.grants('VIEW');
    const rows = reply.rows.map((record) => this.#rows.of(record, this.columns()[0], context, canView));
    return { ...reply, rows: await Promise.all(rows) };
  }

  /** A fetch that brings all records at once leaves searching, sorting and paging to the list. */
  #pageOf(all: readonly StoredRecord[], page?: ListedPage): ListReply<StoredRecord> {
    const { search, display } = this.kind().core;
    const sort = String(sortQuery(this.state.listing, this.list().sortAs)[1]);
    const fields = search ?? [display];
    const found = pageOf(all, fields, this.state.question().search, sort, page?.pageNumbers, page?.rowsPerPage);
    return { rows: found.data, totalCount: found.totalRecordsCount, pages: 1 };
  }

  #inContext<Result>(hook: () => Result): Result {
    return runInInjectionContext(this.#injector, hook);
  }
}

/** An effect that leaves out the first value. */
function onChange(value: () => unknown, run: () => void): void {
  let isFirst = true;
  effect(() => {
    value();
    if (!isFirst) untracked(run);
    isFirst = false;
  });
}
