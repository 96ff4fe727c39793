/*
 * Finds the menu entry of the current page, gathers the entries below it that the role may see,
 * and adds one for the record's activities. The result feeds the strip of links and an output,
 * while the entries without the activities also go into the shared `PagesBelowTitle`. A click on a
 * link and a choice handed in as an input both end in `onActionClicked`, which builds path and
 * query the same way as the links' addresses.
 */
import { Location } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  effect,
  inject,
  input,
  output,
  resource,
  untracked,
} from '@angular/core';
import { ActivatedRoute, type Params, Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import type { SubmenuItem } from '../../../domain/admin/config/menu.ts';
import { menuRules, visibleEntries } from '../../../domain/admin/config/menu-rules.ts';
import { entryOfPage, isSameEntry, recordPath } from '../../../domain/admin/config/record-pages.ts';
import { activitiesPath, activityHost } from '../../../domain/crm/activities/activity-hosts.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { Screen } from '../../core/screen.ts';
import { session } from '../../core/session/session.ts';
import { SharedService } from '../../core/shared-service.ts';
import { PagesBelowTitle } from './pages-below-title.ts';
import { PublishedPages } from './published-pages.ts';

type Id = string | number;

/** An entry that was chosen for one record of a list. */
export interface DependencyChoice {
  readonly entry: SubmenuItem;
  readonly recordId: Id;
}

/** The pages about one record: those menu entries that stand below the entry of the record's list, and its activities. */
@Component({
  selector: 'app-page-dependency-menu',
  imports: [TranslatePipe],
  template: `
    @if (!hideHtmlDisplay() && entries().length) {
      <nav class="strip" [attr.aria-label]="'PAGE_HEADER.RELATED_PAGES' | translate">
        @for (entry of entries(); track entry.submenu_id) {
          <a [href]="address(entry)" (click)="follow($event, entry)">
            <i class="fas fa-{{ entry.icon_name }}" aria-hidden="true"></i>
            {{ entry.submenu_display_name | translate }}
          </a>
        }
      </nav>
    }
  `,
  styleUrl: './page-dependency-menu.component.scss',
})
export class PageDependencyMenuComponent {
  readonly selectedMenuId = input<Id>('');
  readonly selectedSubMenuId = input<Id>('');
  readonly pageName = input('');
  /** Each new choice opens its page. */
  readonly dependencyClickedItem = input<DependencyChoice>();
  /**
   * Also keeps the entries out of the shared list. The output and `dependencyClickedItem` go on
   * working.
   */
  readonly hideHtmlDisplay = input(false, { transform: booleanAttribute });
  readonly dependencySubMenusList = output<readonly SubmenuItem[]>();

  readonly #route = inject(ActivatedRoute);
  readonly #router = inject(Router);
  readonly #location = inject(Location);
  readonly #navigation = inject(PageNavigation);
  readonly #rights = inject(RightsService);
  readonly #shared = inject(SharedService);
  readonly #screen = inject(Screen);
  readonly #pages = inject(PublishedPages);

  /**
   * Without a place there are no entries below and no activities are looked up.
   */
  readonly #place = computed(() => {
    const menus = session.menus;
    return entryOfPage(menus, this.selectedMenuId(), this.selectedSubMenuId(), this.pageName());
  });
  /**
   * While `params` gives undefined, the loader doesn't run and there is no value. So without a
   * place, or without the right to view activities, the published pages aren't read for this.
   */
  readonly #activityHost = resource({
    params: () => {
      const place = this.#place();
      if (!place || !this.#rights.can('ACTIVITIES', 'VIEW')) return undefined;
      return { page: this.pageName(), isBelowRecord: !!place.entry.parent_submenu_id };
    },
    loader: async ({ params }) => activityHost(await this.#pages.all(), params.page, params.isBelowRecord),
  });
  /**
   * The activities come last and may join later than the rest, as their host is loaded. The output
   * then emits a second time.
   */
  protected readonly entries = computed(() => [...this.#entriesBelow(), ...this.#activitiesEntry()]);
  readonly #entriesBelow = computed(() => {
    const place = this.#place();
    if (!place) return [];
    const visible = visibleEntries(place.menu, this.#screen.phoneFrame() ? menuRules.phone : menuRules.web, {
      path: (path, page) => this.#rights.getRoleFlagFromJson(path, page),
      entry: (menuId, submenuId) => this.#rights.getRoleBasedMenuFlagFromJson(menuId, submenuId),
    });
    // Direct children only; an entry below one of these is left out.
    return visible.filter((entry) => isSameEntry(entry.parent_submenu_id, place.entry.submenu_id));
  });

  constructor() {
    effect(() => this.dependencySubMenusList.emit(this.entries()));
    const below = inject(PagesBelowTitle).entries;
    // The cleanup runs before the next round and when the component goes. It empties the shared
    // list only if that still holds this very array, so a header that goes late can't wipe what
    // the next page's header has set.
    effect((onCleanup) => {
      const entries = this.#entriesBelow();
      if (this.hideHtmlDisplay()) return;
      below.set(entries);
      onCleanup(() => below.update((shown) => (shown === entries ? [] : shown)));
    });
    // `onActionClicked` reads further signals, such as the selected menu. Untracked, a change of
    // those doesn't open the page again. To choose the same entry twice, the parent must hand in a
    // new object, since an unchanged reference doesn't wake the effect.
    effect(() => {
      const choice = this.dependencyClickedItem();
      if (choice) untracked(() => void this.onActionClicked(choice.entry, choice.recordId));
    });
  }

  /** Opens the entry for the given record, or for the one that the page shows. */
  async onActionClicked(entry: SubmenuItem, recordId?: Id): Promise<void> {
    // The page header reads this name for its title, so it is set before the page changes.
    this.#shared.setSubMenuDisplayName(entry.submenu_display_name);
    await this.#navigation.redirectToUrl(this.#path(entry, recordId).split('/'), true, false, this.#query(entry));
  }

  /**
   * A full address with the base path, so that opening in a new tab leads to the same place as a
   * plain click.
   */
  protected address(entry: SubmenuItem): string {
    const tree = this.#router.createUrlTree(this.#path(entry).split('/'), { queryParams: this.#query(entry) });
    return this.#location.prepareExternalUrl(this.#router.serializeUrl(tree));
  }
  /** Leaves it to the browser to open the page beside this one. */
  protected follow(event: MouseEvent, entry: SubmenuItem): void {
    if (event.ctrlKey || event.metaKey || event.shiftKey) return;
    // Otherwise the browser would follow the `href` itself and load the whole application anew.
    event.preventDefault();
    void this.onActionClicked(entry);
  }

  /** The entry of all activities, narrowed to the record. */
  #activitiesEntry(): SubmenuItem[] {
    // `hasValue` comes first because reading the value of a failed resource throws.
    const host = this.#activityHost.hasValue() && this.#activityHost.value();
    const menus = host ? session.menus : [];
    const entry = entryOfPage(menus, '', '', 'ACTIVITIES')?.entry;
    // A copy, so the entry in the session's menus stays as it is. The 0 also goes into the query
    // as `selectedSubMenuId`.
    return host && entry ? [{ ...entry, submenu_id: 0, navigation_path: activitiesPath(host, 'id') }] : [];
  }
  #path(entry: SubmenuItem, recordId?: Id): string {
    // A record handed in wins over the route's `id`, and that over `parentId`: with no record and
    // only a `parentId` of "17", the path is built for 17.
    const { id, parentId } = this.#route.snapshot.params;
    return recordPath(entry.navigation_path, Number.parseInt(String(recordId ?? id ?? parentId), 10));
  }
  #query(entry: SubmenuItem): Params {
    return {
      default_view: entry.default_view,
      selectedMenuId: this.selectedMenuId() || this.#place()?.menu._id,
      selectedSubMenuId: entry.submenu_id,
    };
  }
}
