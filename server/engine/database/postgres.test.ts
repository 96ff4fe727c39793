import { mkdtemp, readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { afterAll, describe, expect, test } from 'vitest';
import type { ServerError } from '../../../domain/records/list-reply.ts';
import { eventually } from '../testing/eventually.ts';
import { newDataFolder } from '../testing/first-data.ts';
import { postgresProxy } from '../testing/postgres-proxy.ts';
import type { Boat } from '../testing/boat.ts';
import { startServerProcess } from '../testing/server-process.ts';
import { connected, databaseOf, TEST_DATABASE_URL } from '../testing/test-databases.ts';
import { startTestServer } from '../testing/test-server.ts';
import { openPostgres } from './postgres.ts';
import { Visitor } from '../testing/visitor.ts';

const PICTURE = new Uint8Array([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a, 0, 0]);

const startOn = async (DATABASE_URL: string) =>
  (await startServerProcess(await mkdtemp(join(process.env['TEST_FOLDER']!, 'second-')), { DATABASE_URL })).stop();

test('a database that is not there is named as the reason', async () => {
  await expect(startOn('postgres://nobody:hidden@127.0.0.1:1/none')).rejects.toThrow(
    /start:\nThe database in DATABASE_URL can't be reached: connect ECONNREFUSED 127.0.0.1:1\n$/,
  );
});

describe.runIf(TEST_DATABASE_URL)('on a PostgreSQL server', async () => {
  if (!TEST_DATABASE_URL) return;
  const server = await startTestServer();
  const url = (await databaseOf(server.dataFolder))!;
  const admin = await server.signIn('ridge.admin');
  const OTHERS = 'from pg_stat_activity where datname = current_database() and pid <> pg_backend_pid()';
  const count = (from: string) => connected(url, async (client) => (await client.query(`select ${from}`)).rowCount);

  test('connections cut during a write fail that write only, and the database stays claimed', async () => {
    const { _id } = await admin.post('boats', { name: 'Aurora' });
    await connected(url, async (client) => {
      await client.query(`begin; select from records where collection = 'boats' and id = ${_id} for update`);
      const writing = admin.ask('PUT', `boats/${_id}`, { name: 'Lost' });
      await eventually(async () => expect(await count(`${OTHERS} and wait_event_type = 'Lock'`)).toBe(1));
      await client.query(`select pg_terminate_backend(pid) ${OTHERS}`);
      expect((await writing).status).toBe(503);
    });
    await eventually(async () => expect(await admin.get(`boats/${_id}`)).toMatchObject({ name: 'Aurora' }));
    expect(await admin.put(`boats/${_id}`, { name: 'Borealis' })).toMatchObject({ name: 'Borealis' });
    await expect(startOn(url)).rejects.toThrow('Another server uses the database');
  });

  test('a connection that ends during a commit leaves the answer, the record and its picture in agreement', async () => {
    const folder = await newDataFolder();
    const proxy = await postgresProxy((await databaseOf(folder))!);
    const server = await startServerProcess(folder, { DATABASE_URL: proxy.url });
    afterAll(() => server.stop().then(proxy.close));
    const admin = await new Visitor(server.address).signIn('ridge.admin', 'secret');
    const pictures = async () => {
      const all = await readdir(folder, { recursive: true });
      return all.filter((path) => /boats.[0-9a-f]{24}[.]png$/.test(path)).length;
    };
    const add = async (name: string) => {
      const before = await pictures();
      const form = admin.form(['BoatData', { name }], ['boatPicture', 'a.png', PICTURE]);
      const { status, body } = await admin.ask('POST', 'boats', form);
      const { rows } = await eventually(() => admin.list<Boat>('boats?limit=100'));
      const stored = rows.filter((one) => one.name === name).length;
      return { status, text: (body as ServerError).text, stored, kept: (await pictures()) - before };
    };
    const unreachable = { status: 503, text: 'REFUSALS.NO_DATABASE' };
    proxy.cut('before', 'Lost');
    expect(await add('Lost')).toEqual({ ...unreachable, stored: 0, kept: 0 });
    proxy.cut('after', 'Saved');
    expect(await add('Saved')).toEqual({ status: 200, stored: 1, kept: 1 });
    proxy.cut('before', 'Away', 3000);
    const away = admin.ask('POST', 'boats', { name: 'Away' });
    await eventually(async () => expect((await admin.ask('POST', 'boats', { name: 'Later' })).status).toBe(503));
    const { status, body } = await new Visitor(server.address, 'unknown').ask('GET', 'boats');
    expect({ status, text: (body as ServerError).text }).toEqual(unreachable);
    expect((await away).status).toBe(503);
    proxy.cut('after', 'Unsure', 8000);
    expect(await add('Unsure')).toEqual({ status: 504, text: 'REFUSALS.MAYBE_SAVED', stored: 1, kept: 1 });
  });

  test('a full disk of the database server is named as the reason', async () => {
    const database = await openPostgres((await databaseOf(await newDataFolder()))!);
    afterAll(() => database.close());
    const fill = `do $$ begin raise exception 'No space left' using errcode = 'disk_full'; end $$`;
    await expect(database.transaction((tx) => tx.query(fill))).rejects.toMatchObject({
      body: { statusCode: 503, text: 'REFUSALS.DISK_FULL' },
    });
  });

  test('a wrong statement is told apart from a database that is away', async () => {
    const database = await openPostgres((await databaseOf(await newDataFolder()))!);
    afterAll(() => database.close());
    await expect(database.query('select nonsense')).rejects.toMatchObject({ code: '42703' });
    await expect(database.query('select pg_terminate_backend(pg_backend_pid())')).rejects.toMatchObject({
      statusCode: 503,
    });
  });

  test('of many who take a unique value at once, one gets it', async () => {
    const answers = await Promise.all(
      Array.from({ length: 30 }, (_, i) => admin.ask('POST', 'boats', { name: `Twin ${i}`, registration: '77' })),
    );
    expect(answers.map(({ status }) => status).sort()).toEqual([200, ...Array<number>(29).fill(409)]);
  });
});
