import type { QueryCell } from './query/report-query.ts';

const NO_VALUE = '--';

/** Writes a figure as its reader does. */
export type WriteFigure = (figure: number, mostDecimals: number) => string;

export const cellText = (cell: QueryCell | undefined, write: WriteFigure): string =>
  typeof cell === 'number' ? write(cell, 2) : String(cell ?? NO_VALUE);

/** Pieces of markup from its start, for as long as every browser would agree where its tags end. */
const TEXT_OR_TAG =
  /[^<]+|<(?=[ \d=])|<!--[^<>]*-->|<\/?[a-z][a-z\d]*(?:[ \t\r\n]+[\w-]+(?:="[^"<>]*"|='[^'<>]*'|=[\w-]+)?)*[ \t\r\n]*\/?>/giy;

/**
 * Puts a row's cells, escaped, in place of "{{heading}}". Only between the tags: in a picture's or a link's address, they
 * would carry what the reader may see to whoever wrote the markup.
 */
export const filledMarkup = (
  markup: string,
  row: Readonly<Record<string, QueryCell>> = {},
  write: WriteFigure,
): string => markup.replace(TEXT_OR_TAG, (piece) => (piece.startsWith('<') ? piece : filledText(piece, row, write)));

const filledText = (piece: string, row: Readonly<Record<string, QueryCell>>, write: WriteFigure): string =>
  piece.replace(/\{\{([^{}]+)\}\}/g, (_whole, written: string) => {
    const heading = written.trim();
    const text = cellText(Object.hasOwn(row, heading) ? row[heading] : null, write);
    return text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);
  });
