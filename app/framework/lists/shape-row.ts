import { valueAt, setAt } from '../../../domain/records/paths.ts';
import type { ListRow } from '../table/list-row.ts';
import { linkCell } from '../table/link-cell.ts';

const yesNo = (value: unknown) => (value === true ? 'Yes' : value === false ? 'No' : value);

/** A record as lists show it: its switch as a word, its kind of list, and links in the fields that lead to its view. */
export function shapeRow(
  record: ListRow,
  pageName: string,
  links: readonly string[] = [],
  view?: { path: string; query: object },
): ListRow {
  const row: ListRow = { ...record, page_name: pageName };
  if ('is_enabled' in row) {
    row.isEnabled = row.is_enabled === true || row.is_enabled === 'Yes';
    row.is_enabled = yesNo(row.is_enabled) as string;
  }
  for (const path of view ? links : []) {
    const text = valueAt(row, path);
    if (!text) continue;
    const [top] = path.split('.') as [string];
    if (top !== path) row[top] = { ...(row[top] as object) };
    setAt(row, path, linkCell(String(text), `${path}${row._id}`, view!.path, view!.query));
  }
  return row;
}
