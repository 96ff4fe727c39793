import { expect, test } from 'vitest';
import { startJsonService } from '../testing/json-service.ts';
import { isPublic, postOutside, publicLookup } from './post-outside.ts';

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

test('an address is public unless it, or the IPv4 address that it holds, belongs to a machine or its network', () => {
  const cases: Readonly<Record<string, boolean>> = {
    '93.184.216.34': true,
    '127.0.0.1': false,
    '10.255.0.1': false,
    '172.15.0.1': true,
    '172.31.255.255': false,
    '169.254.169.254': false,
    '2606:2800:220:1:248:1893:25c8:1946': true,
    '::1': false,
    '::ffff:93.184.216.34': true,
    '::ffff:10.0.0.1': false,
    '::10.0.0.1': false,
    '64:ff9b::93.184.216.34': true,
    '64:ff9b::a9fe:a9fe': false,
    '64:ff9b::127.0.0.1': false,
    '64:ff9b:1::5db8:d822': false,
    '2002:5db8:d822::1': true,
    '2002:7f00:1::1': false,
    '2002:c0a8:101:5::7': false,
    'fd00::1': false,
    'fe80::1': false,
    'fec0::1': false,
    'feff::1': false,
    'ff02::1': false,
  };
  expect(Object.fromEntries(Object.keys(cases).map((address) => [address, isPublic(address)]))).toEqual(cases);
});

test('a name that leads to an address of this machine or its network is not connected to', async () => {
  const asked = new Promise((resolve) => publicLookup('localhost', {}, (error) => resolve(error)));
  await expect(asked).resolves.toMatchObject({ message: expect.stringContaining('not public') });
});

test('a named origin is reached, its redirects are not followed, and a reply has a limit', async () => {
  expect(await post(service, [service])).toMatchObject({ status: 200 });
  expect(await post(`${service}/moved`, [service])).toMatchObject({ status: 302 });
  await expect(post(`${service}/long`, [service])).rejects.toThrow('More than');
});
