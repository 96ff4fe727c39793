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
  for (const [path, spec] of Object.entries(core.fields ?? {})) {
    if (spec?.kind !== 'image' && spec?.kind !== 'file') continue;
    const { part, name, kind } = spec as FileSpec;
    const upload = files.find((file) => file.part === part && file.data.length > 0);
    if (!upload && !removed.includes(path)) continue;
    const oldFile = before && valueAt(before, name) ? `${valueAt(before, path)}/${valueAt(before, name)}` : undefined;
    if (oldFile) work.afterCommit(() => work.server.publicFiles.remove(oldFile));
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
