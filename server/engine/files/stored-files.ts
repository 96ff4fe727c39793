import { randomBytes } from 'node:crypto';
import type { FieldSpec } from '../../../domain/records/fields.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { oncePer } from '../once-per.ts';
import type { Work } from '../work.ts';
import type { IncomingFile } from './incoming-files.ts';
import { OWN_NAME } from './unsettled-files.ts';

export type FileSpec = Extract<FieldSpec, { part: string }>;

/** Where a file is, as its record keeps it. */
export interface FilePlace {
  readonly folder: string;
  readonly file: string;
}

const publicFolder = (core: AnyCore, enterpriseId: number) => `assets/enterprises/${enterpriseId}/media/${core.path}`;
const privateFolder = (core: AnyCore, enterpriseId: number) => `enterprises/${enterpriseId}/${core.path}`;

export const isPrivate = (core: AnyCore, { folder, file }: FilePlace): boolean =>
  OWN_NAME.test(file) && folder === privateFolder(core, Number(folder.split('/')[1]));

export const fileSpecs = oncePer((core: AnyCore): readonly [string, FileSpec][] =>
  Object.entries(core.fields ?? {}).filter((entry): entry is [string, FileSpec] => !!entry[1] && 'part' in entry[1]),
);

/** A field's files. `holder` is the record or, of several files, the entry; `at` is the path of the folder in it. */
export function filesIn(record: unknown, path: string, spec: FileSpec): (FilePlace & { holder: object; at: string })[] {
  const holders = spec.many ? [valueAt(record, path)].flat() : [record];
  const at = spec.many?.folder ?? path;
  return holders.flatMap((holder) => {
    const [folder, file] = [valueAt(holder, at), valueAt(holder, spec.name)];
    const isFile = typeof folder === 'string' && typeof file === 'string' && file !== '';
    return isFile ? [{ folder, file, holder: holder as object, at }] : [];
  });
}

/** Stores a file for a record: among the assets only when it is declared public. */
export async function keepFile(
  work: Work,
  core: AnyCore,
  spec: Pick<FileSpec, 'public'>,
  enterpriseId: number,
  data: Buffer | IncomingFile,
  extension: string,
): Promise<FilePlace> {
  const store = spec.public ? work.server.publicFiles : work.server.privateFiles;
  const folder = (spec.public ? publicFolder : privateFolder)(core, enterpriseId);
  const file = `${randomBytes(12).toString('hex')}.${extension}`;
  await work.server.unsettledFiles.keep(work, store, `${folder}/${file}`, data);
  return { folder, file };
}

/** Removes a file once the change is stored, provided that `keepFile` named it, for this collection and enterprise. */
export function dropFile(work: Work, core: AnyCore, enterpriseId: number, { folder, file }: FilePlace): void {
  const { publicFiles, privateFiles } = work.server;
  const store =
    folder === publicFolder(core, enterpriseId)
      ? publicFiles
      : folder === privateFolder(core, enterpriseId)
        ? privateFiles
        : undefined;
  if (store && OWN_NAME.test(file)) work.server.unsettledFiles.drop(work, store, `${folder}/${file}`);
}
