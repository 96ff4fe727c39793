import { ViewportScroller } from '@angular/common';
import { inject, Injectable } from '@angular/core';
import { NavigationEnd, NavigationStart, Router } from '@angular/router';
import { filter } from 'rxjs';

interface Visit {
  readonly path: string;
  readonly query: Readonly<Record<string, string>>;
  /** How far the page was scrolled when it was left. */
  scrolled: [number, number];
}

/** The navigation history since the app started. */
@Injectable({ providedIn: 'root' })
export class NavigationService {
  readonly #router = inject(Router);
  readonly #visits: Visit[] = [];

  constructor() {
    const scroller = inject(ViewportScroller);
    this.#router.events.pipe(filter((event) => event instanceof NavigationStart)).subscribe(() => {
      const current = this.#visits.at(-1);
      if (current) current.scrolled = scroller.getScrollPosition();
    });
    this.#router.events.pipe(filter((event) => event instanceof NavigationEnd)).subscribe(({ urlAfterRedirects }) => {
      const tree = this.#router.parseUrl(urlAfterRedirects);
      const query = tree.queryParams as Record<string, string>;
      const visit: Visit = { path: urlAfterRedirects.split('?')[0]!, query, scrolled: [0, 0] };
      const [before, current] = this.#visits.slice(-2);
      if (current?.path === visit.path) this.#visits.pop();
      // Going back pops the current page, so that the next "back" leads further.
      else if (before && before !== current && before.path === visit.path) this.#visits.splice(-2);
      this.#visits.push(visit);
    });
  }

  /** The address before this one: its path, with "?" and the query parameters as JSON text when it had some. */
  getPreviousUrl(): string {
    const previous = this.#visits.at(-2);
    if (!previous) return '';
    return Object.keys(previous.query).length ? `${previous.path}?${JSON.stringify(previous.query)}` : previous.path;
  }

  getPreviousScroll(): [number, number] {
    return this.#visits.at(-2)?.scrolled ?? [0, 0];
  }

  /** The path of this page, to which callers append segments. */
  getCurrentUrl(): string {
    return this.#visits.at(-1)?.path ?? this.#router.url.split('?')[0]!;
  }
}
