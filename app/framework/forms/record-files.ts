import type { FieldSpec } from '../../../domain/records/fields.ts';
import { lineFileSpecs } from '../../../domain/records/line-files.ts';
import { valueAt, valuesAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { Values } from './form-field.ts';

export type FileSpec = Extract<FieldSpec, { part: string }>;

/** The field's place for files, when it is one. */
export function fileSpecOf(core: AnyCore, name: string): FileSpec | undefined {
  const spec = core.fields?.[name];
  return spec && 'part' in spec ? spec : undefined;
}

export interface ChangedFiles {
  /** New files, by the part that carries them; nothing when there are none. */
  readonly parts?: Readonly<Record<string, File | readonly File[]>>;
  /** Fields whose stored file is to go; one of several as "field/file name". */
  readonly removed: readonly string[];
}

/** What a form sends of its files. Fields that still hold what was stored are left alone. */
export function changedFiles(core: AnyCore, names: readonly string[], values: Values, stored?: object): ChangedFiles {
  const parts: Record<string, File | File[]> = {};
  const removed: string[] = [];
  for (const name of names) {
    const [spec, value] = [fileSpecOf(core, name), valueAt(values, name)];
    if (!spec) continue;
    if (value === null) removed.push(name);
    else if (value instanceof File) parts[spec.part] = value;
    else if (spec.many && Array.isArray(value)) {
      const added = value.filter((entry) => entry instanceof File);
      if (added.length) parts[spec.part] = added;
      const kept = valuesAt(
        value.filter((entry) => !(entry instanceof File)),
        spec.name,
      );
      const gone = valuesAt(stored, `${name}.${spec.name}`).filter((file) => !kept.includes(file));
      removed.push(...gone.map((file) => `${name}/${String(file)}`));
    }
  }
  for (const { lines, path, spec } of lineFileSpecs(core.fields ?? {})) {
    const pictures = ((names.includes(lines) && valueAt(values, lines)) || []) as Values[];
    for (const [position, picture] of pictures.map((line) => valueAt(line, path)).entries())
      if (picture === null) removed.push(`${lines}/${position}`);
      else if (picture instanceof File)
        ((parts[spec.part] ??= []) as File[]).push(new File([picture], String(position), { type: picture.type }));
  }
  return { ...(Object.keys(parts).length && { parts }), removed };
}
