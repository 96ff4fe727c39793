import { mkdtemp, readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { IncomingFiles } from '../files/incoming-files.ts';
import { needSpaceForChanges } from './disk-space.ts';

const MB = 1024 * 1024;
const disk = vi.hoisted(() => ({ free: 0 }));
vi.mock(import('node:fs'), async (original) => ({
  ...(await original()),
  statfsSync: (() => ({ blocks: 1, bavail: disk.free, bsize: 1 })) as never,
}));

test('files are refused while there still is space for changes, also in the middle of an upload', async () => {
  const folder = await mkdtemp(join(process.env['TEST_FOLDER']!, 'incoming-'));
  const incoming = new IncomingFiles(folder);
  const upload = (left: number) =>
    incoming.receive(
      (async function* () {
        yield Buffer.from('a');
        disk.free = left;
        yield Buffer.from('b');
      })(),
    );
  const full = { body: { statusCode: 503, text: 'REFUSALS.DISK_FULL' } };
  disk.free = 900 * MB;
  expect(await upload(600 * MB)).toMatchObject({ size: 2 });
  await expect(upload(500 * MB)).rejects.toMatchObject(full);
  await incoming.discard();
  expect(await readdir(folder)).toEqual([]);
  needSpaceForChanges(folder);
  disk.free = 100 * MB;
  expect(() => needSpaceForChanges(folder)).toThrow("The server's disk is full");
});
