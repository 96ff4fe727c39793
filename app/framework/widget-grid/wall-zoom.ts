/** How much a wall's grid of widgets can grow, or must shrink, to fit the room below its title. All in pixels. */
export function wallZoom(
  wall: HTMLElement,
  room: { readonly width: number; readonly height: number },
  title = 0,
): number {
  const grid = wall.querySelector<HTMLElement>('.grid-stack');
  if (!grid) return 1;
  return Math.min(room.width / parseFloat(getComputedStyle(grid).minWidth), room.height / (grid.offsetHeight + title));
}
