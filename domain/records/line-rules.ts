import type { LinesSpec } from './fields.ts';
import { valueAt } from './paths.ts';

/** Replies may carry a record where a new line has its id. */
const asId = (value: unknown) => (value as { _id?: unknown } | null | undefined)?._id ?? value;

/** What two lines share when they are duplicates; nothing for a line that has none of the unique values. */
export function lineKey({ unique = [], uniqueWhile }: LinesSpec, line: object): string | undefined {
  if (uniqueWhile && !uniqueWhile(line as never)) return undefined;
  const values = unique.map((path) => asId(valueAt(line, path)) ?? '');
  return values.some((value) => value !== '') ? JSON.stringify(values).toLowerCase() : undefined;
}

/** The fields of a line that only the server writes. */
export const ownedInLines = ({ owned }: LinesSpec): readonly string[] => (owned && owned !== true ? owned : []);

export const canEditLine = ({ canEdit }: LinesSpec, line: object): boolean => canEdit?.(line as never) ?? true;
export const canRemoveLine = ({ canRemove }: LinesSpec, line: object): boolean => canRemove?.(line as never) ?? true;
