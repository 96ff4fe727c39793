/** Whoever sees a picture needs four bytes for each of these, however small the file is. Photos have up to 108 million. */
const MOST_PIXELS = 150_000_000;
/** Of a drawing: each opening and closing mark counts. */
const MOST_MARKS = 100_000;

/** The frame header stands behind any number of segments that tell their length. */
function jpegSize(data: Buffer): [number, number] | undefined {
  for (let at = 2; at + 9 <= data.length && data[at] === 0xff; at += 2 + data.readUInt16BE(at + 2)) {
    const mark = data[at + 1]!;
    const isFrame = mark >= 0xc0 && mark <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(mark);
    if (isFrame) return [data.readUInt16BE(at + 7), data.readUInt16BE(at + 5)];
  }
  return undefined;
}

function webpSize(data: Buffer): [number, number] {
  const kind = data.toString('latin1', 12, 16);
  if (kind === 'VP8X') return [data.readUIntLE(24, 3) + 1, data.readUIntLE(27, 3) + 1];
  if (kind !== 'VP8L') return [data.readUInt16LE(26) & 0x3fff, data.readUInt16LE(28) & 0x3fff];
  const packed = data.readUInt32LE(21);
  return [(packed & 0x3fff) + 1, ((packed >>> 14) & 0x3fff) + 1];
}

/** These name the sizes of a picture, its tiles and its thumbnails in boxes of their own. */
function largestBox(data: Buffer): [number, number] {
  let largest: [number, number] = [0, 0];
  for (let at = data.indexOf('ispe'); at >= 0 && at + 16 <= data.length; at = data.indexOf('ispe', at + 4)) {
    const [width, height] = [data.readUInt32BE(at + 8), data.readUInt32BE(at + 12)];
    if (width * height > largest[0] * largest[1]) largest = [width, height];
  }
  return largest;
}

const SIZES: Readonly<Record<string, (data: Buffer) => [number, number] | undefined>> = {
  png: (data) => [data.readUInt32BE(16), data.readUInt32BE(20)],
  gif: (data) => [data.readUInt16LE(6), data.readUInt16LE(8)],
  bmp: (data) => [Math.abs(data.readInt32LE(18)), Math.abs(data.readInt32LE(22))],
  jpg: jpegSize,
  webp: webpSize,
  avif: largestBox,
  heic: largestBox,
};

/** Whether the devices of all who see a picture would be busy with it for long. */
export function hasTooManyPixels(extension: string, start: Buffer): boolean {
  // The shortest headers are longer than what is cut off here.
  const size = start.length < 32 ? undefined : SIZES[extension]?.(start);
  return !!size && size[0] * size[1] > MOST_PIXELS;
}

export function hasTooManyMarks(drawing: Buffer): boolean {
  let marks = 0;
  for (let at = drawing.indexOf('<'); at >= 0 && marks <= MOST_MARKS; at = drawing.indexOf('<', at + 1)) marks++;
  return marks > MOST_MARKS;
}
