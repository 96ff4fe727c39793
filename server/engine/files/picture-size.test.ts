/*
 * Writes made-up pictures to the disk and checks whether `refuseUnshowable` lets them pass or
 * rejects them with status 413. Pixel pictures are judged by the sides that their headers state,
 * drawings by a worker thread. The extension in a row only names the test and its file, as the
 * kind is found from the content.
 */
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { LONGEST_LOOK_MS, refuseUnshowable } from './showable-pictures.ts';

/**
 * `hasTooManyPixels` does not measure fewer than 32 bytes. The GIF header here has 13, and without
 * the added zeros its 60,000 a side would pass.
 */
const bytes = (hex: string) => Buffer.concat([Buffer.from(hex.replaceAll(' ', ''), 'hex'), Buffer.alloc(40)]);
const drawing = (elements: number) => Buffer.from(`<svg xmlns="">${'<path/>'.repeat(elements)}</svg>`);
/** Each group shows the one before ten times. */
const nested = (depth: number, show: (id: string) => string, more = '') => {
  // With a depth of 3, g3 shows g2 ten times, g2 shows g1 and g1 shows g0, which makes 1000 paths.
  // A depth of 7 makes ten million from only 70 references, so the length of the text tells
  // nothing.
  const groups = Array.from({ length: depth }, (_, i) => `<g id="g${i + 1}">${show(`g${i}`).repeat(10)}</g>`);
  return Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg">${more}<path id="g0"/>${groups.join('')}</svg>`);
};
const use = (id: string) => `<use href="#${id}"/>`;
/**
 * In base64 the inner drawing has no marks that a count over the outer text could find.
 */
const inText = (drawing: Buffer) =>
  Buffer.from(`<svg xmlns=""><image href="data:image/svg+xml;base64,${drawing.toString('base64')}"/></svg>`);
const blurred = (squares: number) =>
  Buffer.from(
    `<svg xmlns=""><filter id="f"><feGaussianBlur stdDeviation="9"/></filter>${'<rect filter="url(#f)"/>'.repeat(squares)}</svg>`,
  );
/**
 * The outline is 4000 long with its closing line. A dash of 4 and a gap of 0.5 fit in about 889
 * times, while lengths of .0001 make tens of millions. The style stands on the group, so the path
 * has to inherit it.
 */
const dashed = (dashes: string) =>
  Buffer.from(`<svg xmlns=""><g style="stroke-dasharray: ${dashes}"><path d="M0 0H1000V1000l-1000 0Z"/></g></svg>`);
const rules = Array.from({ length: 7 }, (_, i) => `.g${i} { mask: url(#g${i}) }`).join('');
/**
 * The link and the gradient refer to ids as well, but do not draw a group once more, so a drawing
 * with them must still be taken.
 */
const logo = `<style>.a { fill: url(#red) }</style><linearGradient id="red"><stop/></linearGradient><a href="#g1"/>`;

/**
 * Width and height follow it in the rows. Where it stands twice, the larger size counts: 16,000 by
 * 16,000 are 256 million pixels, above the 150 million allowed.
 */
const AVIF = '0000001c 6674797061766966 00000014 69737065 00000000';

// Headers as other programs write them, with their sides changed.
test.each([
  ['png', '4000 a side', bytes('89504e470d0a1a0a 0000000d49484452 00000fa0 00000fa0 08060000'), true],
  ['png', '50,000 a side', bytes('89504e470d0a1a0a 0000000d49484452 0000c350 0000c350 01000000'), false],
  ['gif', '60,000 a side', bytes('474946383961 60ea 60ea 800000'), false],
  ['jpg', '12,000 by 9000', bytes('ffd8 ffe0 0004 0000 ffc0 0011 08 2328 2ee0 03'), true],
  ['jpg', '50,000 a side', bytes('ffd8 ffe0 0004 0000 ffc2 0011 08 c350 c350 03'), false],
  ['webp', '16,000 a side', bytes('52494646 00000000 57454250 56503858 0a000000 10000000 7f3e00 7f3e00'), false],
  ['webp', '16,000 a side, lossless', bytes('52494646 00000000 57454250 5650384c 00000000 2f 7ffe9f0f'), false],
  ['avif', '4000 a side', bytes(`${AVIF} 00000fa0 00000fa0`), true],
  ['avif', '16,000 a side, with a thumbnail', bytes(`${AVIF} 00003e80 00003e80 ${AVIF} 00000064 00000064`), false],
  ['svg', 'a thousand elements', drawing(1000), true],
  ['svg', 'a million elements', drawing(1_000_000), false],
  ['svg', 'a symbol shown a thousand times', nested(3, use, logo), true],
  ['svg', 'a symbol shown ten million times', nested(7, use), false],
  ['svg', 'masks in masks', nested(7, (id) => `<path mask="url(#${id})"/>`), false],
  ['svg', 'masks by a style sheet', nested(7, (id) => `<path class="${id}"/>`, `<style>${rules}</style>`), false],
  ['svg', 'a drawing in a drawing', inText(nested(3, use)), true],
  ['svg', 'such a drawing in another', inText(nested(7, use)), false],
  ['svg', 'twenty blurred squares', blurred(20), true],
  ['svg', 'a thousand blurred squares', blurred(1000), false],
  ['svg', 'a dashed frame', dashed('4, 0.5'), true],
  ['svg', 'a frame of thirty million dashes', dashed('.0001'), false],
  ['svg', 'a group that shows itself', Buffer.from(`<svg xmlns=""><g id="a">${use('a')}</g></svg>`), false],
  ['svg', 'half a drawing', Buffer.from('<svg xmlns=""><g>'), false],
])('a %s of %s', async (extension, size, data, isTaken) => {
  const path = join(process.env['TEST_FOLDER']!, `picture-${extension}-${size.replaceAll(/\W/g, '-')}`);
  await writeFile(path, data);
  const look = refuseUnshowable({ path, size: data.length }, { ms: LONGEST_LOOK_MS });
  if (isTaken) await look;
  else await expect(look).rejects.toMatchObject({ body: { statusCode: 413 } });
});
