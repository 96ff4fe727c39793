import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { isDeepStrictEqual } from 'node:util';
import { DEFAULT_LANGUAGE, LANGUAGES } from '../../../domain/admin/config/languages.ts';
import type { Queryable } from '../database/database.ts';
import type { FileStore } from '../files/file-store.ts';

interface Key {
  readonly publication: string;
  readonly enterprise_id: number;
}

export const publishedFolder = (enterpriseId: number) => `assets/enterprises/${enterpriseId}`;

/** Whether a name from a record can be one step of a published path. */
export const isPathStep = (name: string) => /^[\p{L}\p{M}\p{N}_ -]{1,60}$/u.test(name);

/** A JSON file inside the enterprise's folder, and not among its uploads. */
export const isPublishable = (path: string) =>
  path.endsWith('.json') && !path.startsWith('media/') && path.slice(0, -'.json'.length).split('/').every(isPathStep);

/** The enterprise and the path inside its folder, for the address of a published file. The disk takes no endless ones. */
export function publishedPlace(address: string): [enterpriseId: number, path: string] | undefined {
  const [, id, path] = /^assets\/enterprises\/(\d+)\/(.{1,500})$/.exec(address) ?? [];
  return path && isPublishable(path) ? [Number(id), path] : undefined;
}

/** False for the files of an earlier version that had fewer languages. */
function speakAllLanguages(paths: readonly string[]): boolean {
  const all = new Set(paths);
  const english = `/${DEFAULT_LANGUAGE}.json`;
  return paths
    .filter((path) => path.endsWith(english))
    .every((path) => LANGUAGES.every((one) => all.has(path.replace(english, `/${one.language_code}.json`))));
}

/** Which files each publication wrote last for each enterprise. */
export class PublishedPaths {
  readonly #database: Queryable;
  readonly #files: FileStore;
  readonly #paths = new Map<string, readonly string[]>();

  constructor(database: Queryable, files: FileStore) {
    this.#database = database;
    this.#files = files;
  }

  /** Removes the files of publications that only an earlier version had. */
  async load(publications: ReadonlySet<string>): Promise<void> {
    const rows = await this.#database.query<Key & { paths: string }>(
      'select publication, enterprise_id::int as enterprise_id, paths from published_paths',
    );
    for (const row of rows) {
      const paths = JSON.parse(row.paths) as string[];
      if (publications.has(row.publication)) this.#paths.set(`${row.publication}/${row.enterprise_id}`, paths);
      else for (const path of paths) await this.#files.remove(`${publishedFolder(row.enterprise_id)}/${path}`);
    }
    await this.#database.query('delete from published_paths where publication <> all($1::text[])', [[...publications]]);
  }

  /** Nothing when it was never published. */
  of({ publication, enterprise_id }: Key): readonly string[] | undefined {
    return this.#paths.get(`${publication}/${enterprise_id}`);
  }

  areOnDisk(key: Key): boolean {
    const folder = join(this.#files.folder, publishedFolder(key.enterprise_id));
    const paths = this.of(key);
    return !!paths && speakAllLanguages(paths) && paths.every((path) => existsSync(join(folder, path)));
  }

  async keep(key: Key, paths: readonly string[]): Promise<void> {
    if (isDeepStrictEqual(this.of(key), paths)) return;
    await this.#database.query(
      'insert into published_paths values ($1, $2, $3) on conflict (publication, enterprise_id) do update set paths = excluded.paths',
      [key.publication, key.enterprise_id, JSON.stringify(paths)],
    );
    this.#paths.set(`${key.publication}/${key.enterprise_id}`, paths);
  }
}
