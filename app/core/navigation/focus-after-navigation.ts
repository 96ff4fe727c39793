import { afterNextRender, inject, Injector } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { distinctUntilChanged, filter, map, skip } from 'rxjs';

/** Moves the focus to the content of each new page, unless the page or a dialog has taken it already. */
export function focusAfterNavigation(): void {
  const injector = inject(Injector);
  const focusContent = () => {
    if (!document.activeElement?.closest('main, .cdk-overlay-container'))
      document.querySelector('main')?.focus({ preventScroll: true });
  };
  inject(Router)
    .events.pipe(
      filter((event) => event instanceof NavigationEnd),
      map(({ urlAfterRedirects }) => urlAfterRedirects.split(/[?#]/)[0]),
      distinctUntilChanged(),
      // The first page is loaded by the browser, which starts at the top of the document.
      skip(1),
      takeUntilDestroyed(),
    )
    .subscribe(() => afterNextRender(focusContent, { injector }));
}
