import { isDeepStrictEqual } from 'node:util';
import type { Work } from '../work.ts';

type Lines = readonly { _id?: number }[] | undefined;

/** Blank values come back from a form as empty texts, as `null` or not at all. */
const filled = (line: object) => Object.fromEntries(Object.entries(line).filter(([, value]) => (value ?? '') !== ''));

/** Notes on new and changed lines who wrote them, and when. */
export function stampLines(lines: Lines, stored: Lines, { caller, now }: Work): void {
  const { f_name, l_name } = caller.person;
  for (const line of lines ?? []) {
    const old = stored?.find(({ _id }) => _id === line._id);
    if (!old || !isDeepStrictEqual(filled(line), filled(old)))
      Object.assign(line, { last_updated_by: { f_name, l_name }, last_updatedAt: now.toISOString() });
  }
}
