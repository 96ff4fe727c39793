import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  type OnInit,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { NavigationStart, Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { storageKeysEnum } from '../../../../domain/constants/storage-keys.ts';
import { displayViewsEnum } from '../../../../domain/constants/vocabulary.ts';
import { valueAt } from '../../../../domain/records/paths.ts';
import { groupIdOf } from '../../../../domain/social/posts/post.ts';
import { LocalStorageUtils, storedObject } from '../../../core/local-storage.ts';
import type { KeptPage } from '../../../core/navigation/route-reuse.ts';
import { PageActionsComponent } from '../../../framework/header/page-actions.component.ts';
import type {
  HeaderItemClickEvent,
  PageActionItem,
  PageTitleItem,
} from '../../../framework/header/page-header-items.ts';
import { PageheaderComponent } from '../../../framework/header/page-header.component.ts';
import { PublishedPages } from '../../../framework/header/published-pages.ts';
import { ListNoticeComponent } from '../../../framework/table/list-notice.component.ts';
import type { ListRow } from '../../../framework/table/list-row.ts';
import { NearViewDirective } from '../../../framework/table/near-view.directive.ts';
import { PullToRefreshDirective } from '../../../framework/table/pull-to-refresh.directive.ts';
import { SponsorAdBannerComponent } from '../../../framework/banners/sponsor-ad-banner.component.ts';
import { SponsoredBannerComponent } from '../../../framework/banners/sponsored-banner.component.ts';
import { bannerPlaces, SponsoredRows } from '../../../framework/table/sponsored-rows.ts';
import { HighlightsComponent } from '../highlights/highlights.component.ts';
import { PostCardComponent } from '../post-card.component.ts';
import { PostChanges } from '../post-changes.ts';
import { PostReader } from '../post-reader.ts';
import { PostRooms } from '../post-rooms.ts';
import { PostService } from '../post-service.ts';
import { FoundCountComponent } from '../../../framework/table/found-count.component.ts';
import { FeedSlotDirective } from './feed-slot.directive.ts';
import { FeedState, type FeedScope } from './feed-state.ts';
import { FeedTilesComponent } from './feed-tiles.component.ts';
import { OwnWorkResource } from './work-resource.ts';

export interface EmbeddedFeed {
  readonly userId?: number;
  readonly groupId?: number;
  readonly enterpriseId?: number;
  readonly draft?: boolean;
  /** Only `false` turns loading more off. */
  readonly scroll?: boolean;
}

const WITHOUT_SCROLLING = 3;
const BANNERS_AFTER_MS = 3000;
/** Up to this many pixels down, a new post is shown at once. */
const NEAR_TOP = 200;
const TITLES = { all: 'COMMON_PAGE_TITLES.POSTS', own: 'POSTS.MY_POSTS', drafts: 'POSTS.MY_DRAFTS' } as const;

const CREATE: PageActionItem = {
  actionName: 'CREATE',
  displayName: 'POSTS.NEW_POST',
  actionType: 'CREATE',
  redirectURL: '/posts/create',
  queryParams: '',
  iconClass: 'fas fa-pen',
};

/** Not `scrollY`, which is 0 while a dialog pins the page. */
const scrolledBy = () => -document.documentElement.getBoundingClientRect().top;

const VIEWS = 'displayViewMenuJson';
type ChosenViews = Record<string, Record<string, { selectedView: string }>>;

/** The entry by which the page was opened, with its place among the chosen views. */
function openedEntry() {
  const menu = storedObject<{ _id: number }>(storageKeysEnum.SELECTED_MENU);
  const entry = storedObject<{ default_view?: string }>(storageKeysEnum.MENU_CLICK_ITEM);
  return { entry, menuId: String(menu?._id), pageId: String(valueAt(entry, 'submenu_page.page_id')) };
}

/** The view that the person chose last for this menu entry, else the entry's own. */
function getSelectedSubmenuDisplayObj(): string | undefined {
  const { entry, menuId, pageId } = openedEntry();
  return storedObject<ChosenViews>(VIEWS)?.[menuId]?.[pageId]?.selectedView ?? entry?.default_view;
}

function keepView(selectedView: string): void {
  const [{ menuId, pageId }, chosen] = [openedEntry(), storedObject<ChosenViews>(VIEWS) ?? {}];
  LocalStorageUtils.storeValue(VIEWS, { ...chosen, [menuId]: { ...chosen[menuId], [pageId]: { selectedView } } });
}

/** The feed: a page of its own, or with `data` a part of another page. */
@Component({
  selector: 'app-post-list',
  imports: [
    FoundCountComponent,
    FeedSlotDirective,
    FeedTilesComponent,
    HighlightsComponent,
    ListNoticeComponent,
    MatButtonModule,
    NearViewDirective,
    PageActionsComponent,
    PageheaderComponent,
    PostCardComponent,
    PullToRefreshDirective,
    SponsorAdBannerComponent,
    SponsoredBannerComponent,
    TranslatePipe,
  ],
  providers: [FeedState, PostRooms, SponsoredRows],
  templateUrl: './posts-list.component.html',
  styleUrl: './posts-list.component.scss',
  host: { '(window:scroll)': 'scrolled()', '[class.grid]': 'isGrid()' },
})
export class PostsListComponent implements OnInit, KeptPage {
  protected readonly feed = inject(FeedState);
  protected readonly reader = inject(PostReader);
  readonly #rooms = inject(PostRooms);
  readonly #posts = inject(PostService);
  readonly #banners = inject(SponsoredRows);
  readonly #changes = inject(PostChanges);
  readonly #pages = inject(PublishedPages);
  readonly #workResource = inject(OwnWorkResource);
  readonly #router = inject(Router);
  readonly #injector = inject(Injector);
  readonly #life = inject(DestroyRef);
  readonly #element = inject<ElementRef<Element>>(ElementRef).nativeElement;

  readonly data = input<EmbeddedFeed>();
  /** From the route and its query. */
  readonly mode = input<keyof typeof TITLES>();
  readonly groupId = input<string>();
  readonly defaultView = input<string>();
  readonly selectedMenuId = input<string>();
  readonly selectedSubMenuId = input<string>();
  readonly searchValueChange = output<string>();

  protected readonly highlights = viewChild(HighlightsComponent);
  protected readonly scroll = computed(() => this.data()?.scroll !== false);
  protected readonly scope = computed(
    (): FeedScope => {
      const [data, mode] = [this.data(), this.mode()];
      return {
        enterpriseId: Number(data?.enterpriseId ?? this.reader.enterpriseId),
        userId: Number(data ? data.userId : mode !== 'all' && this.reader.me) || undefined,
        groupId: Number(data ? data.groupId : this.groupId()) || undefined,
        draft: data ? data.draft === true : mode === 'drafts',
        rowsPerPage: this.scroll() ? this.reader.rowsPerPage : WITHOUT_SCROLLING,
      };
    },
    { equal: (a, b) => JSON.stringify(a) === JSON.stringify(b) },
  );
  protected readonly isHome = computed(() => this.mode() === 'all' && !this.scope().groupId);
  protected readonly view = linkedSignal(() => this.defaultView() ?? getSelectedSubmenuDisplayObj() ?? '');
  protected readonly isGrid = computed(() => !this.data() && this.view() === displayViewsEnum.GRID_VIEW);
  protected readonly pageActions = this.reader.can('CREATE') ? [CREATE] : [];
  protected readonly posts = computed(() =>
    this.feed.postListData().slice(0, this.scroll() ? undefined : WITHOUT_SCROLLING),
  );
  protected readonly titles = computed((): PageTitleItem[] => {
    const group = this.posts()[0]?.groups.find((entry) => groupIdOf(entry) === this.scope().groupId);
    return [{ key: TITLES[this.mode() ?? 'all'] }, ...(group ? [{ value: '-' }, { value: group.group_name }] : [])];
  });
  protected readonly emptyText = computed(() => {
    if (this.scope().draft) return 'POSTS.NO_DRAFTS';
    return this.isHome() && this.pageActions.length ? 'POSTS.NO_POSTS_WRITE' : 'POSTS.NO_POSTS';
  });
  /** One for each post, by position: holds the banner that follows it. */
  protected readonly places = signal<readonly ListRow[]>([]);
  /** Counts the visits, on each of which the highlights start anew. */
  protected readonly visit = signal(0);
  #leftAt?: number;
  /** How many posts the reader has come to. Between those, a late banner would move what they are reading. */
  #reached = 0;
  #hasNewOwnPost = false;

  constructor() {
    this.feed.isAtTop = () =>
      !!this.data() || (this.#element.isConnected ? scrolledBy() : (this.#leftAt ?? 0)) <= NEAR_TOP;
    effect(() => {
      const scope = this.scope();
      this.#leftAt = 0;
      untracked(() => void this.feed.listed(scope));
    });
    effect(() => {
      const [count, size] = [this.posts().length, this.scope().rowsPerPage];
      if (!this.#banners.hasBanners()) return;
      const places = Array.from({ length: count }, (_, i) => untracked(this.places)[i] ?? ({} as ListRow));
      if (count < this.#reached) this.#reached = 0;
      this.#markReached();
      const below = bannerPlaces(count, size, !this.feed.hasMore()).filter((place) => place >= this.#reached);
      this.#banners.place(places, below, size);
      this.places.set(places);
    });
    // By the time that a kept page is told it was left, the window has scrolled already.
    this.#router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      if (!(event instanceof NavigationStart) || !this.#element.isConnected) return;
      this.#leftAt = scrolledBy();
      this.#markReached();
    });
    this.#changes.stream.pipe(takeUntilDestroyed()).subscribe((change) => {
      if (change.kind === 'saved' && !change.post.edited && !this.#element.isConnected) this.#hasNewOwnPost = true;
    });
  }

  ngOnInit(): void {
    // What is posted between the first page's reply and the subscription would be missed.
    void this.#rooms.socketSubscribe().then(() => this.feed.catchUp());
    void this.reader.getGeneralSettingsJson();
    if (this.data()) return;
    // Read ahead, so that a post can still be addressed once the connection is lost.
    if (this.reader.can('CREATE')) this.#posts.getGroupNames(this.reader.enterpriseId, '', '').catch(() => undefined);
    void this.#workResource.getWorkResourceName();
    void this.#pages.of('POST').then((page) => {
      this.#changes.syncFreq = page?.page_configurations?.cache_config?.cache_frequency || this.#changes.syncFreq;
    });
    const advertisementLoad = setTimeout(() => void this.#banners.load('POST', this.isGrid()), BANNERS_AFTER_MS);
    this.#life.onDestroy(() => clearTimeout(advertisementLoad));
  }

  /** Back at the place where the reader left, unless they have written a post meanwhile. */
  entered(): void {
    if (this.#hasNewOwnPost || this.feed.waiting().length) this.#leftAt = 0;
    this.#hasNewOwnPost = false;
    // The router scrolls to the top after its own render.
    afterNextRender(() => requestAnimationFrame(() => scrollTo({ top: this.#leftAt ?? 0 })), {
      injector: this.#injector,
    });
    this.visit.update((count) => count + 1);
    void this.#rooms.socketSubscribe();
    void this.feed.catchUp();
  }

  #markReached(): void {
    if (!this.#element.isConnected) return;
    const slots = [...this.#element.querySelectorAll('.slot')];
    const reached = slots.filter((slot) => slot.getBoundingClientRect().top < innerHeight).length;
    this.#reached = Math.max(this.#reached, reached);
  }

  protected scrolled(): void {
    if (this.feed.newPosts() && this.#element.isConnected && scrolledBy() <= 0) this.feed.showNewPosts();
  }

  protected toNewPosts(): void {
    scrollTo({ top: 0 });
    this.feed.showNewPosts();
  }

  protected create(): void {
    void this.#router.navigate([CREATE.redirectURL], { queryParams: { groupId: this.scope().groupId } });
  }

  protected onHeaderItemClick({ type, event }: HeaderItemClickEvent): void {
    if (type === 'display_views') {
      this.view.set(String(event));
      keepView(this.view());
    }
    if (type === 'search' || type === 'search_close') void this.feed.narrow({ search: String(event ?? '') });
    if (type === 'search_close') this.searchValueChange.emit('');
    if (type === 'filters') void this.feed.narrow({ filtertype: event as string });
    if (type === 'advanced_search')
      void this.feed.narrow({ advSearchString: Object.keys(event ?? {}).length ? JSON.stringify(event) : '' });
    if (type === 'page_actions') this.create();
  }
}
