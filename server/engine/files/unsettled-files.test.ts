/*
 * Checks which files remain when transactions end well, are refused or never report their end. A
 * second `UnsettledFiles` on the same folder of notes plays a server that was killed, and the
 * running server then clears up after it.
 */
import { afterAll, expect, test } from 'vitest';
import { startServer } from '../start-server.ts';
import { boat, type Boat } from '../testing/boat.ts';
import boats from '../testing/boats.ts';
import { newSettings } from '../testing/first-data.ts';
import { Visitor } from '../testing/visitor.ts';
import type { Work } from '../work.ts';
import { keepFile } from './stored-files.ts';
import { UnsettledFiles } from './unsettled-files.ts';

const settings = await newSettings({ DEMO_PASSWORD: 'secret' });
const { server, address, close } = await startServer(settings, boats);
afterAll(() => close());
const { publicFiles, unsettledFiles } = server;

const picture = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a, 0, 0]);
const folder = 'assets/enterprises/1/media/boats';
const isThere = async (path: string) => !!(await publicFiles.read(path));
/** Nothing follows the transaction: its process has ended, or nobody knows whether it was stored. */
const withoutEnd = (work: Work): Work => ({ ...work, afterCommit: () => undefined, afterRefusal: () => undefined });

test('removes what a killed server has left, and no file that a record names or may still name', async () => {
  const admin = await new Visitor(address).signIn('ridge.admin', 'secret');
  const form = admin.form(['BoatData', { name: 'Aurora' }], ['boatPicture', 'a.png', picture]);
  const { picture_path, picture_name } = await admin.post<Boat>('boats', form);
  const [named, left] = [`${picture_path}/${picture_name}`, `${folder}/${'0'.repeat(24)}.png`];

  // A draft of `left` without a note of its own. It can only be found through the note of that
  // file.
  const half = `${left}.12345678.part`;
  await publicFiles.write(half, picture);

  // It shares the notes, but not the set of own names, so the running server takes its notes for
  // those of an earlier process.
  const killed = new UnsettledFiles(`${settings.dataFolder}/unsettled`);
  // `left` has a note and no record, `named` a note and a record. The third file goes through the
  // running server, which keeps its name among its own because no end is ever reported.
  const unsure = await server.write(server.itself, async (work) => {
    await killed.keep(withoutEnd(work), publicFiles, left, picture);
    killed.drop(withoutEnd(work), publicFiles, named);
    return keepFile(withoutEnd(work), boat, { public: true }, 1, picture, 'png');
  });
  // Clearing up in the middle of a transaction must spare its file, which no record names yet.
  const stored = await server.write(server.itself, async (work) => {
    const place = await keepFile(work, boat, { public: true }, 1, picture, 'png');
    await unsettledFiles.removeLeft(server);
    return place;
  });
  await unsettledFiles.removeLeft(server);
  const files = [left, half, named, ...[unsure, stored].map((place) => `${place.folder}/${place.file}`)];
  expect(await Promise.all(files.map(isThere))).toEqual([false, false, true, true, true]);
});

test('a refused change leaves no file, also where the refusal comes before the file is written', async () => {
  let path = '';
  const refused = server.write(server.itself, async (work) => {
    // Not awaited, so the error below comes while the 20 MB are being written. `keep` has
    // registered its steps for a refusal before it first waits.
    keepFile(work, boat, { public: true }, 1, Buffer.alloc(20_000_000), 'png')
      .then((place) => (path = `${place.folder}/${place.file}`))
      .catch(() => undefined);
    throw new Error('refused');
  });
  await expect(refused).rejects.toThrow('refused');
  // A path shows that the writing was finished, so the file was there and has been removed again.
  expect([path !== '', await isThere(path)]).toEqual([true, false]);
});
