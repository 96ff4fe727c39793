import { DestroyRef, inject } from '@angular/core';

interface Press {
  readonly control: HTMLElement;
  readonly x: number;
  readonly y: number;
}

/** In pixels: a pointer that moves further has left on purpose. */
const JITTER = 8;

const isWithin = (control: HTMLElement, x: number, y: number): boolean => {
  const { left, right, top, bottom } = control.getBoundingClientRect();
  return x >= left && x <= right && y >= top && y <= bottom;
};

/**
 * A press moves the focus, and the field that loses it may show or clear a message and so move the page before the
 * button is released. The browser then clicks whatever is there; here the press still counts for where it began.
 */
export function keepPresses(): void {
  let press: Press | undefined;
  const began = ({ target, isPrimary, button, clientX: x, clientY: y }: PointerEvent) => {
    const control = isPrimary && !button ? (target as Element).closest<HTMLElement>('a, button, input, label') : null;
    press = control ? { control, x, y } : undefined;
  };
  const dropped = () => (press = undefined);
  const ended = ({ target, clientX, clientY }: MouseEvent) => {
    if (!press) return;
    const { control, x, y } = press;
    press = undefined;
    if (control.contains(target as Node) || Math.hypot(clientX - x, clientY - y) > JITTER) return;
    // What still lies there was covered meanwhile, as by the menu of a long press.
    if (!isWithin(control, clientX, clientY)) control.click();
  };
  const listeners = new AbortController();
  const options = { capture: true, signal: listeners.signal };
  document.addEventListener('pointerdown', began, options);
  document.addEventListener('pointercancel', dropped, options);
  document.addEventListener('mouseup', ended, options);
  inject(DestroyRef).onDestroy(() => listeners.abort());
}
