import { cpSync } from 'node:fs';
import { mkdir, readFile, rename, rm, stat } from 'node:fs/promises';
import { dirname, join } from 'node:path';

const ROOT = join(import.meta.dirname, '..', '..', '..');

const exists = (path: string) =>
  stat(path).then(
    () => true,
    () => false,
  );

/** The file format is specific to the database's version. */
async function place(): Promise<string> {
  const { version } = JSON.parse(
    await readFile(join(ROOT, 'node_modules', '@electric-sql', 'pglite', 'package.json'), 'utf8'),
  ) as { version: string };
  return join(ROOT, '.cache', `empty-database-${version}`);
}

/** Creating a database takes seconds, so an empty one is made during the build and copied. */
export async function keepEmptyDatabase(make: (folder: string) => Promise<void>): Promise<void> {
  const folder = await place();
  if (await exists(folder)) return;
  const part = `${folder}.${process.pid}`;
  await mkdir(dirname(folder), { recursive: true });
  await make(part);
  await rename(part, folder).catch(() => rm(part, { recursive: true, force: true }));
}

/** Puts the empty database where there is none yet. Without it the database is made on the spot. */
export async function startFromEmptyDatabase(folder: string): Promise<void> {
  const source = await place();
  if ((await exists(folder)) || !(await exists(source))) return;
  const part = `${folder}.part`;
  await rm(part, { recursive: true, force: true });
  // Far faster than the asynchronous copy of a thousand files.
  cpSync(source, part, { recursive: true });
  await rename(part, folder);
}
