import type { QueryCell } from './query/report-query.ts';

const NO_VALUE = '--';

export const cellText = (cell: QueryCell | undefined, locale?: string): string =>
  typeof cell === 'number' ? cell.toLocaleString(locale, { maximumFractionDigits: 2 }) : String(cell ?? NO_VALUE);

/** Puts a row's cells, escaped, in place of "{{heading}}". */
export const filledMarkup = (markup: string, row: Readonly<Record<string, QueryCell>> = {}, locale?: string): string =>
  markup.replace(/\{\{([^{}]+)\}\}/g, (_whole, written: string) => {
    const heading = written.trim();
    const text = cellText(Object.hasOwn(row, heading) ? row[heading] : null, locale);
    return text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);
  });
