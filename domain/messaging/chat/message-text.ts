import { linkedParts, type TextPart } from '../../records/linked-text.ts';
import { decoded } from '../../records/without-markup.ts';

/** A message's markup knows lines and the bold names of tagged members, and nothing else. */
export interface Piece extends TextPart {
  readonly isTag?: boolean;
}

const TOKEN = /<(\/?)([a-z][a-z0-9]*)\b([^<>]*)>|[^<]+|</gi;
export const escaped = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');

/** Reads any markup as text; empty lines at both ends go. */
export function piecesOf(markup: string): Piece[] {
  const pieces: { text: string; isTag: boolean }[] = [];
  let isTag = false;
  let atLineStart = true;
  const add = (text: string) => {
    const last = pieces.at(-1);
    if (last?.isTag === isTag) last.text += text;
    else pieces.push({ text, isTag });
    atLineStart = text.endsWith('\n');
  };
  for (const [token, closes, element, attributes] of markup.matchAll(TOKEN)) {
    const name = element?.toLowerCase();
    if (!name) add(decoded(token).replaceAll('\u00a0', ' '));
    else if (name === 'strong') isTag = !closes && attributes!.includes('boldfont');
    else if (name === 'br' || ((name === 'div' || name === 'p') && !atLineStart)) add('\n');
  }
  const first = pieces.findIndex(({ text }) => text.trim());
  if (first < 0) return [];
  const kept = pieces.slice(first, pieces.findLastIndex(({ text }) => text.trim()) + 1);
  kept[0]!.text = kept[0]!.text.trimStart();
  kept.at(-1)!.text = kept.at(-1)!.text.trimEnd();
  return kept;
}

export const plainText = (pieces: readonly Piece[]) => pieces.map(({ text }) => text).join('');

export const tagMarkup = (name: string) => `<strong class="boldfont">${escaped(name)}</strong>`;

export const markupOf = (pieces: readonly Piece[]) =>
  pieces.map(({ text, isTag }) => (isTag ? tagMarkup(text) : escaped(text)).replaceAll('\n', '<br>')).join('');

export const withLinks = (pieces: readonly Piece[]): Piece[] =>
  pieces.flatMap((piece) => (piece.isTag ? [piece] : linkedParts(piece.text)));

/** The start of a text that is longer than the limit, cut by what is visible; nothing for a shorter one. */
export function folded(pieces: readonly Piece[], limit: number): Piece[] | undefined {
  if ([...plainText(pieces)].length <= limit) return undefined;
  let room = limit - 1;
  const kept = pieces.flatMap((piece) => {
    const letters = [...piece.text].slice(0, room);
    room -= letters.length;
    return letters.length ? [{ ...piece, text: letters.join('') }] : [];
  });
  return [...kept, { text: '...' }];
}
