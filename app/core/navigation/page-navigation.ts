import { ViewportScroller } from '@angular/common';
import { inject, Injectable } from '@angular/core';
import { type ActivatedRoute, type NavigationExtras, type Params, Router, Scroll } from '@angular/router';
import { asapScheduler, BehaviorSubject, filter, observeOn, take } from 'rxjs';
import type { ModuleManagerListJson } from '../configuration/configuration-service.ts';
import { PublishedFiles } from '../configuration/published-files.ts';
import { Platform } from '../platform/platform.ts';
import { session } from '../session/session.ts';
import { NavigationService } from './navigation-service.ts';
import { AppRouteReuseStrategy } from './route-reuse.ts';

export type QueryParams = Params | '';

/** What a navigation to the page before says of itself. */
export const GOING_BACK = 'going back';

/** A page's key in URLs and change events: its name in lower case without underscores. */
export const moduleKey = (pageName: string) => pageName.replaceAll('_', '').toLowerCase();

/** The last page of the file whose key occurs in the URL. */
export function moduleOf(pages: ModuleManagerListJson, url: string): string {
  const keys = Object.values(pages ?? {})
    .filter(Array.isArray)
    .flat()
    .map((page) => moduleKey(page.module.page_name));
  return keys.findLast((key) => url.includes(key)) ?? '';
}

/** Navigates, and notifies cached lists when their data has changed. */
@Injectable({ providedIn: 'root' })
export class PageNavigation {
  readonly #router = inject(Router);
  readonly #kept = inject(AppRouteReuseStrategy);
  readonly #history = inject(NavigationService);
  readonly #files = inject(PublishedFiles);
  readonly #platform = inject(Platform);
  readonly #scroller = inject(ViewportScroller);
  readonly #event = new BehaviorSubject<unknown>('');
  readonly #message = new BehaviorSubject<unknown>('');

  /** The module whose data changed last; replayed to new subscribers. */
  readonly currentEvent = this.#event.asObservable();
  readonly currentMessage = this.#message.asObservable();

  changeEvent(value: unknown): void {
    this.#event.next(value);
  }
  changeMessage(value: unknown): void {
    this.#message.next(value);
  }

  /** Drops the cached pages of the URL's module, and announces the change. */
  async clearRouteCache(url: string): Promise<string> {
    const enterprise = session.selectedEnterpriseId;
    const key = moduleOf(
      await this.#files.getDynamicJson<ModuleManagerListJson>(enterprise, 'module_manager', 'list'),
      url,
    );
    if (key) {
      this.#kept.clearModuleRouteCache(key);
      this.changeEvent(key);
    }
    return key;
  }

  async redirectToUrl(
    commands: readonly unknown[],
    clearCache = false,
    relative = false,
    queryParams: QueryParams = '',
    route?: ActivatedRoute,
  ): Promise<void> {
    if (!commands.length) return;
    if (clearCache) await this.clearRouteCache(commands.join('/'));
    const options: NavigationExtras = {
      ...(relative && { relativeTo: route }),
      ...(queryParams && { queryParams }),
    };
    await (Object.keys(options).length
      ? this.#router.navigate([...commands], options)
      : this.#router.navigate([...commands]));
  }

  async redirectToPreviousUrl(): Promise<void> {
    const previous = this.#history.getPreviousUrl();
    if (!previous) return this.#platform.exitApp();
    await this.clearRouteCache(previous);
    await this.#goBack(previous);
  }

  /** A list is there as it was left, and scrolled to the same place. */
  async #goBack(previous: string): Promise<void> {
    const [path = '', ...query] = previous.split('?');
    const queryParams = query.length ? (JSON.parse(query.join('?')) as Params) : undefined;
    const scrolled = this.#history.getPreviousScroll();
    const isThere = await (queryParams
      ? this.#router.navigate([path], { queryParams, info: GOING_BACK })
      : this.#router.navigateByUrl(path, { info: GOING_BACK }));
    if (!isThere) return;
    // The router scrolls to the top at the same event.
    this.#router.events
      .pipe(
        filter((event) => event instanceof Scroll),
        take(1),
        observeOn(asapScheduler),
      )
      .subscribe(() => this.#scroller.scrollToPosition(scrolled));
  }

  /** Goes to the previous page; after a deep link, to the parent page. What was changed has been announced by then. */
  returnOr(home: string): Promise<void> {
    const previous = this.#history.getPreviousUrl();
    return previous ? this.#goBack(previous) : this.redirectToUrl([home]);
  }

  clearAllModuleCache(): void {
    this.#kept.clearAllRoutesCache();
  }
}
