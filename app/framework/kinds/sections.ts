import type { Kind, KindField, Mode } from './kind.ts';

export interface Section {
  readonly title: string;
  readonly fields: readonly [path: string, field: KindField][];
}

/** The fields of a mode, in the declared order, under the headings that they name. */
export function sectionsOf<T>(kind: Kind<T>, mode: Mode): Section[] {
  const fields = (Object.entries(kind.fields) as [string, KindField][]).filter(([, field]) => field.in?.includes(mode) ?? true);
  return [...Map.groupBy(fields, ([, field]) => field.section ?? '')].map(([title, entries]) => ({ title, fields: entries }));
}
