import { parentPort, workerData } from 'node:worker_threads';
import { PGlite } from '@electric-sql/pglite';
import { btree_gin } from '@electric-sql/pglite/contrib/btree_gin';
import { pg_trgm } from '@electric-sql/pglite/contrib/pg_trgm';
import { PAGE_COST, type SqlValue } from './database.ts';
import { PreparedStatements } from './prepared-statements.ts';

export interface DatabaseRequest {
  id: number;
  sql?: string;
  values?: SqlValue[];
  script?: boolean;
  close?: boolean;
}
export interface DatabaseReply {
  id: number;
  rows?: object[];
  error?: { message: string; code?: string };
}

const JSON_TYPES = { 114: (text: string) => text, 3802: (text: string) => text };

const port = parentPort!;
const reply = (message: DatabaseReply) => port.postMessage(message);

try {
  const database = await PGlite.create({
    dataDir: workerData.folder,
    extensions: { btree_gin, pg_trgm },
    parsers: JSON_TYPES,
  });
  await database.exec(`set random_page_cost = ${PAGE_COST}`);
  const statements = new PreparedStatements(database);
  port.on('message', async ({ id, sql, values, script, close }: DatabaseRequest) => {
    try {
      if (close) await database.close();
      else if (script) await database.exec(sql!);
      else return reply({ id, rows: (await statements.query(sql!, values ?? [])).rows });
      reply({ id, rows: [] });
    } catch (error) {
      reply({ id, error: { message: String((error as Error).message), code: (error as { code?: string }).code } });
    }
  });
  reply({ id: 0, rows: [] });
} catch (error) {
  reply({ id: 0, error: { message: String((error as Error).stack) } });
}
