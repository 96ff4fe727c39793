import type { LinesSpec } from './fields.ts';
import { valueAt } from './paths.ts';

/** Replies may carry a record where a new line has its id, which older records keep as a text. */
function asId(value: unknown) {
  const id = (value as { _id?: unknown } | null | undefined)?._id ?? value;
  return typeof id === 'number' ? String(id) : id;
}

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

export const areSameLine = (spec: LinesSpec, a: object, b: object): boolean =>
  lineKey(spec, a) !== undefined && lineKey(spec, a) === lineKey(spec, b);

/** The flags that mark a primary line: people see the first, and all of them agree. */
export function primaryIn({ primary: flags = [] }: Pick<LinesSpec, 'primary'>) {
  return {
    flag: flags[0],
    isPrimary: (line: object): boolean => flags.some((flag) => valueAt(line, flag)),
    marked: <L extends object>(line: L, on: boolean): L => ({
      ...line,
      ...Object.fromEntries(flags.map((flag) => [flag, on])),
    }),
  };
}
