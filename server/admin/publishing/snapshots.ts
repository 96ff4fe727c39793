import { existsSync } from 'node:fs';
import { readdir, rm } from 'node:fs/promises';
import { join, relative, sep } from 'node:path';
import type { DataVersion } from '../../../domain/admin/publishing/data-version.ts';
import type { FileStore } from '../../engine/files/file-store.ts';
import { storedNamesIn } from '../../engine/files/unsettled-files.ts';
import { pageFolder } from '../../engine/pages/page-folder.ts';
import { publishedFolder } from '../../engine/publisher/published-paths.ts';
import type { Server } from '../../engine/server.ts';

/** What a version's place follows from. */
type Named = Pick<DataVersion, '_id' | 'enterprise' | 'page'>;

const placeOfAll = (enterpriseId: number) => `enterprises/${enterpriseId}/dataversions`;
const placeOf = ({ _id, enterprise }: Pick<Named, '_id' | 'enterprise'>) =>
  `${placeOfAll(enterprise.enterprise_id)}/${_id}`;

/** The paths of all files below a folder of a store, relative to that folder. */
export async function filesBelow(store: FileStore, folder: string): Promise<string[]> {
  const place = store.locate(folder);
  if (!place || !existsSync(place)) return [];
  return (await readdir(place, { recursive: true, withFileTypes: true }))
    .filter((entry) => entry.isFile() && !entry.name.endsWith('.part'))
    .map((entry) => relative(place, join(entry.parentPath, entry.name)).replaceAll(sep, '/'));
}

async function copy(from: FileStore, source: string, to: FileStore, target: string): Promise<Buffer> {
  const data = await from.read(source);
  if (!data) throw new Error(`Could not read ${source}`);
  await to.write(target, data);
  return data;
}

/** Copies the page's files, and the pictures that they name: a picture is deleted when its record gets another. */
export async function keepSnapshot(server: Server, version: Named, tables: readonly string[]): Promise<void> {
  const { publicFiles, privateFiles, areas } = server;
  const home = publishedFolder(version.enterprise.enterprise_id);
  const folder = pageFolder(version.page.page_name, areas);
  const keep = (path: string) => copy(publicFiles, `${home}/${path}`, privateFiles, `${placeOf(version)}/${path}`);
  const named = new Set<string>();
  for (const name of await filesBelow(publicFiles, `${home}/${folder}`))
    if (name.endsWith('.json'))
      for (const picture of storedNamesIn(String(await keep(`${folder}/${name}`)))) named.add(picture);
  for (const table of tables)
    for (const name of await filesBelow(publicFiles, `${home}/media/${table}`))
      if (named.has(name)) await keep(`media/${table}/${name}`);
}

/** The ids of the versions whose files an enterprise has. */
export async function snapshotsOf({ privateFiles }: Server, enterpriseId: number): Promise<number[]> {
  return (await readdir(privateFiles.locate(placeOfAll(enterpriseId))!).catch(() => [])).map(Number);
}

/** The files stay so until the page's records change or the page is published again. */
export async function restoreSnapshot({ publicFiles, privateFiles }: Server, version: Named): Promise<void> {
  const home = publishedFolder(version.enterprise.enterprise_id);
  for (const path of await filesBelow(privateFiles, placeOf(version)))
    await copy(privateFiles, `${placeOf(version)}/${path}`, publicFiles, `${home}/${path}`);
}

export const dropSnapshot = ({ privateFiles }: Server, version: Pick<Named, '_id' | 'enterprise'>): Promise<void> =>
  rm(privateFiles.locate(placeOf(version))!, { recursive: true, force: true });
