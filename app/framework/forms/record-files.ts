import type { FieldSpec } from '../../../domain/records/fields.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { Values } from './form-field.ts';

type FileSpec = Extract<FieldSpec, { part: string }>;

/** The field's place for files, when it is one. */
export function fileSpecOf(core: AnyCore, name: string): FileSpec | undefined {
  const spec = core.fields?.[name];
  return spec && 'part' in spec ? spec : undefined;
}

export interface ChangedFiles {
  /** New files, by the part that carries them; nothing when there are none. */
  readonly parts?: Readonly<Record<string, File>>;
  /** Fields whose stored file is to go. */
  readonly removed: readonly string[];
}

/** What a form sends of its files. Fields that still hold what was stored are left alone. */
export function changedFiles(core: AnyCore, names: readonly string[], values: Values): ChangedFiles {
  const fields = names.flatMap((name) => {
    const spec = fileSpecOf(core, name);
    return spec ? [{ name, part: spec.part, value: valueAt(values, name) }] : [];
  });
  const parts = fields.flatMap(({ part, value }) => (value instanceof File ? [[part, value] as const] : []));
  return {
    ...(parts.length && { parts: Object.fromEntries(parts) }),
    removed: fields.filter(({ value }) => value === null).map(({ name }) => name),
  };
}
