import { readdir } from 'node:fs/promises';
import { join, sep } from 'node:path';
import { pathToFileURL } from 'node:url';
import type { Route } from './http/route.ts';
import type { Job } from './jobs/job.ts';
import type { Menu, Page } from './pages/page.ts';
import type { Publication } from './publisher/publication.ts';
import type { Collection } from './records/collection.ts';
import type { Seed } from './seeds/seed.ts';
import type { SocketEvent } from './sockets/socket-event.ts';

/** What a file of an area can offer as its default export. */
export type Provided = Collection | Publication | Route | Job | Seed | SocketEvent | Page | Menu;
export type Kind = Provided['provides'];

export interface Areas {
  all<K extends Kind>(kind: K): Extract<Provided, { provides: K }>[];
}

const isProvided = (value: unknown): value is Provided =>
  value !== null && typeof value === 'object' && typeof (value as Provided).provides === 'string';

/**
 * Reads every file of every area's folder, so that a new file is in use as soon as it exists. A default export may be
 * one thing or a list of them; a file without one is there for its neighbours.
 */
export async function loadAreas(folder: string, more: readonly Provided[]): Promise<Areas> {
  const files = (await readdir(folder, { recursive: true }))
    .filter((file) => file.endsWith('.ts') && !file.endsWith('.test.ts') && file.includes(sep) && !file.startsWith(`engine${sep}`))
    .sort();
  const modules = await Promise.all(
    files.map((file) => import(pathToFileURL(join(folder, file)).href) as Promise<{ default?: unknown }>),
  );
  const provided = [...modules.flatMap((module) => [module.default].flat().filter(isProvided)), ...more];
  return {
    all: <K extends Kind>(kind: K) =>
      provided.filter((thing): thing is Extract<Provided, { provides: K }> => thing.provides === kind),
  };
}
