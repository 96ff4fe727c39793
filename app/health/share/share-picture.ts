/** What the card says; pictures that are missing leave their place empty. */
export interface ShareCard {
  readonly eventName: string;
  readonly loginUsername: string;
  readonly date: string;
  /** A figure, and what stands below it. */
  readonly counts: readonly Tile[];
  readonly metrics: readonly Tile[];
  readonly shareLogo?: CanvasImageSource;
  readonly profileImage?: CanvasImageSource;
  /**
   * Any CSS colour that a canvas accepts; it fills the whole card beneath the dark shade.
   */
  readonly colour: string;
}
export type Tile = readonly [figure: string, label: string];

const [WIDTH, HEIGHT, MARGIN, GAP] = [1080, 1350, 72, 28];
const FONT = '"Open Sans Variable", "Open Sans", sans-serif';
const WHITE = '#fff';

function write(
  pen: CanvasRenderingContext2D,
  text: string,
  y: number,
  size: number,
  weight = 600,
  x = WIDTH / 2,
  room = WIDTH - 2 * MARGIN,
) {
  pen.font = `${weight} ${size}px ${FONT}`;
  // The last argument is a maximum width: a longer text is condensed to fit instead of running
  // over the edge.
  pen.fillText(text, x, y, room);
}

function drawTiles(pen: CanvasRenderingContext2D, tiles: readonly Tile[], top: number, height: number) {
  // Tiles share the room between the margins equally. Three get (1080 - 144 - 56) / 3, about 293
  // pixels, and two get (1080 - 144 - 28) / 2 = 454.
  const width = (WIDTH - 2 * MARGIN - (tiles.length - 1) * GAP) / tiles.length;
  for (const [i, [figure, label]] of tiles.entries()) {
    const left = MARGIN + i * (width + GAP);
    pen.fillStyle = 'rgb(255 255 255 / 14%)';
    pen.beginPath();
    pen.roundRect(left, top, width, height, 28);
    pen.fill();
    pen.fillStyle = WHITE;
    // The y values are baselines: in a tile 240 high at 690, the figure stands at 690 + 124.8 =
    // 814.8.
    write(pen, figure, top + height * 0.52, 88, 700, left + width / 2, width - GAP);
    write(pen, label, top + height * 0.82, 34, 400, left + width / 2, width - GAP);
  }
}

/** Drawn whole into a square, without being stretched. */
function drawInto(
  pen: CanvasRenderingContext2D,
  image: CanvasImageSource,
  x: number,
  y: number,
  side: number,
  fills: boolean,
) {
  const { naturalWidth: w, naturalHeight: h } = image as HTMLImageElement;
  // Filling takes the larger scale, so the square is covered and the excess must be clipped by the
  // caller; otherwise the smaller one keeps all of it inside. A 300 by 100 logo in a side of 150
  // is scaled by 0.5 to 150 by 50 and moved down 50. An image without a natural size counts as a
  // square of that side.
  const scale = (fills ? Math.max : Math.min)(side / (w || side), side / (h || side));
  const [width, height] = [(w || side) * scale, (h || side) * scale];
  pen.drawImage(image, x + (side - width) / 2, y + (side - height) / 2, width, height);
}

/** The card as a PNG picture, in the shape that phones show whole. */
export async function drawShareCard(card: ShareCard): Promise<Blob> {
  const canvas = Object.assign(document.createElement('canvas'), { width: WIDTH, height: HEIGHT });
  const pen = canvas.getContext('2d')!;
  pen.fillStyle = card.colour;
  pen.fillRect(0, 0, WIDTH, HEIGHT);
  // White texts stay readable on any theme's colour.
  const shade = pen.createLinearGradient(0, 0, WIDTH, HEIGHT);
  shade.addColorStop(0, 'rgb(0 0 0 / 56%)');
  shade.addColorStop(1, 'rgb(0 0 0 / 78%)');
  pen.fillStyle = shade;
  pen.fillRect(0, 0, WIDTH, HEIGHT);

  pen.fillStyle = WHITE;
  pen.textAlign = 'center';
  if (card.shareLogo) drawInto(pen, card.shareLogo, (WIDTH - 150) / 2, 60, 150, false);
  // Without a logo the name moves up into the free place.
  write(pen, card.eventName, card.shareLogo ? 280 : 190, 54, 700);
  if (card.profileImage) {
    // The clip would cut off all that is drawn later, so it is undone by restore(). Circle and
    // square cover the same place, from 330 to 550 down.
    pen.save();
    pen.beginPath();
    pen.arc(WIDTH / 2, 440, 110, 0, 2 * Math.PI);
    pen.clip();
    drawInto(pen, card.profileImage, WIDTH / 2 - 110, 330, 220, true);
    pen.restore();
  }
  write(pen, card.loginUsername, 622, 46);
  drawTiles(pen, card.counts, 690, 240);
  // Starts at 958 and ends at 1198, which leaves room for the date at 1280.
  drawTiles(pen, card.metrics, 690 + 240 + GAP, 240);
  // An empty date stays empty, so no lone "@" is drawn.
  write(pen, card.date && `@ ${card.date}`, 1280, 36, 400);
  // toBlob reports failure by passing null, which becomes a rejection that the awaiting caller can
  // catch.
  return new Promise((resolve, reject) =>
    canvas.toBlob((picture) => (picture ? resolve(picture) : reject(new Error('The picture was not drawn')))),
  );
}
