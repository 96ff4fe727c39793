import { inject, Injectable } from '@angular/core';
import type {
  ActivatedRouteSnapshot,
  CanActivateChildFn,
  DetachedRouteHandle,
  RouteReuseStrategy,
} from '@angular/router';

/** Cached pages are detached without lifecycle hooks; those with timers or subscriptions implement this. */
export interface KeptPage {
  left?(): void;
  entered?(): void;
  /** Reads what was changed from here since it was left. It is shown after that, unless that takes long. */
  renew?(): Promise<unknown> | undefined;
  /** Its data has changed: it reads again when it is entered. Pages without this are dropped, and open anew. */
  outdated?(): void;
}

type Handle = DetachedRouteHandle & {
  componentRef?: { instance: KeptPage; location?: { nativeElement: HTMLElement }; destroy(): void };
};

/** As long as people wait for a page without pressing again. */
const SOON_MS = 700;

/** The pointer never leaves a button that is detached below it, so its tooltip would stay on the next page. */
function hideTooltips({ componentRef }: Handle): void {
  for (const button of componentRef?.location?.nativeElement.querySelectorAll('.mat-mdc-tooltip-trigger') ?? [])
    button.dispatchEvent(new MouseEvent('mouseleave'));
}

const segments = (route: ActivatedRouteSnapshot) => route.url.map((segment) => segment.path).join('/');

/** The full route path, with "////" before the paths of child routes. */
export function routeKey(route: ActivatedRouteSnapshot): string {
  const path = route.pathFromRoot.map(segments).join('/');
  const below: string[] = [];
  for (let child = route.firstChild; child; child = child.firstChild) below.push(segments(child));
  return `${path}////${below.join('/')}`;
}

/**
 * Caches pages whose route data has `keep: true` (lists and feeds). Entries are evicted by a substring of their key.
 */
@Injectable({ providedIn: 'root' })
export class AppRouteReuseStrategy implements RouteReuseStrategy {
  readonly #pages = new Map<string, Handle>();

  shouldDetach(route: ActivatedRouteSnapshot): boolean {
    return route.data['keep'] === true && route.component !== null;
  }

  /** The router stores nothing in a page's place when it attaches the page again. */
  store(route: ActivatedRouteSnapshot, handle: DetachedRouteHandle | null): void {
    const key = routeKey(route);
    if (!handle) {
      const page = this.#pages.get(key)?.componentRef?.instance;
      this.#pages.delete(key);
      queueMicrotask(() => page?.entered?.());
      return;
    }
    (handle as Handle).componentRef?.instance.left?.();
    hideTooltips(handle as Handle);
    this.#pages.set(key, handle as Handle);
  }

  shouldAttach(route: ActivatedRouteSnapshot): boolean {
    return this.#pages.has(routeKey(route));
  }

  retrieve(route: ActivatedRouteSnapshot): DetachedRouteHandle | null {
    return this.#pages.get(routeKey(route)) ?? null;
  }

  async renew(route: ActivatedRouteSnapshot): Promise<void> {
    const renewal = this.#pages.get(routeKey(route))?.componentRef?.instance.renew?.();
    if (renewal) await Promise.race([renewal, new Promise((resolve) => setTimeout(resolve, SOON_MS))]);
  }

  /** The same record's page stays; another record of the same kind gets a page of its own. */
  shouldReuseRoute(future: ActivatedRouteSnapshot, current: ActivatedRouteSnapshot): boolean {
    if (future.routeConfig !== current.routeConfig) return false;
    return (
      future.routeConfig?.children !== undefined ||
      future.routeConfig?.loadChildren !== undefined ||
      segments(future) === segments(current)
    );
  }

  /** A module's data has changed. */
  clearModuleRouteCache(text: string): void {
    for (const [key, { componentRef }] of this.#pages) if (key.includes(text)) componentRef?.instance.outdated?.();
    this.#drop((key, page) => key.includes(text) && !page?.outdated);
  }
  clearAllRoutesCache(): void {
    this.#drop(() => true);
  }
  clearModuleRoutesCacheExceptToBeCachedRoute(text: string, kept: string): void {
    this.#drop((key) => key.includes(text) && !key.includes(kept));
  }

  #drop(which: (key: string, page?: KeptPage) => boolean): void {
    for (const [key, handle] of this.#pages)
      if (which(key, handle.componentRef?.instance)) {
        this.#pages.delete(key);
        handle.componentRef?.destroy();
      }
  }
}

/** Route guard: nobody comes back to a list that still shows what they have just deleted or changed. */
export const renewKept: CanActivateChildFn = async (route) => {
  await inject(AppRouteReuseStrategy).renew(route);
  return true;
};
