import { afterNextRender, inject, Injector } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { GuardsCheckEnd, NavigationEnd, Router } from '@angular/router';
import { distinctUntilChanged, filter, map, skip } from 'rxjs';

const pageNow = () => document.querySelector('main > router-outlet + *');

/** The page's heading, which screen readers say when it gets the focus, or else its content. */
export function startOfPage(): HTMLElement | null {
  const heading = document.querySelector<HTMLElement>('main h1');
  if (!heading?.checkVisibility() || !heading.textContent.trim()) return document.querySelector('main');
  heading.tabIndex = -1;
  return heading;
}

/**
 * Moves the focus to the start of each new page, unless the page or a dialog has taken it already. A kept page has it
 * where it was, so that a list goes on from the row that was opened.
 */
export function focusAfterNavigation(): void {
  const injector = inject(Injector);
  const { events } = inject(Router);
  const pressed = new WeakMap<Element, HTMLElement>();
  const focusContent = () => {
    if (document.activeElement?.closest('main > *, .cdk-overlay-container')) return;
    const page = pageNow();
    const before = page && pressed.get(page);
    const content = page?.contains(before ?? null) ? before : startOfPage();
    content?.focus({ preventScroll: true });
  };
  events.pipe(takeUntilDestroyed()).subscribe((event) => {
    const page = event instanceof GuardsCheckEnd && pageNow();
    const control = page && document.activeElement?.closest<HTMLElement>('button, a');
    if (page && control && page.contains(control)) pressed.set(page, control);
  });
  events
    .pipe(
      filter((event) => event instanceof NavigationEnd),
      map(({ urlAfterRedirects }) => urlAfterRedirects.split(/[?#]/)[0]),
      distinctUntilChanged(),
      // The first page is loaded by the browser, which starts at the top of the document.
      skip(1),
      takeUntilDestroyed(),
    )
    .subscribe(() => afterNextRender(focusContent, { injector }));
}
