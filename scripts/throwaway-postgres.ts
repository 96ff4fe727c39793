import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import { createInterface } from 'node:readline';

const SCRIPT = join(import.meta.dirname, '..', '.ci', 'with-postgres');

export interface ThrowawayPostgres {
  /** The address of a new, empty database. */
  newDatabase(): Promise<string>;
  stop(): Promise<void>;
}

/** A PostgreSQL server for a measurement, or nothing where none is installed. */
export async function startPostgres(): Promise<ThrowawayPostgres | undefined> {
  // It ends with its standard input, and so with this process.
  const child = spawn(SCRIPT, ['sh', '-c', 'echo "$TEST_DATABASE_URL"; exec cat'], {
    stdio: ['pipe', 'pipe', 'ignore'],
    env: { ...process.env, FSYNC: 'on' },
  });
  const closed = once(child, 'close');
  const url = await Promise.race([
    once(createInterface(child.stdout), 'line').then(([line]) => line as string),
    closed.then(() => undefined),
  ]);
  if (!url) return undefined;
  const { Client } = (await import('pg')).default;
  let databases = 0;
  return {
    async newDatabase() {
      const client = new Client(url);
      await client.connect();
      const name = `bench_${++databases}`;
      await client.query(`create database ${name} template template0`);
      await client.end();
      return Object.assign(new URL(url), { pathname: `/${name}` }).href;
    },
    async stop() {
      child.stdin.end();
      await closed;
    },
  };
}
