import { mkdtemp } from 'node:fs/promises';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { number } from '../../../domain/records/fields.ts';
import { core } from '../../../domain/records/record-core.ts';
import type { SqlValue } from '../database/database.ts';
import { openEmbeddedDatabase } from '../database/embedded.ts';
import { prepareDatabase } from '../database/schema.ts';
import type { Condition } from './conditions.ts';
import { filterType } from './list-request.ts';
import { prepareKeys } from './record-keys.ts';
import { Records } from './records.ts';

interface Stone {
  name: string;
  colour: string;
  weight: number;
}
const first = core<Stone>({ path: 'stones', display: 'name', indexed: ['name'] });
const later = core<Stone>({
  path: 'stones',
  display: 'name',
  indexed: ['colour', 'weight'],
  search: ['colour'],
  fields: { weight: number() },
});

const database = await openEmbeddedDatabase(
  join(await mkdtemp(join(process.env['TEST_FOLDER']!, 'keys-')), 'database'),
);
afterAll(() => database.close());

test('records are found by what a later declaration indexes and searches', async () => {
  await prepareDatabase(database);
  await prepareKeys(database, [first]);
  const records = new Records(database, new Date(), undefined, () => undefined);
  const colours = ['red', 'Green', 'blue'];
  await records.insertAll(
    first,
    Array.from({ length: 4500 }, (_, i) => ({ _id: i, name: `stone ${i}`, colour: colours[i % 3], weight: i })),
  );
  expect(await records.countValues(first, { all: [] }, 'colour')).toBe(3);
  await prepareKeys(database, [later]);
  expect((await records.count(later, { path: 'colour', is: 'green' })).total).toBe(1500);
  expect((await records.count(later, { search: 'blu' })).total).toBe(1500);
  expect((await records.count(later, { search: 'stone' })).total).toBe(0);
  expect(
    (await records.find(later, { path: 'colour', is: 'red' }, { sort: 'weight$-1', limit: 2 })).map(
      ({ weight }) => weight,
    ),
  ).toEqual([4497, 4494]);
  // More than one portion.
  const page = await records.find(later, { all: [] }, { sort: 'weight$-1', skip: 100, limit: 4000 });
  expect(page.map(({ weight }) => weight)).toEqual(Array.from({ length: 4000 }, (_, i) => 4399 - i));
});

interface Gem {
  name: string;
  weight?: number;
  is_enabled?: boolean;
}
const gems = core<Gem>({
  path: 'gems',
  display: 'name',
  indexed: ['weight'],
  unique: [['name']],
  fields: { weight: number() },
});
const WEIGHTS = [undefined, -1e21, -10, -2.5, 0, 1e-7, 2, 10, 10.5, 120, 1e21];

describe('indexed columns', () => {
  const statements: [sql: string, values?: readonly SqlValue[]][] = [];
  const records = new Records(
    { query: (sql, values) => (statements.push([sql, values]), database.query(sql, values)) },
    new Date(),
    undefined,
    () => undefined,
  );
  beforeAll(async () => {
    await prepareDatabase(database);
    const flags = [true, false, undefined];
    await records.insertAll(
      gems,
      WEIGHTS.map((weight, i) => ({ _id: 100 - i, name: 'é'.repeat(i * 500), weight, is_enabled: flags[i % 3] })),
    );
  });

  test.each<[Condition, (number | undefined)[]]>([
    [{ all: [] }, WEIGHTS],
    [{ path: 'weight', is: '10' }, [10]],
    [{ path: 'weight', is: [0, -2.5] }, [-2.5, 0]],
    [{ path: 'weight', from: '-3', to: '10' }, [-2.5, 0, 1e-7, 2]],
    [{ path: 'weight', contains: '.5' }, [-2.5, 10.5]],
    [{ path: 'name', is: 'é'.repeat(5000) }, [1e21]],
    [{ path: 'is_enabled', is: false }, WEIGHTS.filter((_, i) => i % 3)],
  ])('condition %# finds its records in the order of their numbers', async (condition, weights) => {
    expect((await records.find(gems, condition, { sort: 'weight$1' })).map(({ weight }) => weight)).toEqual(weights);
  });

  test.each<[string, Condition, string?]>([
    ['a unique value', { path: 'name', is: 'ruby' }],
    ['a number as order', { all: [] }, 'weight$-1'],
    ...['ENABLED', 'DISABLED', 'MINE', 'LAST_7'].map((word): [string, Condition] => [
      word,
      { all: filterType(word, 1, new Date()) },
    ]),
  ])('%s is found without opening the records', async (_name, condition, sort) => {
    await records.find(gems, condition, { sort });
    expect(statements.at(-1)![0].split(' where ')[1]).not.toMatch(/data|sort_number|coalesce/);
  });
});

test('the searched texts of an older database move into their own index', async () => {
  await prepareDatabase(database);
  const records = new Records(database, new Date(), undefined, () => undefined);
  const ships = core<{ name: string; enterprise: { enterprise_id: number } }>({ path: 'ships', display: 'name' });
  const names = ['Amber Fjord', 'Fjord, Amber', 'Amberfjord', 'Old 50% Amber'];
  await records.insertAll(
    ships,
    [1, 2].flatMap((enterprise_id) =>
      names.map((name, i) => ({ _id: enterprise_id * 10 + i, name, enterprise: { enterprise_id } })),
    ),
  );
  await database.execute(`
    alter table records add column search text;
    update records set search = lower(data ->> 'name');
    drop table search_texts;
  `);
  await prepareDatabase(database);
  const find = async (search: string, more: Condition[] = []) => {
    const inOne: Condition = { all: [{ path: 'enterprise.enterprise_id', is: 1 }, { search }, ...more] };
    const { rows, total } = await records.page(ships, inOne, { limit: 2 });
    expect(await records.find(ships, inOne, { limit: 2 })).toEqual(rows);
    return [rows.map(({ _id }) => _id), total];
  };
  expect(await find('AMBER fjo')).toEqual([[10], 1]);
  expect(await find('amber')).toEqual([[10, 11], 4]);
  expect(await find('50%')).toEqual([[13], 1]);
  expect(await find('amber', [{ not: { path: 'name', is: ['amberfjord'] } }])).toEqual([[10, 11], 3]);
  await records.update(ships, 10, { name: 'Coral' });
  await records.remove(ships, 11);
  expect([await find('amber'), await find('coral')]).toEqual([
    [[12, 13], 2],
    [[10], 1],
  ]);
});
