import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationError, Router } from '@angular/router';
import { isMissingCode } from './missing-code.ts';

/** Where the first page's code is missing, the splash screen (`splash.js`) starts the app anew. */
export function announceInterruptedStart(): void {
  const router = inject(Router);
  router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
    if (event instanceof NavigationError && !router.navigated && isMissingCode(event.error))
      dispatchEvent(new Event('start-interrupted'));
  });
}
