import { mkdir, writeFile } from 'node:fs/promises';
import { get } from 'node:http';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { expect, test } from 'vitest';
import { startTestServer } from '../testing/test-server.ts';

const client = join(process.env['TEST_FOLDER']!, 'client');
await mkdir(join(client, 'assets'), { recursive: true });
for (const file of ['index.html', 'main-Ab_1-cd9.js', 'env.js', join('assets', 'big-elephant.svg')])
  await writeFile(join(client, file), `the ${file}`);
const feed = join(client, 'assets', 'social-feed.html');
await writeFile(feed, 'a feed');
await writeFile(`${feed}.gz`, gzipSync('a feed'));
const { visitor, address, dataFolder } = await startTestServer({ CLIENT_DIR: client });
const media = join(dataFolder, 'public', 'assets', 'enterprises', '1', 'media');
await mkdir(media, { recursive: true });
await writeFile(join(media, 'sail.png'), 'a picture');

const published = '/assets/enterprises/1/lookup_codes/list/en.json';
const forEver = 'public, max-age=31536000, immutable';

test.for([
  ['GET', '/', 200, 'text/html; charset=utf-8', 'no-cache'],
  ['GET', '/groups/5/view?tab=2', 200, 'text/html; charset=utf-8', 'no-cache'],
  ['HEAD', '/groups/5/view', 200, 'text/html; charset=utf-8', 'no-cache'],
  ['GET', '/main-Ab_1-cd9.js', 200, 'application/javascript; charset=utf-8', forEver],
  ['GET', '/env.js', 200, 'application/javascript; charset=utf-8', 'no-cache'],
  ['GET', '/assets/big-elephant.svg', 200, 'image/svg+xml', 'no-cache'],
  ['GET', '/main-Ab_1-old.js', 404, 'application/json; charset=utf-8', 'no-store'],
  ['GET', published, 200, 'application/json; charset=utf-8', 'no-cache'],
  ['HEAD', published, 200, 'application/json; charset=utf-8', 'no-cache'],
  ['GET', '/assets/enterprises/1/media/sail.png', 200, 'image/png', forEver],
  ['GET', '/assets/enterprises/1/media/none.png', 404, 'application/json; charset=utf-8', 'no-store'],
  ['GET', '/assets/enterprises/1/media', 404, 'application/json; charset=utf-8', 'no-store'],
  [
    'GET',
    '/api/v1/assetsdata?filepath=assets/enterprises/1/languages.json',
    200,
    'application/json; charset=utf-8',
    'no-store',
  ],
  ['POST', '/groups', 404, 'application/json; charset=utf-8', 'no-store'],
] as const)('%s %s', async ([method, path, status, type, caching]) => {
  const { status: found, headers } = await visitor.ask(method, path);
  expect([found, headers.get('content-type'), headers.get('cache-control')]).toEqual([status, type, caching]);
});

test('long files travel compressed, or in part', async () => {
  const whole = await visitor.ask('GET', published, undefined, { 'accept-encoding': 'gzip;q=0' });
  const small = await visitor.ask('GET', published);
  expect([whole.headers.get('content-encoding'), small.headers.get('content-encoding')]).toEqual([null, 'gzip']);
  expect(small.body).toEqual(whole.body);
  const part = await visitor.ask('GET', '/main-Ab_1-cd9.js', undefined, { range: 'bytes=4-7' });
  expect([part.status, part.headers.get('content-range'), part.body]).toEqual([206, 'bytes 4-7/20', 'main']);
});

test('whatever address somebody asks for, everybody else gets the files that they ask for', async () => {
  const { body } = await visitor.ask('GET', published);
  // As after a start.
  await writeFile(join(client, 'index.html'), 'the start page');
  for (const path of [
    '/x/../assets/big-elephant.sv%67',
    '/login/../main-Ab_1-cd9.j%73',
    '//x/..%2fenv.js',
    '/%2e%2e/x',
  ])
    for (const encoding of ['identity', 'gzip', 'gzip, deflate', 'gzip, deflate, br'])
      await new Promise((ends) =>
        get(address, { path, headers: { 'accept-encoding': encoding } }, (reply) => reply.resume().once('end', ends)),
      );
  const endless = `/assets/enterprises/1/${'a/'.repeat(2100)}b.json`;
  expect((await visitor.ask('GET', endless)).status).toBe(404);
  for (const path of ['/', '/login']) expect((await visitor.ask('GET', path)).body).toBe('the start page');
  expect((await visitor.ask('GET', '/main-Ab_1-cd9.js')).body).toBe('the main-Ab_1-cd9.js');
  expect((await visitor.ask('GET', published)).body).toEqual(body);
});

test('a file is not sent again until it has changed', async () => {
  const index = join(client, 'index.html');
  for (const text of ['first', 'second']) {
    await writeFile(index, text);
    for (let i = 0; i < 2; i++) {
      const whole = await visitor.ask('GET', '/');
      expect(whole.body).toBe(text);
      // Without the last header, the test's own client would send "no-cache".
      const known = { 'if-none-match': whole.headers.get('etag')!, 'cache-control': 'max-age=0' };
      const again = await visitor.ask('GET', '/', undefined, known);
      expect([again.status, again.body]).toEqual([304, '']);
      // It may have changed without the page.
      expect(again.headers.get('content-security-policy')).toContain("script-src 'self'");
    }
  }
});

test('social feeds may run scripts, compressed or not, and the app runs only those it knows', async () => {
  const policyOf = async (path: string, encoding: string) => {
    const { headers } = await visitor.ask('GET', path, undefined, { 'accept-encoding': encoding });
    return [headers.get('content-encoding'), headers.get('content-security-policy')];
  };
  // What others are sent doesn't depend on who has come first.
  for (const odd of ['*', 'gzipped']) await policyOf('/assets/social-feed.html', odd);
  const open = expect.stringMatching(/^sandbox allow-scripts (?!.*script-src)/);
  expect(await policyOf('/assets/social-feed.html', 'identity')).toEqual([null, open]);
  expect(await policyOf('/assets/social-feed.html', 'gzip')).toEqual(['gzip', open]);
  expect(await policyOf('/', 'gzip')).toEqual([null, expect.stringContaining("script-src 'self'")]);
});

test('phone apps, whose origin is another, may frame pictures but no pages', async () => {
  const framing = async (path: string) => (await visitor.ask('GET', path)).headers.get('x-frame-options');
  expect([await framing('/assets/enterprises/1/media/sail.png'), await framing('/')]).toEqual([null, 'SAMEORIGIN']);
});
