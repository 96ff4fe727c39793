import { afterAll, expect, test } from 'vitest';
import { startServer } from '../start-server.ts';
import { newSettings } from '../testing/first-data.ts';

const running = await startServer(await newSettings());
afterAll(() => running.close());
const { publisher, publicFiles, database, itself } = running.server;
const FILE = 'assets/enterprises/1/lookup_codes/list/en.json';

const current = async () => {
  await publisher.beforeReading(1);
  return String(await publicFiles.read(FILE));
};
const marks = () => database.query("select from stale_files where publication = 'lookup_codes' and enterprise_id = 1");

test('replaced files stay once that is stored, and are written from the records again when it is not', async () => {
  const before = await current();
  const replace = (then: (done: Parameters<Parameters<typeof publisher.replace>[2]>[0]) => Promise<void>) =>
    publisher.replace(1, 'lookup_codes', async (done) => {
      await publicFiles.write(FILE, '[]');
      // A server that ends now finds them at its next start.
      expect(await marks()).toHaveLength(1);
      await then(done);
    });
  const breakOff = replace(() => Promise.reject(new Error('Broken off')));
  await expect(breakOff).rejects.toThrow('Broken off');
  expect(await current()).toBe(before);
  await replace((done) => running.server.write(itself, done));
  expect(await current()).toBe('[]');
  expect(await marks()).toEqual([]);
});
