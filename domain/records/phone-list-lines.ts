import { withWholeDates } from '../dates/whole-dates.ts';

/** A record of a phone list: the lines that the server composed, and later the markup made from them. */
export interface PhoneRow {
  mobile_display_data?: string[];
  /** How many of the kind's own lines stay above them: an enterprise's layout may begin below the first line. */
  mobile_lines_above?: number;
  listViewAlignmentSeperator?: string;
  /** The lines as they came, so that drawing them again starts from the same texts. */
  rawLines?: readonly string[];
}

/** Stands between the cells of a phone line. */
export const CELL_SEPARATOR = '(~)';

/** "IN_PROGRESS" reads "In progress". */
export const codeInWords = (code: unknown): unknown =>
  typeof code === 'string' ? code.charAt(0) + code.slice(1).toLowerCase().replaceAll('_', ' ') : code;

const ENTITIES: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};
export const escapeMarkup = (text: string): string => text.replace(/[&<>"']/g, (sign) => ENTITIES[sign]!);

/** "Enabled: true" reads "Yes"; a line that ends without a value reads "No". */
const readable = (line: string): string =>
  /Enabled:\s*true\b/.test(line)
    ? line.replaceAll('true', 'Yes')
    : /Enabled:\s*$/.test(line)
      ? line.replace(/Enabled:\s*$/, 'Enabled: No')
      : line;

const shown = (cell: string) => withWholeDates(escapeMarkup(cell));

/** One span for a plain line; for a line of several cells one span each, sharing the width. */
export function lineMarkup(line: string, separator: string | undefined, isFirst: boolean): string {
  const size = isFirst ? 'fs-13' : 'fs-11';
  const pieces = separator ? readable(line).split(separator) : [readable(line)];
  const cells = pieces.filter((cell) => cell.trim());
  if (cells.length < 2)
    return `<span class="${size} ellipsis">${shown(pieces.length > 1 ? (cells[0] ?? '').trim() : pieces[0]!)}</span>`;
  const width = Math.round(100 / cells.length);
  return cells
    .map((cell, i) => {
      const side = i === 0 ? '' : i === cells.length - 1 ? ' text-end' : ' text-center';
      return `<span class="${size} ellipsis-${width}${side}">${shown(cell.trim())}</span>`;
    })
    .join('');
}

/** Renders each record's lines. Idempotent; records without lines are left alone. */
export function drawPhoneLines<T extends PhoneRow>(records: T[]): T[] {
  for (const record of records) {
    const lines = record.rawLines ?? record.mobile_display_data;
    if (!lines) continue;
    record.rawLines = lines;
    record.mobile_display_data = lines.map((line, i) =>
      line ? lineMarkup(line, record.listViewAlignmentSeperator, i === 0) : line,
    );
  }
  return records;
}
