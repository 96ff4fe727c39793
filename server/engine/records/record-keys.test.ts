import { mkdtemp } from 'node:fs/promises';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { number } from '../../../domain/records/fields.ts';
import { core } from '../../../domain/records/record-core.ts';
import { openEmbeddedDatabase } from '../database/embedded.ts';
import { prepareDatabase } from '../database/schema.ts';
import { prepareKeys } from './record-keys.ts';
import { Records } from './records.ts';

interface Stone { name: string; colour: string; weight: number }
const first = core<Stone>({ path: 'stones', display: 'name', indexed: ['name'] });
const later = core<Stone>({ path: 'stones', display: 'name', indexed: ['colour', 'weight'], search: ['colour'], fields: { weight: number() } });

const database = await openEmbeddedDatabase(join(await mkdtemp(join(process.env['TEST_FOLDER']!, 'keys-')), 'database'));
afterAll(() => database.close());

test('records are found by what a later declaration indexes and searches', async () => {
  await prepareDatabase(database);
  await prepareKeys(database, [first]);
  const records = new Records(database, new Date(), undefined, () => undefined);
  const colours = ['red', 'Green', 'blue'];
  await records.insertAll(first, Array.from({ length: 4500 }, (_, i) => ({ _id: i, name: `stone ${i}`, colour: colours[i % 3], weight: i })));
  await prepareKeys(database, [later]);
  expect((await records.count(later, { path: 'colour', is: 'green' })).total).toBe(1500);
  expect((await records.count(later, { search: 'blu' })).total).toBe(1500);
  expect((await records.count(later, { search: 'stone' })).total).toBe(0);
  expect((await records.find(later, { path: 'colour', is: 'red' }, { sort: 'weight$-1', limit: 2 })).map(({ weight }) => weight)).toEqual([4497, 4494]);
});
