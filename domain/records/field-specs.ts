import type { FieldSpec, FieldSpecs } from './fields.ts';

/** Every declared field with its dotted path, the fields of lines included. */
export const allSpecs = (fields: FieldSpecs = {}, above = ''): [path: string, spec: FieldSpec][] =>
  Object.entries(fields).flatMap(([path, spec]): [string, FieldSpec][] =>
    spec ? [[above + path, spec], ...(spec.kind === 'lines' ? allSpecs(spec.fields, `${above}${path}.`) : [])] : [],
  );

export const specAt = (fields: FieldSpecs | undefined, path: string): FieldSpec | undefined =>
  fields?.[path] ?? allSpecs(fields).find(([known]) => known === path)?.[1];

/** How a field's values read: its kind, or "amount". */
export const formatOf = (spec: FieldSpec | undefined): string | undefined =>
  (spec?.kind === 'number' && spec.format) || spec?.kind;
