import { DestroyRef, inject } from '@angular/core';
import { startOfPage } from './focus-after-navigation.ts';

const CONTROLS = 'a[href], button, input, select, textarea, summary, [tabindex], [contenteditable="true"]';
/** Fields are no successors, as they would open a phone's keyboard. */
const SUCCESSORS = `:is(a[href], button, summary, [type=checkbox], [type=radio], [tabindex]):not(:disabled, [tabindex='-1'], textarea, [contenteditable])`;
/** What disappears may be drawn anew a moment later. */
const PATIENCE_MS = 400;
const OVERLAY = '.cdk-overlay-pane';

interface Place {
  readonly control: HTMLElement;
  readonly name: string;
  /** The elements around the control, from the inside, each with the position of the one within. */
  readonly around: readonly { readonly element: Element; readonly position: number }[];
}

const nameOf = (control: Element) => control.getAttribute('aria-label') ?? control.textContent.trim();

function placeOf(control: HTMLElement): Place {
  const around: Place['around'][number][] = [];
  for (let inner: Element = control; inner.parentElement; inner = inner.parentElement) {
    const element = inner.parentElement;
    around.push({ element, position: [...element.children].indexOf(inner) });
  }
  return { control, name: nameOf(control), around };
}

const isShown = (element: Element) => element.checkVisibility({ visibilityProperty: true });
const successorsIn = (element: Element): HTMLElement[] =>
  [element, ...element.querySelectorAll<HTMLElement>(SUCCESSORS)].filter(
    (one): one is HTMLElement => one.matches(SUCCESSORS) && isShown(one),
  );

/** In what is left around the control: the one of its name that is nearest or, if any will do, the nearest one. */
function successorOf({ name, around }: Place, anyWillDo: boolean): HTMLElement | undefined {
  const start = around.findIndex(({ element }) => element.isConnected);
  for (const { element, position } of around.slice(Math.max(start, 0))) {
    // A page that was left has taken its controls along, and the next one gets the focus by itself.
    if (element.matches('main, .cdk-overlay-container, body, :has(main)')) return undefined;
    const inner = [...element.children];
    const controls = [...inner.slice(position), ...inner.slice(0, position).reverse()].flatMap(successorsIn);
    if (controls.length) return controls.find((one) => nameOf(one) === name) ?? (anyWillDo ? controls[0] : undefined);
  }
  return undefined;
}

/** The dialog or the page's content, where no control is left. A step may have replaced the whole page. */
const regionOf = ({ around }: Place) =>
  around.map(({ element }) => element as HTMLElement).find((one) => one.isConnected && one.matches('[tabindex]')) ??
  startOfPage();

function nextOf(place: Place, anyWillDo: boolean): HTMLElement | null | undefined {
  // A closed dialog gives the focus back by itself, unless it was opened from a menu that has closed, too.
  if (isShown(place.control)) return anyWillDo ? place.control : undefined;
  return successorOf(place, anyWillDo) ?? (anyWillDo ? regionOf(place) : undefined);
}

/**
 * When the control that has the focus disappears, as a pressed button of a row can, whoever works by keyboard or with a
 * screen reader goes on from there: at the same control drawn anew, else at its successor or neighbour.
 */
export function keepFocus(): void {
  let last: Place | undefined;
  /** The control that a menu or dialog was opened from. */
  let below: Place | undefined;
  let patience: number | undefined;
  const isLost = () => !document.activeElement || document.activeElement === document.body;
  const isUsable = ({ control }: Place) => isShown(control) && !control.matches(':disabled');

  const keep = ({ target }: Event) => {
    const control = (target as Element).closest?.<HTMLElement>(CONTROLS);
    if (!control || control !== document.activeElement) return;
    last = placeOf(control);
    if (!control.closest(OVERLAY)) below = last;
  };
  /** Whoever presses beside all controls wants none of them. One that is hidden tells so only by losing the focus. */
  const leave = () =>
    queueMicrotask(() => {
      if (!last || !isLost()) return;
      if (isUsable(last)) last = below = undefined;
      else wait();
    });
  const goOn = (anyWillDo: boolean) => {
    if (!last || !isLost()) return;
    if (isShown(last.control)) return isUsable(last) ? last.control.focus({ preventScroll: true }) : undefined;
    const isOver = !last.around.some(({ element }) => element.isConnected && element.matches(OVERLAY));
    const place = isOver ? below : last;
    if (place) nextOf(place, anyWillDo)?.focus({ preventScroll: true });
  };
  const wait = () => {
    patience ??= window.setTimeout(() => {
      patience = undefined;
      if (document.querySelector('main [aria-busy="true"]')) wait();
      else goOn(true);
    }, PATIENCE_MS);
  };
  const watch = new MutationObserver(() => {
    if (!last || !isLost()) return;
    goOn(false);
    if (isLost()) wait();
  });

  const listeners = new AbortController();
  const options = { capture: true, passive: true, signal: listeners.signal };
  document.addEventListener('focusin', keep, options);
  document.addEventListener('click', keep, options);
  document.addEventListener('focusout', leave, options);
  watch.observe(document.body, { childList: true, subtree: true, attributeFilter: ['disabled'] });
  inject(DestroyRef).onDestroy(() => {
    listeners.abort();
    watch.disconnect();
    clearTimeout(patience);
  });
}
