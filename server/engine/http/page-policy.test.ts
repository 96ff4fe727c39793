import { mkdtemp, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { settingsFrom } from '../settings.ts';
import { pagePolicy } from './page-policy.ts';

const folder = await mkdtemp(join(process.env['TEST_FOLDER']!, 'client-'));
const env = { CLIENT_DIR: folder, CONFERENCE_DOMAINS: 'meet.example.org', PAYMENT_ORIGINS: 'http://10.0.0.6:8080' };
const logged: unknown[] = [];
const policy = pagePolicy(settingsFrom(env), (_where, error) => void logged.push(error));
const directives = async () =>
  Object.fromEntries((await policy()).split('; ').map((one) => [one.split(' ', 1)[0], one.split(' ').slice(1)]));
const choose = (environment: object) =>
  writeFile(
    join(folder, 'env.js'),
    `window.__env = Object.assign({ at: location.origin }, ${JSON.stringify(environment)});`,
  );

test("pages run the server's own scripts and those of services that the operator has named", async () => {
  const own = ["'self'", "'wasm-unsafe-eval'", 'https://8x8.vc', 'https://meet.example.org'];
  await choose({});
  expect((await directives())['script-src']).toEqual(own);
  await choose({
    instances: { own: { apiUrl: 'http://api.example.org:3000/' } },
    map: { OSM: { url: 'http://{s}.tiles.example.org/' } },
    chat_bot: { script: 'https://bots.example.org/bot.js?a=1; script-src *' },
  });
  const { 'script-src': scripts, 'connect-src': servers, 'form-action': forms } = await directives();
  expect(scripts).toEqual([...own, 'https://bots.example.org']);
  expect(servers).toEqual(expect.arrayContaining(['http://api.example.org:3000', 'ws://api.example.org:3000']));
  expect(servers).toContain('http://*.tiles.example.org');
  expect(forms).toContain('http://10.0.0.6:8080');
  expect(logged).toEqual([]);

  await writeFile(join(folder, 'env.js'), 'window.__env = {');
  expect((await directives())['script-src']).toEqual(own);
  expect(logged).toHaveLength(1);
});
