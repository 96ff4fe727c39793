import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { afterAll, expect, test } from 'vitest';
import { settingsFrom } from './settings.ts';
import { startServer } from './start-server.ts';
import type { Boat } from './testing/boat.ts';
import boats from './testing/boats.ts';
import { newDataFolder } from './testing/first-data.ts';
import { startServerProcess, type ServerProcess } from './testing/server-process.ts';
import { databaseOf } from './testing/test-databases.ts';
import { Visitor } from './testing/visitor.ts';

const WRITERS = 12;
const picture = new Uint8Array([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a, 0, 0]);

let running: ServerProcess | undefined;
afterAll(() => running?.stop());

/** Writes until the server dies, and records which writes were acknowledged. */
async function keepWriting(admin: Visitor, writer: number, told: Map<number, Partial<Boat>>): Promise<void> {
  try {
    for (let turn = 0; ; turn++) {
      const form = admin.form(['BoatData', { name: `${writer}/${turn}` }], ['boatPicture', 'a.png', picture]);
      const { _id, picture_path, picture_name } = await admin.post<Boat>('boats', form);
      told.set(_id, { picture_path, picture_name });
      await admin.put(`boats/${_id}`, { places: turn });
      told.set(_id, { picture_path, picture_name, places: turn });
      await admin.post('boats?action=Pair', { registration: `${writer}00${turn}` });
    }
  } catch (error) {
    // Any error other than a refusal means that the server is gone.
    if (!(error instanceof TypeError)) throw error;
  }
}

test('a server that is killed while it writes has kept all that it confirmed, and nothing by halves', async () => {
  const folder = await newDataFolder();
  const told = new Map<number, Partial<Boat>>();
  running = await startServerProcess(folder);
  const writing = await new Visitor(running.address).signIn('ridge.admin', 'secret');
  const writers = Array.from({ length: WRITERS }, (_, writer) => keepWriting(writing, writer, told));
  while (told.size < 50) await pause(5);
  await running.kill();
  await Promise.all(writers);

  running = await startServerProcess(folder);
  const visitor = new Visitor(running.address);
  const admin = await visitor.signIn('ridge.admin', 'secret');
  const { rows } = await admin.list<Boat>('boats?sort=_id$1');
  const stored = new Map(rows.map((boat) => [boat._id, boat]));
  for (const [id, fields] of told) expect(stored.get(id)).toMatchObject(fields);
  for (const boat of rows.filter((one) => one.picture_name))
    expect((await visitor.ask('GET', `/${boat.picture_path}/${boat.picture_name}`)).status).toBe(200);

  const pairs = Map.groupBy(
    rows.filter((boat) => boat.registration),
    (boat) => boat.registration,
  );
  expect([...pairs.values()].filter((pair) => pair.length % 2)).toEqual([]);
  const published = await visitor.ask('GET', '/assets/enterprises/1/boats/names.json');
  expect(published.body).toEqual(rows.map(({ _id, name }) => ({ _id, name })));

  await running.stop();
  const env = { PORT: '0', DATA_DIR: folder, CLIENT_DIR: folder, DATABASE_URL: await databaseOf(folder) };
  const { server, close } = await startServer(settingsFrom(env), boats);
  const pictures = () => readdir(join(folder, 'public/assets/enterprises/1/media/boats'));
  await server.unsettledFiles.removeLeft(server);
  await close();
  expect((await pictures()).sort()).toEqual(rows.flatMap(({ picture_name }) => picture_name || []).sort());
});
