import { DestroyRef, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Dialogs } from '../dialogs/dialogs.ts';
import { appConfig } from '../environment.ts';
import { Platform } from '../platform/platform.ts';

/** Links that people share name the server. The installed app opens its pages itself: the phone's browser knows nobody. */
export function openOwnLinks(): void {
  if (inject(Platform).isBrowserApp()) return;
  const dialogs = inject(Dialogs);
  const router = inject(Router);
  const listeners = new AbortController();
  const open = async (event: Event) => {
    const link = (event.target as Element).closest?.<HTMLAnchorElement>('a[href]');
    // In a text that is being written, a tap sets the caret.
    if (!link?.href.startsWith(appConfig.domainUrl) || link.isContentEditable) return;
    const page = link.href.slice(appConfig.domainUrl.length - 1);
    if (/^\/(api|assets)\//.test(page)) return;
    event.preventDefault();
    // A quoted message is in a dialog, which would stay over the page.
    if ((await router.navigateByUrl(page)) && link.closest('[role=dialog]')) dialogs.closeAll();
  };
  document.addEventListener('click', open, { capture: true, signal: listeners.signal });
  inject(DestroyRef).onDestroy(() => listeners.abort());
}
