import { valueAt } from '../../../domain/records/paths.ts';
import type { Kind, KindField, KindPart, Mode } from './kind.ts';

export interface Section {
  readonly title: string;
  readonly fields: readonly [path: string, field: KindField][];
}

/** The fields of a mode, in the declared order, under the headings that they name. */
export function sectionsOf<T>(kind: Kind<T>, mode: Mode, isShown: (entry: [string, KindField]) => boolean = () => true): Section[] {
  const fields = (Object.entries(kind.fields) as [string, KindField][]).filter((entry) => (entry[1].in?.includes(mode) ?? true) && isShown(entry));
  return [...Map.groupBy(fields, ([, field]) => field.section ?? '')].map(([title, entries]) => ({ title, fields: entries }));
}

export interface PlacedPart {
  readonly name: string;
  readonly part: KindPart;
  readonly stored: unknown;
}

/** The blocks of controls of a mode, with what the record has stored for them. */
export const partsOf = <T>(kind: Kind<T>, mode: Mode, record: unknown): PlacedPart[] =>
  (Object.entries(kind.parts ?? {}) as [string, KindPart][])
    .filter(([, part]) => part.in?.includes(mode) ?? true)
    .map(([name, part]) => ({ name, part, stored: valueAt(record, name) }));
