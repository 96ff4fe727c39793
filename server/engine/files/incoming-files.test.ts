/*
 * Sends uploads to a running test server and looks into its folder of incoming files from outside.
 * Both tests share that folder, so each has to end with it empty.
 */
import { readdir } from 'node:fs/promises';
import { request } from 'node:http';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { startTestServer } from '../testing/test-server.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
/**
 * The folder is made with the first upload, so a missing one counts as empty.
 */
const waiting = () => readdir(join(server.dataFolder, 'incoming')).catch(() => []);

it('streams an upload to the disk, and drops it when the sender is cut off', async () => {
  const headers = { token: admin.token!, 'content-type': 'multipart/form-data; boundary=edge' };
  const upload = request(new URL('api/v1/attachments', admin.address), { method: 'POST', headers });
  upload.on('error', () => undefined);
  upload.write('--edge\r\ncontent-disposition: form-data; name="fileObj"; filename="film.webm"\r\n\r\n');
  upload.write(Buffer.alloc(200_000));
  // The body has no closing boundary, so the request is still open while its file is seen on the
  // disk.
  await expect.poll(waiting).toHaveLength(1);
  upload.destroy();
  await expect.poll(waiting).toEqual([]);
});

it('refuses a file above the limit and keeps nothing of it', async () => {
  const form = admin.form(['fileData', {}], ['fileObj', 'film.webm', new Uint8Array(33 * 1024 * 1024)]);
  expect((await admin.ask('POST', 'attachments', form)).status).toBe(413);
  expect(await waiting()).toEqual([]);
});
