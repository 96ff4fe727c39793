import { lineFileSpecs } from '../../../domain/records/line-files.ts';
import { setAt, valueAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { uploadKindOf } from '../files/file-kind.ts';
import { dropFile, filesIn, keepFile } from '../files/stored-files.ts';
import { wrongFile } from '../http/refusal.ts';
import type { Work } from '../work.ts';
import type { UploadedFile } from './collection.ts';
import { enterpriseIdOf } from './records.ts';

type Fields = Record<string, unknown>;

const linesOf = (record: unknown, path: string) => (valueAt(record, path) || []) as Fields[];
const specsOf = (core: AnyCore) => lineFileSpecs(core.fields ?? {});

export function dropLineFiles(core: AnyCore, record: object, work: Work): void {
  for (const { lines, path, spec } of specsOf(core))
    for (const line of linesOf(record, lines))
      for (const place of filesIn(line, path, spec)) dropFile(work, core, enterpriseIdOf(record), place);
}

/**
 * Stores the pictures of lines. An upload's file name begins with its line's position, and "lines/position" among
 * `removed` takes a stored one away. Otherwise a line keeps the picture that is stored under its id.
 */
export async function storeLineUploads(
  core: AnyCore,
  draft: Fields,
  files: readonly UploadedFile[],
  removed: readonly unknown[],
  enterpriseId: number,
  work: Work,
  before?: object,
): Promise<void> {
  for (const { lines, path, spec } of specsOf(core)) {
    if (valueAt(draft, lines) === undefined) continue;
    const stored = new Map(linesOf(before, lines).map((line) => [line['_id'], filesIn(line, path, spec)[0]]));
    const uploads = files.filter(({ part, size }) => part === spec.part && size > 0);
    for (const [position, line] of linesOf(draft, lines).entries()) {
      const upload = uploads.find(({ name }) => Number.parseInt(name, 10) === position);
      let place: { folder: string; file: string } | undefined;
      if (upload) {
        const found = await uploadKindOf(upload);
        if (found?.kind !== 'image') throw wrongFile(`${lines}.${position}.${path}`);
        place = await keepFile(work, core, { public: true }, enterpriseId, upload, found.extension);
      } else if (!removed.includes(`${lines}/${position}`)) {
        place = stored.get(line['_id']);
        stored.delete(line['_id']);
      }
      setAt(line, path, place?.folder ?? '');
      setAt(line, spec.name, place?.file ?? '');
    }
    for (const place of stored.values()) if (place) dropFile(work, core, enterpriseId, place);
  }
}
