import { Injectable, signal } from '@angular/core';
import { auditTime, filter, fromEvent, merge, type Observable, Subject } from 'rxjs';

/** Up to this width the app has its phone frame. */
const PHONE_FRAME = '(max-width: 1024px)';
/** There, tables that don't fit become phone lists. */
const TABLET = `${PHONE_FRAME}, (pointer: coarse) and (max-width: 1366px)`;
/** Up to this width lists are phone lists and forms are phone forms. */
const PHONE_WINDOW = '(max-width: 767px)';

/** The window's size class, and the target of the phone header's search. */
@Injectable({ providedIn: 'root' })
export class Screen {
  readonly #phoneWindow = matchMedia(PHONE_WINDOW);
  readonly #phoneFrame = matchMedia(PHONE_FRAME);
  readonly #tablet = matchMedia(TABLET);
  readonly phoneWindow = signal(this.#phoneWindow.matches);
  readonly phoneFrame = signal(this.#phoneFrame.matches);
  readonly tablet = signal(this.#tablet.matches);
  readonly width = signal(innerWidth);
  /** The page whose list the phone header searches. */
  readonly searchedPage = signal('');
  readonly mobileGlobalSearch = new Subject<string>();
  tabActive = !document.hidden;
  /** Emits when the person turns to this window again: others may have changed what it shows. */
  readonly turnedTo: Observable<unknown> = merge(
    fromEvent(window, 'focus'),
    fromEvent(document, 'visibilitychange'),
  ).pipe(
    auditTime(100),
    filter(() => !document.hidden),
  );

  constructor() {
    this.#phoneWindow.addEventListener('change', ({ matches }) => this.phoneWindow.set(matches));
    this.#phoneFrame.addEventListener('change', ({ matches }) => this.phoneFrame.set(matches));
    this.#tablet.addEventListener('change', ({ matches }) => this.tablet.set(matches));
    addEventListener('resize', () => this.width.set(innerWidth));
    document.addEventListener('visibilitychange', () => (this.tabActive = !document.hidden));
  }

  isMobileWindow(): boolean {
    return this.phoneWindow();
  }
  searchPage(url: string): void {
    this.searchedPage.set(url);
  }
}
