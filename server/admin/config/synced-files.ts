import { readdir } from 'node:fs/promises';
import { join, relative, sep } from 'node:path';
import { moduleSettings, type SettingSwitch } from '../../../domain/admin/config/module-settings.ts';
import type { SyncedFiles } from '../../../domain/admin/config/synced-files.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { storedNamesIn } from '../../engine/files/unsettled-files.ts';
import { notAllowed, notFound, Refusal } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import { pageFolder } from '../../engine/pages/page-folder.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { listRecords } from '../../engine/records/read-records.ts';
import { sharedRecords } from '../../engine/records/shared-records.ts';
import { mayActIn } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';

/** Phones keep the pictures of the latest records; older ones are still in the asset bucket. */
const MOST_RECORDS = 1000;

const isOn = (switches: readonly SettingSwitch[], field: string) =>
  switches.some((one) => one.field === field && one.is_enabled);

async function publishedFiles(work: Work, folder: string): Promise<string[]> {
  const place = work.server.publicFiles.locate(folder);
  const entries = place ? await readdir(place, { recursive: true, withFileTypes: true }).catch(() => []) : [];
  return entries
    .filter((entry) => entry.isFile() && entry.name.endsWith('.json'))
    .map((entry) => `${folder}/${relative(place!, join(entry.parentPath, entry.name)).replaceAll(sep, '/')}`)
    .sort();
}

/** The names of stored files that published ones tell everybody. */
async function namesIn(work: Work, files: readonly string[]): Promise<ReadonlySet<string>> {
  const texts = await Promise.all(files.map((path) => work.server.publicFiles.read(path)));
  return new Set(texts.flatMap((text) => storedNamesIn(String(text ?? ''))));
}

/**
 * The pictures in the collection's own folders. Their names can't be guessed, so they are told only with records that
 * the caller may see, unless they are published.
 */
async function picturesOf(
  work: Work,
  table: string,
  enterpriseId: number,
  published: ReadonlySet<string>,
): Promise<Record<string, string[]>> {
  const collection = work.server.collection(table);
  const fields = Object.entries(collection?.core.fields ?? {}).flatMap(([path, spec]) =>
    spec?.kind === 'image' && spec.public && !spec.many ? [{ path, name: spec.name }] : [],
  );
  if (!collection || !fields.length) return {};
  const query = { 'enterprise.enterprise_id': String(enterpriseId), limit: String(MOST_RECORDS) };
  const { rows } = await listRecords(collection, query, work).catch((error: unknown) => {
    if (error instanceof Refusal) return { rows: [] };
    throw error;
  });
  const ownFolder = `/media/${collection.core.path}`;
  const shared = `assets/enterprises/${enterpriseId}${ownFolder}`;
  const place = work.server.publicFiles.locate(shared);
  const held = place && published.size ? await readdir(place).catch(() => []) : [];
  const pictures = new Map([[shared, new Set(held.filter((name) => published.has(name)))]]);
  for (const record of rows) {
    for (const { path, name } of fields) {
      const [folder, file] = [valueAt(record, path), valueAt(record, name)];
      if (typeof folder !== 'string' || !folder.endsWith(ownFolder) || typeof file !== 'string' || !file) continue;
      pictures.set(folder, (pictures.get(folder) ?? new Set()).add(file));
    }
  }
  return Object.fromEntries([...pictures].map(([folder, names]) => [folder, [...names]]));
}

/** Tells a device what to copy of a page that takes part in offline sync. */
export default route('GET', 'api/v1/syncedfiles', {
  async handle(work, { query }): Promise<SyncedFiles> {
    const enterpriseId = Number(query['enterprise.enterprise_id'] ?? work.caller.enterprise.enterprise_id);
    if (!mayActIn(work.caller, enterpriseId)) throw notAllowed();
    const named: Condition = { path: 'module.page_name', is: query['page'] ?? '' };
    const [page] = await sharedRecords(work.records, moduleSettings, enterpriseId, [named]);
    if (!page || !isOn(page.sync_settings, 'is_enabled')) throw notFound();
    const tables = isOn(page.sync_settings, 'is_publishable') ? (page.module.underlying_tables ?? []) : [];
    await work.server.publisher.beforeReading(enterpriseId);
    const folder = pageFolder(page.module.page_name, work.server.areas);
    const files = await publishedFiles(work, `assets/enterprises/${enterpriseId}/${folder}`);
    const published = tables.length ? await namesIn(work, files) : new Set<string>();
    const media: Record<string, string[]> = {};
    for (const { name } of tables) Object.assign(media, await picturesOf(work, name, enterpriseId, published));
    return { files, media };
  },
});
