import { DestroyRef, inject, Injectable, signal } from '@angular/core';

/** Scroll deltas below this are ignored as jitter. */
const DELTA = 5;
/** The header's height: the bars stay until the page is scrolled past it. */
const NAVBAR_HEIGHT = 56;

/**
 * Hides the phone's bars on scrolling down, and shows them on scrolling up. They stay where buttons stand above them:
 * those would slide away from under the pointer that presses them.
 */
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
    const isBelowButtons = !!document.querySelector('main .above-tabs');
    this.isAway.set(top > this.#lastScrollTop && top > NAVBAR_HEIGHT && !isAtEnd && !isBelowButtons);
    this.#lastScrollTop = top;
  }
}
