import {
  Component,
  computed,
  inject,
  Injector,
  input,
  linkedSignal,
  type OnInit,
  runInInjectionContext,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { ActivatedRoute, type Params, Router } from '@angular/router';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { Analytics } from '../../core/analytics.ts';
import { LoggerService } from '../../core/logger.ts';
import type { KeptPage } from '../../core/navigation/route-reuse.ts';
import { Screen } from '../../core/screen.ts';
import { SponsorAdBannerComponent } from '../banners/sponsor-ad-banner.component.ts';
import { ColumnHeader } from '../columns/column-header.ts';
import { PageActionsComponent } from '../header/page-actions.component.ts';
import type { HeaderItemClickEvent, PageActionItem, PageTitleItem } from '../header/page-header-items.ts';
import { PageheaderComponent } from '../header/page-header.component.ts';
import type { Kind } from '../kinds/kind.ts';
import { menuQueryOf, PageContexts } from '../kinds/page-context.ts';
import { fieldLabelsOf } from '../search/field-labels.ts';
import { headerActionsOf, headerItemsOf } from './header-actions.ts';
import { columnsOf } from './list-columns.ts';
import { RecordListComponent } from './record-list.component.ts';

const entryIn = (query: Params) => Object.values(menuQueryOf(query)).join('/');

/** The list page of a record kind: the page header above the kind's list. */
@Component({
  selector: 'app-list-page',
  imports: [PageActionsComponent, PageheaderComponent, RecordListComponent, SponsorAdBannerComponent, TranslatePipe],
  templateUrl: './list-page.component.html',
  styles: `
    :host {
      display: block;
    }
    .note {
      display: flex;
      gap: 8px;
      align-items: baseline;
      margin-bottom: var(--gap);
      color: var(--muted-text-color);
      font-size: 0.875rem;
    }
  `,
})
export class ListPageComponent implements OnInit, KeptPage {
  readonly kind = input.required<Kind<StoredRecord>>();
  readonly #route = inject(ActivatedRoute);
  readonly #injector = inject(Injector);
  readonly #contexts = inject(PageContexts);
  readonly #columns = inject(ColumnHeader);
  readonly #analytics = inject(Analytics);
  readonly #logger = inject(LoggerService);

  protected readonly records = viewChild.required(RecordListComponent);
  /** Several menu entries and links may open one list, each with its own name, view and records. */
  protected readonly entry = signal(entryIn(this.#route.snapshot.queryParams));
  protected readonly context = computed(() => {
    this.entry();
    return this.#contexts.of(this.kind(), this.#route);
  });
  protected readonly view = linkedSignal(() => (this.context().menuQuery['defaultView'] ?? '') as string);
  protected readonly pageActions = computed(() => headerItemsOf(headerActionsOf(this.context(), this.#contexts)));
  /** A list below another record shows no banners. */
  protected readonly placements = computed(() => {
    const { page, parent } = this.kind();
    return parent ? undefined : { top: { page, position: 'TOP' }, bottom: { page, position: 'BOTTOM' } };
  });
  protected readonly fieldLabels = computed(() => {
    const { fields, list, core } = this.kind();
    return fieldLabelsOf(fields, columnsOf(list!.columns, core, this.#columns).flat());
  });
  protected readonly titles = computed((): PageTitleItem[] => {
    const { parentName, kind } = this.context();
    const key = kind.list?.title?.(this.context());
    return [
      ...(key ? [{ key }] : [{ key: 'COMMON_FIELDS.ALL' }, { key: kind.title, showSubMenuDisplayName: true }]),
      ...(parentName ? [{ value: '-' }, { value: parentName }] : []),
    ];
  });

  constructor() {
    const [screen, router] = [inject(Screen), inject(Router)];
    screen.mobileGlobalSearch.pipe(takeUntilDestroyed()).subscribe((search) => {
      if (screen.searchedPage() === router.url) void this.records().state.ask({ search });
    });
    this.#route.queryParams.pipe(takeUntilDestroyed()).subscribe((query) => {
      if (['', this.entry()].includes(entryIn(query))) return;
      this.entry.set(entryIn(query));
      void this.#getDefaultView();
    });
  }

  ngOnInit(): void {
    const { track } = this.kind().list!;
    if (track) this.#analytics.trackView(track);
    void this.#getDefaultView();
  }

  /** A cached list reloads on return when its data has changed. */
  entered(): void {
    void this.records().refresh();
  }

  renew(): Promise<void> | undefined {
    return this.records().renew();
  }

  outdated(): void {
    this.records().state.isStale = true;
  }

  protected onHeaderItemClick({ type, event }: HeaderItemClickEvent): void {
    if (type === 'display_views') return this.view.set(String(event));
    const list = this.records();
    if (type === 'search' || type === 'search_close') void list.state.ask({ search: String(event ?? '') });
    if (type === 'filters') void list.state.ask({ filter: event as string });
    if (type === 'advanced_search') void list.state.ask({ advanced: event as object });
    if (type === 'page_actions') void list.runHeaderAction((event as PageActionItem).actionName);
  }

  async #getDefaultView(): Promise<void> {
    const { list, logAs, core } = this.kind();
    try {
      const view = await runInInjectionContext(this.#injector, () => list!.startView?.(this.context()));
      if (view) this.view.set(view);
    } catch (error) {
      this.#logger.setLoggerError(logAs ?? `${core.path}.list`, 'getDefaultView', error);
    }
  }
}
