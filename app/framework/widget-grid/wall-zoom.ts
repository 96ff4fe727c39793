/** How much a wall's grid of widgets can grow, or must shrink, to fit the room below its title. All in pixels. */
export function wallZoom(
  wall: HTMLElement,
  room: { readonly width: number; readonly height: number },
  title = 0,
): number {
  const grid = wall.querySelector<HTMLElement>('.grid-stack');
  if (!grid) return 1;
  const [columns, pitch] = ['--columns', '--pitch'].map((name) => parseFloat(grid.style.getPropertyValue(name)));
  return Math.min(room.width / (columns! * pitch!), room.height / (grid.offsetHeight + title));
}
