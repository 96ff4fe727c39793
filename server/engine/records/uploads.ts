import { randomBytes } from 'node:crypto';
import type { FieldSpec } from '../../../domain/records/fields.ts';
import { setAt, valueAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { fileKindOf } from '../files/file-kind.ts';
import { badRequest } from '../http/refusal.ts';
import type { Work } from '../work.ts';
import type { UploadedFile } from './collection.ts';

type FileSpec = Extract<FieldSpec, { part: string }>;

/** Keeps a file with the media of an enterprise's collection, under a name that can't be guessed. */
export async function keepMedia(
  work: Work,
  collection: string,
  enterpriseId: number,
  data: Buffer,
  extension: string,
): Promise<{ folder: string; file: string }> {
  const folder = `assets/enterprises/${enterpriseId}/media/${collection}`;
  const file = `${randomBytes(12).toString('hex')}.${extension}`;
  await work.server.publicFiles.write(`${folder}/${file}`, data);
  return { folder, file };
}

const fileSpecs = (core: AnyCore) =>
  Object.entries(core.fields ?? {}).filter((entry): entry is [string, FileSpec] => entry[1]?.kind === 'image' || entry[1]?.kind === 'file');

/** Removes the file of a field with the change that gives it up, unless it belongs to other records. */
function dropFile(core: AnyCore, record: object, path: string, name: string, work: Work): void {
  const [folder, file] = [valueAt(record, path), valueAt(record, name)];
  if (typeof folder === 'string' && folder.endsWith(`/media/${core.path}`) && file)
    work.afterCommit(() => work.server.publicFiles.remove(`${folder}/${String(file)}`));
}

/** With a record its files go, too. */
export function dropFiles(core: AnyCore, record: object, work: Work): void {
  for (const [path, { name }] of fileSpecs(core)) dropFile(core, record, path, name, work);
}

/**
 * Stores the uploaded files of a record under names of the server's own and notes their places in the draft. Without a
 * new file the stored one stays, unless its field stands in `removed_files`.
 */
export async function storeUploads(
  core: AnyCore,
  draft: Record<string, unknown>,
  files: readonly UploadedFile[],
  enterpriseId: number,
  work: Work,
  before?: object,
): Promise<void> {
  const removed = Array.isArray(draft['removed_files']) ? draft['removed_files'] : [];
  delete draft['removed_files'];
  for (const [path, { part, name, kind }] of fileSpecs(core)) {
    const upload = files.find((file) => file.part === part && file.data.length > 0);
    if (!upload && !removed.includes(path)) continue;
    if (before) dropFile(core, before, path, name, work);
    if (!upload) {
      setAt(draft, path, '');
      setAt(draft, name, '');
      continue;
    }
    const found = fileKindOf(upload.data);
    if (!found || (kind === 'image' && found.kind !== 'image')) throw badRequest(`Not a file of the right kind: ${part}`);
    const folder = `assets/enterprises/${enterpriseId}/media/${core.path}`;
    const file = `${randomBytes(12).toString('hex')}.${found.extension}`;
    work.afterRefusal(() => work.server.publicFiles.remove(`${folder}/${file}`));
    await work.server.publicFiles.write(`${folder}/${file}`, upload.data);
    setAt(draft, path, folder);
    setAt(draft, name, file);
  }
}
