import { cpSync, existsSync } from 'node:fs';
import { mkdir, mkdtemp, readFile, rename, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { settingsFrom, type Settings } from '../settings.ts';
import { startServerProcess } from './server-process.ts';
import { databaseOf, TEST_DATABASE_URL } from './test-databases.ts';

/** Generous, so that only hangs fail on a busy machine. */
const MOST_SECONDS = 3600;

const draftIn = (folder: string) => join(folder, 'first-data.draft');

/** Clearing the memory for cached pages takes most of the embedded database's start, and tests have little data. */
async function useLessMemory(dataFolder: string): Promise<void> {
  if (TEST_DATABASE_URL) return;
  const settings = join(dataFolder, 'database', 'postgresql.conf');
  await writeFile(settings, `${await readFile(settings, 'utf8')}\nshared_buffers = 16MB\n`);
}

/** The data of a first start: the test file that asks first makes it, the others wait for it. */
async function firstData(folder: string): Promise<string> {
  const ready = join(folder, 'first-data');
  const draft = draftIn(folder);
  const isMine = await mkdir(draft).then(
    () => true,
    () => false,
  );
  const failure = join(folder, 'first-data.failure');
  if (isMine)
    try {
      const server = await startServerProcess(draft, { PUBLISH_AND_END: 'on' });
      await server.ended();
      await useLessMemory(draft);
      await rename(draft, ready);
      await mkdir(draft);
    } catch (error) {
      await writeFile(failure, String(error));
      throw error;
    }
  for (const end = Date.now() + MOST_SECONDS * 1000; !existsSync(ready); await pause(50))
    if (existsSync(failure) || Date.now() > end) throw new Error('The first data were not made');
  return ready;
}

/** A data folder of one's own, as a first start leaves it. */
export async function newDataFolder(): Promise<string> {
  const folder = process.env['TEST_FOLDER'];
  if (!folder) throw new Error('Tests of the server need the folder that the test run makes for them');
  const own = await mkdtemp(join(folder, 'data-'));
  // Far faster than the asynchronous copy of thousands of files.
  cpSync(await firstData(folder), own, { recursive: true });
  await databaseOf(own, draftIn(folder));
  return own;
}

/** For a first start of one's own. */
export const emptyDataFolder = (): Promise<string> => mkdtemp(join(process.env['TEST_FOLDER']!, 'empty-'));

/** The settings of a server that a test starts in its own process, with data of its own. */
export async function newSettings(env: Readonly<Record<string, string>> = {}): Promise<Settings> {
  const DATA_DIR = await newDataFolder();
  return settingsFrom({ PORT: '0', DATA_DIR, CLIENT_DIR: DATA_DIR, DATABASE_URL: await databaseOf(DATA_DIR), ...env });
}
