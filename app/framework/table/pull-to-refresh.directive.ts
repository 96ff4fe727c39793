/*
 * Turns a downward drag at the top of a scroll area into a refresh event. A touch start notes
 * where the finger is, moves set the damped distance, and lifting the finger emits if the distance
 * is full. The distance signal also drives the host's CSS variable and classes.
 */
import { Directive, ElementRef, inject, output, signal } from '@angular/core';

const ENOUGH = 72;
/** Damping: the list moves less than the finger. */
const WEIGHT = 0.5;

/**
 * Climbs to the nearest ancestor that overflows and may scroll, ending at the document element.
 */
const scrollerOf = (element: Element | null): Element =>
  !element || element === document.body
    ? document.documentElement
    : element.scrollHeight > element.clientHeight && /auto|scroll/.test(getComputedStyle(element).overflowY)
      ? element
      : scrollerOf(element.parentElement);

/** Pull-to-refresh. */
@Directive({
  selector: '[appPullToRefresh]',
  host: {
    class: 'pull-to-refresh',
    '(touchstart)': 'start($event)',
    '(touchmove)': 'move($event)',
    '(touchend)': 'end()',
    '(touchcancel)': 'distance.set(0)',
    '[style.--pulled.px]': 'distance()',
    '[class.pulled]': 'distance() > 0',
    '[class.ready]': 'distance() >= enough',
  },
})
export class PullToRefreshDirective {
  readonly appPullToRefresh = output<void>();
  protected readonly distance = signal(0);
  protected readonly enough = ENOUGH;
  readonly #element = inject<ElementRef<Element>>(ElementRef).nativeElement;
  #from: number | undefined;

  protected start(event: TouchEvent): void {
    // Undefined marks a touch that began further down, so that move() leaves it to normal
    // scrolling.
    this.#from = scrollerOf(this.#element).scrollTop <= 0 ? event.touches[0]!.clientY : undefined;
  }
  protected move(event: TouchEvent): void {
    if (this.#from === undefined) return;
    // Upward drags give 0 and long ones stop at 72: a finger moved 100px gives 50, and 144px is
    // the least that refreshes.
    this.distance.set(Math.min(Math.max((event.touches[0]!.clientY - this.#from) * WEIGHT, 0), ENOUGH));
    // Prevent the browser's own overscroll.
    if (this.distance() && event.cancelable) event.preventDefault();
  }
  protected end(): void {
    if (this.distance() >= ENOUGH) this.appPullToRefresh.emit();
    this.distance.set(0);
  }
}
