import { expect, test } from 'vitest';
import { startJsonService } from '../testing/json-service.ts';
import { postOutside, publicLookup } from './post-outside.ts';

const service = await startJsonService((path) =>
  path === '/moved' ? 'http://169.254.169.254/' : { text: 'x'.repeat(path === '/long' ? 1_000_000 : 1) },
);
const post = (address: string, trusted: readonly string[] = []) =>
  postOutside(address, trusted, { headers: {}, body: '{}', timeout: 5000 });

test.each([
  service,
  'http://example.org/',
  'https://127.0.0.1/',
  'https://2130706433/',
  'https://0x7f.1/',
  'https://[::ffff:127.0.0.1]/',
  'https://localhost/',
  'https://a.localhost./',
  'file:///etc/passwd',
])('nothing is sent to %s', (address) => expect(post(address)).rejects.toThrow('not public'));

test('a name that leads to an address of this machine or its network is not connected to', async () => {
  const asked = new Promise((resolve) => publicLookup('localhost', {}, (error) => resolve(error)));
  await expect(asked).resolves.toMatchObject({ message: expect.stringContaining('not public') });
});

test('a named origin is reached, its redirects are not followed, and a reply has a limit', async () => {
  expect(await post(service, [service])).toMatchObject({ status: 200 });
  expect(await post(`${service}/moved`, [service])).toMatchObject({ status: 302 });
  await expect(post(`${service}/long`, [service])).rejects.toThrow('More than');
});
