import { DestroyRef, inject } from '@angular/core';

/** In pixels: a pointer that moves further has left on purpose. */
const JITTER = 8;

const isWithin = (control: HTMLElement, x: number, y: number): boolean => {
  const { left, right, top, bottom } = control.getBoundingClientRect();
  return x >= left && x <= right && y >= top && y <= bottom;
};

/** Clicks in place of the browser, whose own click goes to whatever holds both ends of the press. */
function clickInstead(control: HTMLElement): void {
  const blocking = new AbortController();
  const block = (event: Event) => event.stopImmediatePropagation();
  document.addEventListener('click', block, { capture: true, signal: blocking.signal });
  setTimeout(() => {
    blocking.abort();
    control.click();
  });
}

/**
 * A press moves the focus, and the field that loses it may show or clear a message and so move the page before the
 * button is released. The press still counts for where it began.
 */
export function keepPresses(): void {
  let press: { readonly control: HTMLElement; readonly x: number; readonly y: number } | undefined;
  const began = ({ target, button, clientX: x, clientY: y }: MouseEvent) => {
    const control = button ? null : (target as Element).closest<HTMLElement>('a, button, input, label');
    press = control ? { control, x, y } : undefined;
  };
  const ended = ({ target, clientX, clientY }: MouseEvent) => {
    if (!press) return;
    const { control, x, y } = press;
    press = undefined;
    if (control.contains(target as Node) || Math.hypot(clientX - x, clientY - y) > JITTER) return;
    // What still lies there was covered meanwhile, as by the menu of a long press.
    if (!isWithin(control, clientX, clientY)) clickInstead(control);
  };
  const listeners = new AbortController();
  const options = { capture: true, signal: listeners.signal };
  document.addEventListener('mousedown', began, options);
  document.addEventListener('mouseup', ended, options);
  inject(DestroyRef).onDestroy(() => listeners.abort());
}
