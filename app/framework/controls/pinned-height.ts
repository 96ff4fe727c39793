/** In pixels, between an open list and the buttons below it. */
const GAP = 8;

/** How much of the window's lower end is taken by the buttons of a control's form, if they are pinned there. */
export function pinnedHeight(control: HTMLElement): number {
  const buttons = control.closest('form')?.querySelector('.above-tabs')?.getBoundingClientRect();
  const isPinned = buttons && innerHeight - buttons.bottom < buttons.height;
  return isPinned ? innerHeight - buttons.top + GAP : 0;
}
