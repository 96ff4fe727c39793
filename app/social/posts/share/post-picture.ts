const WIDTH = 1080;
const MARGIN = 48;
const LINE = 52;
const MOST_LINES = 8;
const FONT = '36px "Open Sans Variable", sans-serif';

function wrapped(text: string, fits: (line: string) => boolean): string[] {
  const lines: string[] = [];
  for (const paragraph of text.split('\n').filter(Boolean)) {
    lines.push('');
    for (const word of paragraph.split(' ')) {
      const longer = `${lines.at(-1)} ${word}`.trim();
      if (fits(longer) || longer === word) lines[lines.length - 1] = longer;
      else lines.push(word);
    }
  }
  return lines.length > MOST_LINES ? [...lines.slice(0, MOST_LINES - 1), `${lines[MOST_LINES - 1]}…`] : lines;
}

/** A post as one PNG picture: its author, its text and its picture. */
export async function postPicture(author: string, text: string, address: string): Promise<File> {
  const image = Object.assign(new Image(), { crossOrigin: 'anonymous', src: address });
  await image.decode();
  const canvas = document.createElement('canvas');
  const pen = canvas.getContext('2d')!;
  pen.font = FONT;
  const lines = [author, ...wrapped(text, (line) => pen.measureText(line).width <= WIDTH - 2 * MARGIN)];
  const [top, height] = [2 * MARGIN + lines.length * LINE, (WIDTH * image.naturalHeight) / image.naturalWidth];
  Object.assign(canvas, { width: WIDTH, height: top + height });
  pen.fillStyle = '#fff';
  pen.fillRect(0, 0, canvas.width, canvas.height);
  pen.fillStyle = '#1b1b1f';
  for (const [i, line] of lines.entries()) {
    pen.font = i ? FONT : `bold ${FONT}`;
    pen.fillText(line, MARGIN, MARGIN + (i + 0.75) * LINE, WIDTH - 2 * MARGIN);
  }
  pen.drawImage(image, 0, top, WIDTH, height);
  const png = await new Promise<Blob | null>((made) => canvas.toBlob(made));
  return new File([png!], 'post.png', { type: 'image/png' });
}
