import { Directive, output } from '@angular/core';
import type { Pan } from '../../../domain/health/boards/card-throw.ts';

export interface PanEvent extends Pan {
  /** Where the finger is in the window. */
  readonly center: { readonly x: number; readonly y: number };
}

/** Shorter moves belong to a tap. */
const TAP_SLOP = 8;
/** The speed is that of the last moment, so a finger that rests before it lets go throws nothing. */
const SPEED_MS = 60;

/** Sideways drags by finger or mouse. Up and down, a finger scrolls the page. */
@Directive({
  selector: '[appPan]',
  host: {
    style: 'touch-action: pan-y',
    '(pointerdown)': 'start($event)',
    '(pointermove)': 'move($event)',
    '(pointerup)': 'end($event)',
    '(pointercancel)': 'end($event)',
    '(click)': 'keepFromClick($event)',
    '(dragstart)': '$event.preventDefault()',
  },
})
export class PanGesture {
  readonly pan = output<PanEvent>();
  readonly panEnd = output<PanEvent>();
  #track: PointerEvent[] = [];
  #isPanning = false;

  protected start(event: PointerEvent): void {
    if (!event.isPrimary || event.button) return;
    this.#track = [event];
    this.#isPanning = false;
  }

  protected move(event: PointerEvent): void {
    const [first] = this.#track;
    if (event.pointerId !== first?.pointerId) return;
    this.#track.push(event);
    if (!this.#isPanning && Math.abs(event.clientX - first.clientX) < TAP_SLOP) return;
    this.#isPanning = true;
    (event.currentTarget as Element).setPointerCapture(event.pointerId);
    this.pan.emit(this.#panTo(event));
  }

  protected end(event: PointerEvent): void {
    if (event.pointerId !== this.#track[0]?.pointerId) return;
    // A canceled pointer reports no position.
    if (this.#isPanning) this.panEnd.emit(this.#panTo(event.type === 'pointerup' ? event : this.#track.at(-1)!));
    this.#track = [];
    // The browser ends a drag with a click, at once.
    setTimeout(() => (this.#isPanning = false));
  }

  protected keepFromClick(event: Event): void {
    if (this.#isPanning) event.stopImmediatePropagation();
  }

  #panTo(event: PointerEvent): PanEvent {
    const first = this.#track[0]!;
    const since = this.#track.find(({ timeStamp }) => event.timeStamp - timeStamp <= SPEED_MS) ?? event;
    const ms = event.timeStamp - since.timeStamp || 1;
    return {
      deltaX: event.clientX - first.clientX,
      deltaY: event.clientY - first.clientY,
      velocityX: (event.clientX - since.clientX) / ms,
      velocityY: (event.clientY - since.clientY) / ms,
      center: { x: event.clientX, y: event.clientY },
    };
  }
}
