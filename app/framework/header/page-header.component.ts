import { booleanAttribute, Component, computed, inject, input, output, resource, viewChild } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import type { PageKind } from '../../../domain/constants/pages.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { session } from '../../core/session/session.ts';
import { SharedService } from '../../core/shared-service.ts';
import type { FieldLabels } from '../search/field-labels.ts';
import { DisplayViewsComponent } from './display-views.component.ts';
import { PageActionsComponent } from './page-actions.component.ts';
import { PageDependencyMenuComponent } from './page-dependency-menu.component.ts';
import { PageFiltersComponent } from './page-filters.component.ts';
import type { HeaderItemClickEvent, PageActionItem, PageTitleItem } from './page-header-items.ts';
import { PublishedPages } from './published-pages.ts';
import { filtersOf } from './ready-filters.ts';
import { SearchbarComponent } from './searchbar.component.ts';
import { titleParts } from './title-parts.ts';

/** Before a list's name it has a text of its own, which languages leave empty where it would have to agree with that name. */
const ALL = 'COMMON_FIELDS.ALL';

/** A page's title line and its actions. It only emits what was used; the page acts on it. */
@Component({
  selector: 'app-pageheader',
  imports: [
    DisplayViewsComponent,
    MatButtonModule,
    PageActionsComponent,
    PageDependencyMenuComponent,
    PageFiltersComponent,
    SearchbarComponent,
    TranslatePipe,
  ],
  templateUrl: './page-header.component.html',
  styleUrl: './page-header.component.scss',
})
export class PageheaderComponent {
  readonly pageName = input<PageKind>();
  readonly pageTitle = input<readonly PageTitleItem[]>();
  readonly selectedMenuId = input<string | number>('');
  readonly selectedSubMenuId = input<string | number>('');
  readonly showPageHeaderItems = input(false, { transform: booleanAttribute });
  readonly showDependencySubMenu = input(false, { transform: booleanAttribute });
  /** The page shows the record's name itself, larger than this line. */
  readonly isNamedBelow = input(false, { transform: booleanAttribute });
  readonly defaultView = input('');
  readonly isFabDisplay = input(false, { transform: booleanAttribute });
  readonly pageActionsList = input<readonly PageActionItem[]>([]);
  /** Off for a list that the server doesn't narrow. */
  readonly showFilters = input(true);
  readonly fieldLabels = input<FieldLabels>({});
  readonly isEditActionEnable = input(false, { transform: booleanAttribute });
  readonly showBack = input(true);
  /** The page's own way back, in place of the usual one. */
  readonly back = input<() => void>();
  readonly editClicked = output<void>();
  readonly headerItemClick = output<HeaderItemClickEvent>();

  readonly #navigation = inject(PageNavigation);
  readonly #rights = inject(RightsService);
  readonly #shared = inject(SharedService);
  readonly #pages = inject(PublishedPages);

  /** A title keeps the sub-menu's name that was current when the page set it. */
  protected readonly title = computed(() => {
    const name = this.#shared.getSubMenuDisplayName();
    const shown = ({ key = '', value, showSubMenuDisplayName }: PageTitleItem) => {
      const text = (showSubMenuDisplayName && name) || value;
      return { text: text || (key === ALL ? 'PAGE_HEADER.ALL' : key), isKey: !text };
    };
    const { parents, children } = titleParts(this.pageTitle() ?? []);
    const longest = Math.max(
      ...(parents[1]?.value ?? '').split(/[\s-]/).map((word) => word.replace(/\p{M}/gu, '').length),
    );
    return { parents: parents.map(shown), children: children.map(shown), letters: longest || 1 };
  });

  readonly #settings = resource({
    params: () => (this.showPageHeaderItems() ? this.pageName() : undefined),
    loader: ({ params }) => this.#pages.of(params),
  });
  /** Which buttons stand beside the search isn't known yet. */
  protected readonly isUnsettled = computed(() => this.#settings.isLoading());
  protected readonly selectedPageObj = computed(() => (this.#settings.hasValue() ? this.#settings.value() : undefined));
  protected readonly addFilters = computed(() => {
    const [name, page] = [this.pageName(), this.selectedPageObj()];
    return name && page && this.showFilters() && this.#rights.can(name, 'FILTERS') ? filtersOf(page) : [];
  });

  protected readonly searchbar = viewChild(SearchbarComponent);
  readonly filters = viewChild(PageFiltersComponent);

  /** Empties the search box and the advanced search, for a page that has dropped them. */
  clearSearch(): void {
    this.searchbar()?.clear();
    this.filters()?.asked.set({});
  }

  protected onBackButtonClick(): void {
    const back = this.back();
    if (back) back();
    else void this.#navigation.returnOr(session.landingPage ?? '/');
  }
  protected report(type: HeaderItemClickEvent['type'], event: unknown): void {
    this.headerItemClick.emit({ type, event });
  }
}
