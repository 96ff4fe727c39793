import { CHANGED_MEANWHILE } from '../../../domain/records/rules.ts';
import { ApiError } from '../../core/rest/api-error.ts';

type Rows = ReadonlyMap<string, object>;

/** Rows that nobody has filled in start with zeros. */
const textIn = (rows: Rows, key: string, field: string) =>
  String((rows.get(key) as Record<string, unknown> | undefined)?.[field] || '')
    .trim()
    .replace(/^0$/, '');

/**
 * Refuses to store a typed cell, of the rows by their keys, whose stored value is another one than it was when it was
 * `read`. Once the page has taken over what is stored now, the same cells pass.
 */
export function refuseOvertaken(
  typed: Readonly<Record<string, object | undefined>>,
  read: Rows,
  stored: Rows,
  nameOf: (key: string) => string,
): void {
  for (const [key, cells] of Object.entries(typed))
    for (const [field, text] of Object.entries(cells ?? {})) {
      const [own, value] = [String(text ?? '').trim(), textIn(stored, key, field)];
      if (value === own || value === textIn(read, key, field)) continue;
      const values = { name: nameOf(key), value: value || '–', own: own || '–' };
      throw new ApiError({ status: 409, error: { code: CHANGED_MEANWHILE, text: 'GRID.CHANGED_TO', values } });
    }
}
