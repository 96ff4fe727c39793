import { Injectable, signal } from '@angular/core';
import { Subject } from 'rxjs';

/** Up to this width the app has its phone frame. */
const PHONE_FRAME = '(max-width: 1024px)';
/** Up to this width lists are phone lists and forms are phone forms. */
const PHONE_WINDOW = '(max-width: 767px)';

/** The window's size class, and the target of the phone header's search. */
@Injectable({ providedIn: 'root' })
export class Screen {
  readonly #phoneWindow = matchMedia(PHONE_WINDOW);
  readonly #phoneFrame = matchMedia(PHONE_FRAME);
  readonly phoneWindow = signal(this.#phoneWindow.matches);
  readonly phoneFrame = signal(this.#phoneFrame.matches);
  /** The page whose list the phone header searches. */
  readonly searchedPage = signal('');
  readonly mobileGlobalSearch = new Subject<string>();
  tabActive = !document.hidden;

  constructor() {
    this.#phoneWindow.addEventListener('change', ({ matches }) => this.phoneWindow.set(matches));
    this.#phoneFrame.addEventListener('change', ({ matches }) => this.phoneFrame.set(matches));
    document.addEventListener('visibilitychange', () => (this.tabActive = !document.hidden));
  }

  isMobileWindow(): boolean {
    return this.phoneWindow();
  }
  searchPage(url: string): void {
    this.searchedPage.set(url);
  }
}
