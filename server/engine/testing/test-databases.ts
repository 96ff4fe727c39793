import { createHash } from 'node:crypto';
import pg from 'pg';

/** A PostgreSQL server on which the tests may create databases. Without one they use the embedded database. */
export const TEST_DATABASE_URL = process.env['TEST_DATABASE_URL'] || undefined;

const hash = (text: string) => createHash('sha256').update(text).digest('hex').slice(0, 12);
const prefix = () => `test_${hash(process.env['TEST_FOLDER'] ?? '')}_`;
const nameOf = (dataFolder: string) => prefix() + hash(dataFolder);

export async function connected<T>(url: string, work: (client: pg.Client) => Promise<T>): Promise<T> {
  const client = new pg.Client(url);
  await client.connect();
  try {
    return await work(client);
  } finally {
    await client.end();
  }
}

/** The address of the database that belongs to a data folder. A new one is empty, or a copy of another folder's. */
export async function databaseOf(dataFolder: string, copyOf?: string): Promise<string | undefined> {
  if (!TEST_DATABASE_URL) return undefined;
  const name = nameOf(dataFolder);
  await connected(TEST_DATABASE_URL, async (client) => {
    const { rowCount } = await client.query('select from pg_database where datname = $1', [name]);
    if (!rowCount) await client.query(`create database ${name} template ${copyOf ? nameOf(copyOf) : 'template0'}`);
  });
  return Object.assign(new URL(TEST_DATABASE_URL), { pathname: `/${name}` }).href;
}

export async function dropTestDatabases(): Promise<void> {
  if (!TEST_DATABASE_URL) return;
  await connected(TEST_DATABASE_URL, async (client) => {
    const { rows } = await client.query('select datname from pg_database where starts_with(datname, $1)', [prefix()]);
    for (const { datname } of rows) await client.query(`drop database ${datname} with (force)`);
  });
}
