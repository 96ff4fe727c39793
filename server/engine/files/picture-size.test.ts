import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { uploadKindOf } from './file-kind.ts';

const bytes = (hex: string) => Buffer.concat([Buffer.from(hex.replaceAll(' ', ''), 'hex'), Buffer.alloc(40)]);
const drawing = (elements: number) => Buffer.from(`<svg xmlns="">${'<path/>'.repeat(elements)}</svg>`);

// Headers as other programs write them, with their sides changed.
test.each([
  ['png', '4000 a side', bytes('89504e470d0a1a0a 0000000d49484452 00000fa0 00000fa0 08060000'), true],
  ['png', '50,000 a side', bytes('89504e470d0a1a0a 0000000d49484452 0000c350 0000c350 01000000'), false],
  ['gif', '60,000 a side', bytes('474946383961 60ea 60ea 800000'), false],
  ['jpg', '12,000 by 9000', bytes('ffd8 ffe0 0004 0000 ffc0 0011 08 2328 2ee0 03'), true],
  ['jpg', '50,000 a side', bytes('ffd8 ffe0 0004 0000 ffc2 0011 08 c350 c350 03'), false],
  ['webp', '16,000 a side', bytes('52494646 00000000 57454250 56503858 0a000000 10000000 7f3e00 7f3e00'), false],
  ['webp', '16,000 a side, lossless', bytes('52494646 00000000 57454250 5650384c 00000000 2f 7ffe9f0f'), false],
  ['svg', 'a thousand elements', drawing(1000), true],
  ['svg', 'a million elements', drawing(1_000_000), false],
])('a %s of %s', async (extension, _size, data, isTaken) => {
  const path = join(process.env['TEST_FOLDER']!, `picture-${extension}-${data.length}-${isTaken}`);
  await writeFile(path, data);
  const kind = uploadKindOf({ path, size: data.length });
  if (isTaken) expect(await kind).toEqual({ extension, kind: 'image' });
  else await expect(kind).rejects.toMatchObject({ body: { statusCode: 413 } });
});
