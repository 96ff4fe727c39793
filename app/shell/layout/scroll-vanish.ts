import { DestroyRef, inject, Injectable, signal } from '@angular/core';

/** So little is a trembling finger. */
const DELTA = 5;
/** The height of the bar that leaves: nothing moves before it is scrolled past. */
const NAVBAR_HEIGHT = 56;

/** Makes room on phones: the bars leave while the person reads on, and come back on the way up. */
@Injectable()
export class ScrollVanish {
  readonly isAway = signal(false);
  #lastScrollTop = 0;

  constructor() {
    const follow = () => this.#follow(Math.max(0, window.scrollY));
    window.addEventListener('scroll', follow, { passive: true });
    inject(DestroyRef).onDestroy(() => window.removeEventListener('scroll', follow));
  }

  #follow(top: number): void {
    if (Math.abs(top - this.#lastScrollTop) <= DELTA) return;
    const isAtEnd = top + window.innerHeight >= document.documentElement.scrollHeight - DELTA;
    this.isAway.set(top > this.#lastScrollTop && top > NAVBAR_HEIGHT && !isAtEnd);
    this.#lastScrollTop = top;
  }
}
