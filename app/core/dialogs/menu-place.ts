import { afterNextRender, ElementRef, inject, Injectable } from '@angular/core';
import { Screen } from '../screen.ts';

const EDGE = 8;

/** Knows where the last press was, as the control itself may be gone once its menu has loaded. */
@Injectable({ providedIn: 'root' })
export class LastPress {
  place?: DOMRect;

  constructor() {
    const keep = ({ target }: Event) => {
      const control = (target as Element).closest?.('button, a, [role]') ?? (target as Element);
      if (control.getBoundingClientRect) this.place = control.getBoundingClientRect();
    };
    // A key press on a button is a click, too; a long press is none.
    for (const type of ['pointerdown', 'click'])
      document.addEventListener(type, keep, { capture: true, passive: true });
  }
}

/** Off phones, puts the menu that the component draws at the control that opened it: below, or above near the end. */
export function placeMenu(): void {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const { place } = inject(LastPress);
  if (!place || inject(Screen).phoneWindow()) return;
  afterNextRender(() => {
    const pane = host.closest<HTMLElement>('.cdk-overlay-pane')!;
    pane.classList.add('menu-at-control');
    const { width, height } = pane.getBoundingClientRect();
    const within = (start: number, size: number, room: number) => Math.max(EDGE, Math.min(start, room - size - EDGE));
    const isAtEnd = place.left + place.width / 2 > innerWidth / 2;
    const isLow = place.bottom + height + EDGE > innerHeight && place.top - height > EDGE;
    pane.style.left = `${within(isAtEnd ? place.right - width : place.left, width, innerWidth)}px`;
    pane.style.top = `${within(isLow ? place.top - height : place.bottom, height, innerHeight)}px`;
  });
}
