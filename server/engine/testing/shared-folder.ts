import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { dropTestDatabases } from './test-databases.ts';

/** One folder for all test files of a run, gone at its end. */
export default async function setup(): Promise<(() => Promise<void>) | void> {
  if (process.env['TEST_FOLDER']) return;
  const folder = await mkdtemp(join(tmpdir(), 'tests-'));
  process.env['TEST_FOLDER'] = folder;
  return async () => {
    await dropTestDatabases();
    await rm(folder, { recursive: true, force: true });
  };
}
