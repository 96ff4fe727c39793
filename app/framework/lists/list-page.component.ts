import {
  Component, computed, DestroyRef, inject, Injector, input, linkedSignal, type OnInit, runInInjectionContext, signal, viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { MatTabsModule } from '@angular/material/tabs';
import { TranslatePipe } from '@ngx-translate/core';
import { pageActionTypeEnum } from '../../../domain/constants/vocabulary.ts';
import type { RightsField } from '../../../domain/constants/rights.ts';
import type { EnterpriseRef, LookupRef, StoredRecord } from '../../../domain/records/references.ts';
import { Analytics } from '../../core/analytics.ts';
import { ActionSheet, type SheetEntry } from '../../core/dialogs/action-sheet.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { AppRouteReuseStrategy, type KeptPage } from '../../core/navigation/route-reuse.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { Collections, type CollectionClient } from '../../core/rest/collections.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { Screen } from '../../core/screen.ts';
import { ColumnHeader } from '../columns/column-header.ts';
import { PageActionsComponent } from '../header/page-actions.component.ts';
import type { HeaderItemClickEvent, PageActionItem, PageTitleItem } from '../header/page-header-items.ts';
import { PageheaderComponent } from '../header/page-header.component.ts';
import type { Kind, ListTab, RowAction, SheetAction } from '../kinds/kind.ts';
import { PageContexts } from '../kinds/page-context.ts';
import { pathOf } from '../kinds/record-routes.ts';
import { DatatableComponent } from '../table/datatable.component.ts';
import type { ListRow, RowActionEvent, RowActionRights } from '../table/list-row.ts';
import { ListingVariables, type LoadPageDataEvent } from '../table/listing-variables.ts';
import { tilesNow } from '../tiles/list-stats.ts';
import { datedColumns } from './dated-columns.ts';
import { listRequest, type ListQuestion } from './list-request.ts';
import { shapeRow } from './shape-row.ts';

type Row = ListRow & StoredRecord;

/** On phones, the entries say what they do: only who is inactive can be activated. */
const STATUS_ENTRIES: Readonly<Record<string, (row: ListRow) => boolean>> = {
  ACTIVATE: (row) => (row['status'] as LookupRef | undefined)?.lookup_name === 'INACTIVE',
  INACTIVATE: (row) => (row['status'] as LookupRef | undefined)?.lookup_name === 'ACTIVE',
};

/** Who set the row as it is shown, for what all enterprises share; else who owns it. */
const enterpriseOf = ({ enterpriseObj, enterprise }: Row) => (enterpriseObj as { enterprise?: EnterpriseRef } | undefined)?.enterprise ?? enterprise;

/** The list of a record kind: reads pages for its table, and does what its header and its rows offer. */
@Component({
  selector: 'app-list-page',
  imports: [DatatableComponent, MatTabsModule, PageActionsComponent, PageheaderComponent, TranslatePipe],
  templateUrl: './list-page.component.html',
  styles: `
    :host { display: block; }
  `,
})
export class ListPageComponent implements OnInit, KeptPage {
  readonly kind = input.required<Kind<StoredRecord>>();
  readonly #route = inject(ActivatedRoute);
  readonly #router = inject(Router);
  readonly #injector = inject(Injector);
  readonly #contexts = inject(PageContexts);
  readonly #collections = inject(Collections);
  readonly #rest = inject(AuthService);
  readonly #navigation = inject(PageNavigation);
  readonly #kept = inject(AppRouteReuseStrategy);
  readonly #notices = inject(UiUtilsService);
  readonly #refusals = inject(Refusals);
  readonly #dialogs = inject(Dialogs);
  readonly #sheet = inject(ActionSheet);
  readonly #logger = inject(LoggerService);
  readonly #screen = inject(Screen);
  readonly #columns = inject(ColumnHeader);
  readonly #analytics = inject(Analytics);
  readonly #destroyed = inject(DestroyRef);

  protected readonly table = viewChild(DatatableComponent);
  protected readonly listing = new ListingVariables();
  protected readonly rows = signal<Row[]>([]);
  protected readonly phoneRows = signal<Row[]>([]);
  protected readonly stats = signal<Record<string, number> | undefined>(undefined);
  protected readonly totalRecords = signal(0);
  protected readonly totalPages = signal(0);
  protected readonly displayView = linkedSignal(() => this.context().menuQuery['defaultView'] as string);
  protected readonly failed = signal(false);
  protected readonly tab = signal(0);
  protected readonly question = signal<ListQuestion>({ search: '' });

  protected readonly context = computed(() => this.#contexts.of(this.kind(), this.#route));
  protected readonly list = computed(() => this.kind().list!);
  protected readonly header = computed(() => datedColumns(this.#columns[this.list().columns](), this.kind().core));
  protected readonly titles = computed((): PageTitleItem[] => [
    { key: 'COMMON_FIELDS.ALL' },
    { key: this.kind().title, showSubMenuDisplayName: true },
  ]);
  protected readonly tiles = computed(() => {
    const { tiles } = this.list();
    return tiles ? tilesNow(tiles, this.stats(), this.question().tile) : [];
  });
  protected readonly showsTiles = computed(() => !!this.list().tiles && this.#contexts.allows('STATS', this.context()));
  protected readonly rights = computed(() => this.#rowRights());
  protected readonly pageActions = computed(() => this.#pageActions());

  #client!: CollectionClient<Row>;
  #isLoadMore = false;
  #force = false;
  #lastRead = 0;
  #reading = 0;

  ngOnInit(): void {
    const { core, module } = this.kind();
    this.#client = this.#collections.of(core) as unknown as CollectionClient<Row>;
    const { track } = this.list();
    if (track) this.#analytics.trackView(track);
    this.#navigation.currentEvent.pipe(takeUntilDestroyed(this.#destroyed)).subscribe((changed) => {
      if (changed === module) this.#force = true;
    });
    this.#screen.mobileGlobalSearch.pipe(takeUntilDestroyed(this.#destroyed)).subscribe((text) => {
      if (this.#screen.searchedPage() === this.#router.url) void this.#ask({ search: text });
    });
  }

  /** A kept list that is seen again shows what has changed meanwhile. */
  entered(): void {
    if (this.#force || this.#rest.lastWrite(this.kind().core.path) > this.#lastRead) void this.getAllRecords();
  }

  protected loadPageData(event: LoadPageDataEvent): void {
    if (event.forceRefresh) this.#force = true;
    if (event.clearMobileData) this.phoneRows.set([]);
    if (event.isPaginationChange) {
      this.#isLoadMore = event.isLoadMoreClicked === true;
      this.question.update((before) => ({ ...before, filter: event.selectedFilterType, advanced: event.selectedAdvancedSearchObj }));
    }
    void this.getAllRecords();
  }

  async getAllRecords(): Promise<void> {
    const reading = ++this.#reading;
    const isFirstPage = (this.listing.pageNumbers ?? 1) === 1;
    const isLoadMore = this.#isLoadMore;
    this.#isLoadMore = false;
    const { sortAs, query, tabs, allEnterprises } = this.list();
    const context = this.context();
    try {
      const request = listRequest(
        this.listing,
        this.question(),
        allEnterprises ? undefined : context.enterprise.enterprise_id,
        this.#screen.isMobileWindow(),
        sortAs,
      );
      const more = [...(tabs?.[this.tab()]?.query ?? []), ...(query ? this.#inContext(() => query(context)) : [])];
      this.#lastRead = Date.now();
      const reply = await this.#client.list([...request, ...more], this.#force);
      if (reading !== this.#reading) return;
      this.#force = false;
      this.failed.set(false);
      const rows = reply.rows.map((record) => this.#shape(record));
      if (reply.totalCount || !rows.length) this.listing.totalRecords = reply.totalCount;
      if (isFirstPage) this.listing.totalpages = reply.pages;
      if (reply.stats) this.stats.set(reply.stats);
      this.totalRecords.set(this.listing.totalRecords);
      this.totalPages.set(this.listing.totalpages ?? 1);
      this.rows.update((before) => (isLoadMore ? [...before, ...rows] : rows));
      const fresh = new Set(rows.map((row) => row._id));
      this.phoneRows.update((before) => (rows.length ? [...before.filter((row) => !fresh.has(row._id)), ...rows] : []));
    } catch (error) {
      if (reading !== this.#reading) return;
      this.#logger.setLoggerError(this.#source(), 'getAllRecords', error);
      this.rows.set([]);
      this.phoneRows.set([]);
      this.failed.set(true);
    }
  }

  protected onHeaderItemClick({ type, event }: HeaderItemClickEvent): void {
    if (type === 'search') void this.#ask({ search: String(event ?? '') });
    if (type === 'search_close') void this.#ask({ search: '' });
    if (type === 'display_views') this.displayView.set(String(event));
    if (type === 'filters') void this.#ask({ filter: event as string });
    if (type === 'advanced_search') void this.#ask({ advanced: event as object });
    if (type === 'page_actions') void this.onPageLevelActionClicked(event as PageActionItem);
  }

  /** While one tile narrows the list, a tap on any of them shows all again. */
  protected changeStats(tile: { value: string }): void {
    void this.#ask({ tile: this.question().tile ? undefined : tile.value });
  }

  protected selectTab(index: number): void {
    this.tab.set(index);
    void this.#ask({ search: '', advanced: undefined });
  }

  async onPageLevelActionClicked(action: PageActionItem): Promise<void> {
    if (action.actionType === pageActionTypeEnum.POPUP) {
      const { ImportDialogComponent } = await import('./import-dialog.component.ts');
      await this.#dialogs.open(ImportDialogComponent, { data: { pageName: this.list().importAs, title: this.kind().title } });
      return;
    }
    const url = action.redirectURL;
    await this.#navigation.redirectToUrl(typeof url === 'string' ? [url] : url, action.isClearCache, action.isRelativeRoute, action.queryParams, this.#route);
  }

  protected onActionClicked({ action, data }: RowActionEvent): void {
    this.#run(action, data as Row);
  }

  /** A tap on a row opens it: its view, or its form where there is only that. */
  protected onItemClicked(row: ListRow): void {
    const { open } = this.list();
    if (open) this.#inContext(() => open(row as Row, this.context()));
    else if (this.rights()['VIEW']) this.#run('VIEW', row as Row);
    else if (this.rights()['EDIT']) this.#run('EDIT', row as Row);
  }

  /** What the phone offers for a row, in the order of the actions' names. */
  protected mobileEventAction(tapped: ListRow): void {
    const row = tapped as Row;
    const { on = {}, phone } = this.list();
    const offered: Readonly<Record<string, SheetAction<StoredRecord>>> = phone ?? Object.fromEntries(
      Object.entries(this.rights()).map(([name, right]) => [name, { right: right === true, when: on[name]?.when ?? STATUS_ENTRIES[name] }]),
    );
    const entries: [string, SheetEntry][] = Object.keys(offered)
      .filter((name) => this.#contexts.allows(offered[name]!.right ?? (name as RightsField), this.context()) && (offered[name]!.when?.(row) ?? true))
      .map((name) => [name, { text: this.#label(name, row), handler: () => this.#run(name, row) }]);
    entries.sort(([a], [b]) => a.localeCompare(b));
    if (entries.length) void this.#sheet.present(entries.map(([, entry]) => entry));
    else this.#notices.displayWarningMessage('COMMON_VALIDATION_MESSAGES.VALID_PERFORM_ACTIONS');
  }

  /** Back to page 1 with another question. */
  async #ask(change: Partial<ListQuestion>): Promise<void> {
    this.question.update((before) => ({ ...before, ...change }));
    this.listing.pageNumbers = 1;
    this.listing.totalRecords = 1;
    this.phoneRows.set([]);
    const read = this.getAllRecords();
    this.table()?.reset();
    await read;
  }

  #run(name: string, row: Row): void {
    const own = this.list().on?.[name] as RowAction<StoredRecord> | undefined;
    if (own) this.#inContext(() => own.run(row, this.context()));
    else if (name === 'VIEW') void this.#open('view', row);
    else if (name === 'EDIT') void this.#open('edit', row);
    else if (['ACTIVATE', 'INACTIVATE'].includes(name) && this.kind().status) void this.#open('status', row);
    else if (['CHECKBOX', 'ACTIVATE', 'INACTIVATE'].includes(name)) void this.#switch(row);
    else if (name === 'DELETE') void this.#remove(row);
  }

  async #open(mode: 'view' | 'edit' | 'status', row: Row): Promise<void> {
    const path = pathOf(this.kind(), mode, row._id);
    await this.#router.navigate([path], mode === 'view' ? { queryParams: this.context().menuQuery } : {});
    this.#kept.clearModuleRouteCache(mode === 'view' ? `${path}////` : this.kind().module);
  }

  async #switch(row: Row): Promise<void> {
    const isEnabled = !row.isEnabled;
    try {
      const more = this.list().switchBody?.(row) ?? { enterprise: enterpriseOf(row) };
      await this.#client.patch(row._id, { is_enabled: isEnabled, ...more });
      this.#saved(isEnabled ? 'TOAST_SUCCESS_ACTIVATE' : 'TOAST_SUCCESS_INACTIVATE');
    } catch (error) {
      this.table()?.restoreSwitch(row);
      this.#refused('patch', error);
    }
  }

  async #remove(row: Row): Promise<void> {
    if (!(await this.#dialogs.confirm('COMMON_CONFIRM_MESSAGES.CONFIRM_RECORD_DELETE'))) return;
    try {
      await this.#client.remove(row._id);
      this.#saved('TOAST_SUCCESS_DELETE');
    } catch (error) {
      this.#refused('deleteRecord', error);
    }
  }

  #saved(toast: string): void {
    this.#notices.displaytoastMessage(`COMMON_TOAST_MESSAGES.${toast}`);
    this.#navigation.changeEvent(this.kind().module);
    this.phoneRows.set([]);
    this.listing.pageNumbers = Math.max(1, this.#screen.isMobileWindow() ? 1 : (this.listing.pageNumbers ?? 1));
    void this.getAllRecords();
  }

  #refused(operation: string, error: unknown): void {
    this.#logger.setLoggerError(this.#source(), operation, error);
    const line = this.#refusals.explain(error);
    if (line) this.#notices.displayWarningMessage(line);
  }

  #shape(record: Row): Row {
    const { links, rowPage, row: complete, on = {} } = this.list();
    const context = this.context();
    const view = this.rights()['VIEW'] ? { path: pathOf(this.kind(), 'view', record._id), query: context.menuQuery } : undefined;
    const row = shapeRow(record, rowPage ?? this.kind().page, links, view) as Row;
    if (complete) this.#inContext(() => complete(row, context));
    row['withheld'] = Object.keys(on).filter((name) => on[name]!.when?.(row) === false);
    return row;
  }

  #rowRights(): RowActionRights {
    const context = this.context();
    const { actions, on = {} } = this.list();
    const allows = (right: Parameters<PageContexts['allows']>[0]) => this.#contexts.allows(right, context);
    const known = actions
      .flatMap((name) => (name === 'STATUS' ? (['ACTIVATE', 'INACTIVATE'] as const) : [name]))
      .map((name) => [name, name === 'CHECKBOX' ? allows('ACTIVATE') && allows('INACTIVATE') : allows(name)]);
    const own = Object.entries(on).map(([name, { right }]) => [name, allows((right ?? name) as never)]);
    return Object.fromEntries([...known, ...own]) as RowActionRights;
  }

  #pageActions(): PageActionItem[] {
    const context = this.context();
    const { create = this.kind().create ? 'CREATE' : false, importAs } = this.list();
    const actions: PageActionItem[] = [];
    if (this.#contexts.allows(create, context))
      actions.push({
        actionName: 'CREATE',
        displayName: 'COMMON_BUTTONS.BUTTON_CREATE',
        actionType: pageActionTypeEnum.URL,
        redirectURL: pathOf(this.kind(), 'create'),
        queryParams: '',
        iconClass: 'fas fa-plus',
      });
    if (importAs && this.#contexts.allows('IMPORT', context))
      actions.push({
        actionName: 'IMPORT',
        displayName: 'COMMON_BUTTONS.BUTTON_IMPORT',
        actionType: pageActionTypeEnum.POPUP,
        redirectURL: '',
        queryParams: '',
        iconClass: 'fas fa-file-import mr-1',
      });
    return actions;
  }

  #label(name: string, row: Row): string {
    const own = this.list().on?.[name]?.label;
    if (own) return typeof own === 'function' ? own(row) : own;
    return `COMMON_BUTTONS.BUTTON_${name === 'CHECKBOX' ? (row.isEnabled ? 'INACTIVATE' : 'ACTIVATE') : name}`;
  }
  #inContext<Result>(hook: () => Result): Result {
    return runInInjectionContext(this.#injector, hook);
  }
  #source(): string {
    return this.kind().logAs ?? `${this.kind().core.path}.list`;
  }

  protected readonly asTabs = (tabs: readonly ListTab[] | undefined) => tabs ?? [];
}
