import { readFile } from 'node:fs/promises';
import { jsonFileFault } from '../../../domain/records/json-file.ts';
import { setAt, valueAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { uploadKindOf } from '../files/file-kind.ts';
import { dropFile, filesIn, fileSpecs, keepFile, type FileSpec } from '../files/stored-files.ts';
import { hasMoreValues } from '../http/parse-json.ts';
import { badRequest, missing, Refusal, ruleBroken, wrongFile } from '../http/refusal.ts';
import type { Work } from '../work.ts';
import type { UploadedFile } from './collection.ts';
import { dropLineFiles, storeLineUploads } from './line-uploads.ts';
import { enterpriseIdOf } from './records.ts';

type Fields = Record<string, unknown>;

const LONGEST_NAME = 200;
/** Of a JSON file: a large building's floor has about 100,000. */
const MOST_VALUES = 400_000;

/** With a record its files go, too. */
export function dropFiles(core: AnyCore, record: object, work: Work): void {
  for (const [path, spec] of fileSpecs(core))
    for (const place of filesIn(record, path, spec)) dropFile(work, core, enterpriseIdOf(record), place);
  dropLineFiles(core, record, work);
}

/** A write replaces whole top-level fields, so a nested one brings its stored neighbours along. */
function setInDraft(draft: Fields, path: string, value: unknown, before?: object): void {
  const [top] = path.split('.') as [string];
  if (top !== path && !(top in draft)) draft[top] = structuredClone(valueAt(before, top));
  setAt(draft, path, value);
}

/** Whatever the body says about a file's place, the draft gets the stored record's. */
function keepStoredPlaces(draft: Fields, path: string, spec: FileSpec, before?: object): void {
  for (const at of spec.many ? [path] : [path, spec.name]) {
    const stored = valueAt(before, at);
    if (at.split('.')[0]! in draft && (stored !== undefined || valueAt(draft, at) !== undefined))
      setAt(draft, at, stored);
  }
}

async function kindOf(upload: UploadedFile, { json, anyKind }: FileSpec) {
  if (!json) return (await uploadKindOf(upload)) ?? (anyKind ? { extension: 'bin', kind: 'document' } : undefined);
  const content = await readFile(upload.path);
  if (hasMoreValues(content, MOST_VALUES)) throw new Refusal(413, `More than ${MOST_VALUES} values: ${upload.part}`);
  const fault = jsonFileFault(content.toString('utf8'), upload.name.slice(0, LONGEST_NAME), json);
  if (fault) throw ruleBroken(fault.code, 'The file is refused', fault.value);
  return { extension: 'json', kind: 'document' };
}

/**
 * Stores a record's uploads under names of the server's own and notes their places in the draft. A stored file stays
 * unless a new one replaces it or `removed_files` names its field; one of several is named "field/file name".
 */
export async function storeUploads(
  core: AnyCore,
  draft: Fields,
  files: readonly UploadedFile[],
  enterpriseId: number,
  work: Work,
  before?: object,
): Promise<void> {
  const removed = Array.isArray(draft['removed_files']) ? draft['removed_files'] : [];
  delete draft['removed_files'];
  await storeLineUploads(core, draft, files, removed, enterpriseId, work, before);
  for (const [path, spec] of fileSpecs(core)) keepStoredPlaces(draft, path, spec, before);
  for (const [path, spec] of fileSpecs(core)) {
    const { part, name, kind, many } = spec;
    const uploads = files.filter((file) => file.part === part && file.size > 0);
    const stored = filesIn(before, path, spec);
    const goesAll = removed.includes(path) || (!many && uploads.length > 0);
    const staying = goesAll ? [] : stored.filter(({ file }) => !removed.includes(`${path}/${file}`));
    const count = staying.length + uploads.length;
    if (count > (many?.most ?? 1)) throw badRequest(`Too many files: ${part}`);
    const isChanged = uploads.length > 0 || staying.length < stored.length;
    if (spec.required === true && !count && (isChanged || !before)) throw missing(path);
    if (!isChanged) continue;

    for (const place of stored) if (!staying.includes(place)) dropFile(work, core, enterpriseId, place);
    const added = [];
    for (const upload of uploads) {
      if (upload.size > (spec.largest ?? Infinity)) throw new Refusal(413, `The file is too large: ${part}`);
      const found = await kindOf(upload, spec);
      if (!found || (kind === 'image' && found.kind !== 'image')) throw wrongFile(path);
      added.push({ upload, ...(await keepFile(work, core, spec, enterpriseId, upload, found.extension)) });
    }
    if (many) {
      const entries = added.map(({ upload, folder, file }) => ({
        [many.folder]: folder,
        [name]: file,
        original_name: upload.name.slice(0, LONGEST_NAME),
        size: upload.size,
      }));
      setInDraft(draft, path, [...staying.map(({ holder }) => holder), ...entries], before);
    } else {
      setInDraft(draft, path, added[0]?.folder ?? '', before);
      setInDraft(draft, name, added[0]?.file ?? '', before);
    }
  }
}
