import { readdir } from 'node:fs/promises';
import { join, sep } from 'node:path';
import { pathToFileURL } from 'node:url';
import type { Route } from './http/route.ts';
import type { Job } from './jobs/job.ts';
import type { DeclaredLookup } from './lookups/lookups.ts';
import type { Option } from './options/option.ts';
import type { Menu, Page } from './pages/page.ts';
import type { Publication } from './publisher/publication.ts';
import type { AnyCollection } from './records/collection.ts';
import type { Supplement } from './records/supplement.ts';
import type { View } from './records/view.ts';
import type { Seed } from './seeds/seed.ts';
import type { SocketEvent } from './sockets/socket-event.ts';

/** What a file of an area can offer as its default export. */
export type Provided =
  | AnyCollection
  | View
  | Supplement
  | Publication
  | Route
  | Job
  | Seed
  | SocketEvent
  | Page
  | Menu
  | Option
  | DeclaredLookup;
export type Kind = Provided['provides'];

export interface Areas {
  all<K extends Kind>(kind: K): readonly Extract<Provided, { provides: K }>[];
}

/** All that answers below "api/v1/": the collections and the views over them. */
export const servedCollections = (areas: Areas): AnyCollection[] => [
  ...areas.all('collection'),
  ...areas.all('view').map(({ collection }) => collection),
];

const isProvided = (value: unknown): value is Provided =>
  value !== null && typeof value === 'object' && typeof (value as Provided).provides === 'string';

/**
 * Imports every file of every area, so that a new file needs no registration. A default export is one declaration or a
 * list of them; files without one are plain modules.
 */
export async function loadAreas(folder: string, more: readonly Provided[]): Promise<Areas> {
  const files = (await readdir(folder, { recursive: true }))
    .filter(
      (file) =>
        file.endsWith('.ts') &&
        !/(\.test|-worker)\.ts$/.test(file) &&
        file.includes(sep) &&
        !file.startsWith(`engine${sep}`),
    )
    .sort();
  const modules = await Promise.all(
    files.map((file) => import(pathToFileURL(join(folder, file)).href) as Promise<{ default?: unknown }>),
  );
  const provided = [...modules.flatMap((module) => [module.default].flat().filter(isProvided)), ...more];
  const byKind = Map.groupBy(provided, (thing) => thing.provides);
  return { all: <K extends Kind>(kind: K) => (byKind.get(kind) ?? []) as Extract<Provided, { provides: K }>[] };
}
