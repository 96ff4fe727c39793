/*
 * Draws the floor plans and the roof view as SVG strings in the units of the campus layout, with
 * the building's north-west corner at 0, 0. Both views lay their shapes over the same grounds and
 * pass through the same sheet, so they line up when swapped. A room is drawn as if its outer wall
 * were at the top, and rooms on the south side are mirrored into place. Shapes are painted in the
 * order they are joined, so a later one hides what lies under it.
 */
import { BUILDING, ENTRANCE, FLOORS, GATE, KIOSK, SHEET, spotOf, type Furniture, type Room } from './campus-layout.ts';

const WALL = '#475569';
/**
 * Also the floor colour of the lobby and the sofa corner, so that these open rooms run into the
 * corridor without an edge.
 */
const CORRIDOR = '#f8fafc';
const PAVING = '#e7e2d8';
/** Every room is this deep. */
const DEPTH = 14;

/**
 * Rounds to two decimals, and Number then drops trailing zeros: 0.30000000000000004 becomes 0.3.
 */
const short = (value: number) => Number(value.toFixed(2));
/**
 * Takes further attributes as raw text. Without a fill, a shape inherits that of the group around
 * it, which is white for furniture.
 */
const rect = (x: number, y: number, width: number, height: number, more = '') =>
  `<rect x="${short(x)}" y="${short(y)}" width="${short(width)}" height="${short(height)}" ${more}/>`;
/**
 * Rounds the centre but not the radius, which callers give as a short number.
 */
const circle = (x: number, y: number, radius: number, more = '') =>
  `<circle cx="${short(x)}" cy="${short(y)}" r="${radius}" ${more}/>`;
/**
 * Sets fill to none itself, so more must not contain a fill: an attribute given twice is invalid
 * XML. Filled outlines, such as the entrance arrow, are written out by hand.
 */
const path = (steps: string, more = '') => `<path d="${steps}" fill="none" ${more}/>`;
const piece = (x: number, y: number, width: number, height: number) => rect(x, y, width, height, 'rx=".15"');

/** Draws at even steps, centred between two ends. */
function along(from: number, to: number, step: number, draw: (at: number) => string): string {
  // The tiny addition makes up for divisions that fall just short of a whole number, as 0.3 / 0.1
  // does, which would lose the last item. If to lies below from, the count is not positive and
  // nothing is drawn.
  const count = Math.floor((to - from) / step + 1e-9) + 1;
  // Shares the leftover space between both ends. From 3.9 to 7.3 in steps of 1.1 there is room for
  // 4 rows, which start at 3.95 and end at 7.25.
  const first = (from + to - (count - 1) * step) / 2;
  return Array.from({ length: count }, (_, i) => draw(first + i * step)).join('');
}

/** By kind: the floor's colour, and the furniture in a room of that width whose outer wall is at y = 0. */
const ROOMS: Readonly<Record<Furniture, readonly [fill: string, draw: (width: number) => string]>> = {
  stairs: [
    '#e2e8f0',
    (w) =>
      rect(0.5, 0.5, w - 1, 7) +
      along(2.5, 7, 0.5, (y) => path(`M.5 ${y}H${w - 0.5}`)) +
      path(`M${w / 2} 2.5V7.5`, 'stroke-width=".2"'),
  ],
  seats: [
    '#ede9fe',
    (w) =>
      piece(2, 0.5, w - 4, 2.3) +
      along(3.9, 7.3, 1.1, (y) =>
        along(1.6, w - 1.6, 0.9, (x) => (Math.abs(x - w / 2) < 0.9 ? '' : piece(x - 0.3, y - 0.3, 0.6, 0.6))),
      ),
  ],
  shelves: [
    '#fef3c7',
    (w) =>
      along(1.6, w - 1.6, 1.8, (x) => piece(x - 0.3, 0.8, 0.6, 6.4)) +
      piece(1.2, 11, 3.4, 1.4) +
      piece(w - 4.6, 11, 3.4, 1.4),
  ],
  stalls: [
    '#cffafe',
    (w) =>
      along(1.3, w - 1.3, 1.8, (x) => rect(x - 0.9, 0.3, 1.8, 2.6) + circle(x, 1.1, 0.35)) +
      along(4.4, 7, 1.2, (y) => circle(0.8, y, 0.35) + circle(w - 0.8, y, 0.35)) +
      path(`M${w / 2} .3V7.5`, 'stroke-width=".2"'),
  ],
  court: [
    '#ffedd5',
    (w) =>
      rect(1.5, 0.9, w - 3, 7, 'fill="none"') +
      path(`M${w / 2} .9v7M1.5 3.1h3.5a1.3 1.3 0 0 1 0 2.6H1.5M${w - 1.5} 3.1h-3.5a1.3 1.3 0 0 0 0 2.6h3.5`) +
      circle(w / 2, 4.4, 1.3, 'fill="none"') +
      piece(1.5, 12.4, 6, 0.6) +
      piece(w - 7.5, 12.4, 6, 0.6),
  ],
  lobby: [
    CORRIDOR,
    (w) =>
      piece(2.2, 2.2, 1, 4.6) +
      circle(1.3, 3.4, 0.35) +
      circle(1.3, 5.6, 0.35) +
      piece(w - 1.4, 5, 0.9, 3) +
      rect(KIOSK[0] - 24 + 0.5, BUILDING.depth - KIOSK[1] - 0.5, 0.5, 1, `rx=".1" fill="${WALL}"`),
  ],
  beds: [
    '#fee2e2',
    (w) =>
      along(1.8, w - 1.8, 2.2, (x) => piece(x - 0.55, 0.6, 1.1, 2.4) + piece(x - 0.35, 0.8, 0.7, 0.4)) +
      piece(0.6, 5.4, 2.4, 1.1),
  ],
  tables: [
    '#dcfce7',
    (w) =>
      along(2.4, 6.2, 3.6, (y) =>
        along(
          2.4,
          w - 2.4,
          3.5,
          (x) =>
            [-1.1, 1.1].map((off) => circle(x + off, y, 0.27) + circle(x, y + off, 0.27)).join('') + circle(x, y, 0.7),
        ),
      ),
  ],
  benches: [
    '#dbeafe',
    (w) =>
      along(1.6, 6.4, 2.4, (y) =>
        [1, w / 2 + 0.8]
          .map(
            (x) =>
              piece(x, y - 0.5, w / 2 - 1.8, 1) + along(x + 0.7, x + w / 2 - 2.5, 1.3, (at) => circle(at, y + 1, 0.25)),
          )
          .join(''),
      ),
  ],
  desks: [
    '#e0f2fe',
    (w) =>
      piece(w / 2 - 1.1, 0.8, 2.2, 0.8) +
      along(3, 6.6, 1.7, (y) =>
        along(1.5, w - 1.5, 1.65, (x) => piece(x - 0.55, y - 0.3, 1.1, 0.6) + circle(x, y + 0.7, 0.22)),
      ),
  ],
  board: [
    '#fce7f3',
    (w) =>
      rect(w / 2 - 1, 1.5, 2, 5.4, 'rx=".8"') +
      along(2.4, 6, 1.2, (y) => circle(w / 2 - 1.6, y, 0.3) + circle(w / 2 + 1.6, y, 0.3)),
  ],
  sofas: [
    CORRIDOR,
    (w) => [3, w - 3].map((x) => piece(x - 1.5, 1, 3, 1) + circle(x, 3.4, 0.7) + piece(x - 1.5, 4.8, 3, 1)).join(''),
  ],
};

/**
 * Open rooms have no wall or door on the corridor side.
 */
const isOpen = ({ furniture }: Room) => furniture === 'lobby' || furniture === 'sofas';

/**
 * Draws floor, furniture, door and walls in the room's own coordinates, with y = 0 at the outer
 * wall and y = DEPTH at the corridor, and then moves the group into the building.
 */
function roomDrawing(room: Room, name: string): string {
  const [width, [fill, furniture]] = [room.to - room.from, ROOMS[room.furniture]];
  const isNorth = room.side === 'north';
  // The gap is half the opening. An open room takes half its width, so nothing is left of the
  // corridor wall; other rooms get an opening of 1.6.
  const [door, gap] = [width / 2, isOpen(room) ? width / 2 : 0.8];
  // One line from one side of the door round the room to the other. For a width of 8 it runs from
  // x = 3.2 along the corridor, round the outer wall and back to x = 4.8.
  const walls = `M${door - gap} ${DEPTH}H0V0H${width}V${DEPTH}H${door + gap}`;
  // The leaf and the radius of its arc are both 1.6, twice the gap, so the arc ends at the other
  // side of the opening. A different gap needs a different swing.
  const swing = isOpen(room) ? '' : path(`M${door - gap} ${DEPTH}v-1.6a1.6 1.6 0 0 1 1.6 1.6`);
  // For the south side, the flip puts the outer wall on the building's lower edge and the door
  // towards the corridor.
  const place = isNorth ? `translate(${room.from})` : `translate(${room.from} ${BUILDING.depth}) scale(1 -1)`;
  // Names are narrower than their rooms, and stand clear of the markers.
  const size = Math.min(0.95, (1.75 * (width - 1)) / name.length);
  // The name stands outside the group, since the flip would turn the text of southern rooms upside
  // down.
  return `<g transform="${place}">${rect(0, 0, width, DEPTH, `fill="${fill}"`)}
<g fill="#fff" stroke="#94a3b8" stroke-width=".07">${furniture(width)}${swing}</g>
${path(walls, `stroke="${WALL}" stroke-width=".22" stroke-linecap="square"`)}</g>
<text x="${spotOf(room)[0]}" y="${isNorth ? 12.2 : 24.6}" font-size="${short(size)}">${name}</text>`;
}

/**
 * The lawn comes first because it covers the whole sheet. The colour is used for the two gate
 * posts.
 */
function grounds(colour: string): string {
  const [x, y] = GATE;
  // A smaller, lighter disc set up and to the left gives each tree a lit side.
  const tree = (at: number, down: number) =>
    circle(at, down, 1.7, 'fill="#a7d3a0"') + circle(at - 0.4, down - 0.4, 0.9, 'fill="#bfe2b8"');
  // The fence leaves a gap of 6 around the gate, and the posts are centred on its two ends, at x -
  // 3 and x + 3.
  return [
    rect(SHEET.left, SHEET.top, SHEET.right - SHEET.left, SHEET.bottom - SHEET.top, 'rx="1.5" fill="#e4f1de"'),
    rect(-1.5, -1.5, BUILDING.width + 3, BUILDING.depth + 4.5, `rx="1" fill="${PAVING}"`),
    rect(x - 3, BUILDING.depth, 6, SHEET.bottom - BUILDING.depth, `fill="${PAVING}"`),
    circle(x, 42.5, 5, `fill="${PAVING}"`),
    along(2, 21, 6, (at) => tree(at, 40.5) + tree(at + 2, 46)),
    along(39, 58, 6, (at) => tree(at, 40.5) + tree(at - 2, 46)),
    path(`M-3 ${y}H${x - 3}M${x + 3} ${y}H63`, `stroke="${WALL}" stroke-width=".2" stroke-dasharray=".9 .3"`),
    ...[x - 3.6, x + 2.4].map((at) => rect(at, y - 0.6, 1.2, 1.2, `rx=".2" fill="${colour}"`)),
  ].join('');
}

const sheet = (drawing: string) => {
  const [width, height] = [SHEET.right - SHEET.left, SHEET.bottom - SHEET.top];
  // Each unit becomes 24 pixels. The viewBox starts at the sheet's own corner, so shapes to the
  // left of or above the building may have negative coordinates. Text without a fill takes the one
  // set here.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width * 24}" height="${height * 24}" viewBox="${SHEET.left} ${SHEET.top} ${width} ${height}" font-family="sans-serif" font-weight="600" text-anchor="middle" fill="#334155">${drawing}</svg>`;
};

/** A floor's plan, to scale. */
export function planOf(level: number, nameOf: (room: Room) => string, colour: string): string {
  const { width, depth } = BUILDING;
  // The same row of windows for the north and south walls. As y is 0 for the north wall, the test
  // for the entrance applies only to the south one, where windows less than 4 from its middle are
  // left out.
  const windows = [0, depth].map((y) =>
    along(3, width - 3, 3, (x) =>
      y && Math.abs(x - ENTRANCE[0]) < 4 ? '' : rect(x - 0.8, y - 0.12, 1.6, 0.24, 'fill="#bae6fd"'),
    ),
  );
  // Paints a corridor-coloured strip over the outer wall to open it, with an arrow below that
  // points into the building.
  const entrance =
    rect(ENTRANCE[0] - 1.6, depth - 0.3, 3.2, 0.6, `fill="${CORRIDOR}"`) +
    `<path d="M${ENTRANCE[0]} ${depth + 0.6}l.9 1.3h-1.8z" fill="${colour}"/>`;
  // The outline follows the rooms so that it covers their outer edges, and the windows and
  // entrance follow the outline because they lie on top of it.
  return sheet(
    [
      grounds(colour),
      rect(0, 0, width, depth, `fill="${CORRIDOR}"`),
      ...FLOORS[level]!.map((room) => roomDrawing(room, nameOf(room))),
      rect(0, 0, width, depth, `fill="none" stroke="${WALL}" stroke-width=".5"`),
      ...windows,
      level === 0 ? entrance : '',
    ].join('\n'),
  );
}

/** The building from above, on the same sheet as its plans. */
export function roofOf(name: string, colour: string): string {
  const { width, depth } = BUILDING;
  // The rows leave the band from y = 11 to 23 free for the name, which stands at 18.
  const panels = along(8, width - 8, 4, (x) => [4, 8, 23, 27].map((y) => rect(x - 1.6, y, 3.2, 3, 'rx=".2"')).join(''));
  // The canopy over the entrance starts at the south wall and reaches 2.2 beyond it, centred on
  // the same x as the door in the plan.
  return sheet(`${grounds(colour)}${rect(0, 0, width, depth, `fill="#e2e8f0" stroke="${WALL}" stroke-width=".5"`)}
<g fill="${colour}" opacity=".35">${panels}</g>${rect(ENTRANCE[0] - 4, depth, 8, 2.2, `fill="${colour}"`)}
<text x="${width / 2}" y="18" font-size="2.6">${name}</text>`);
}
