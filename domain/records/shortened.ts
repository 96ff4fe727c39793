const EXCERPT_CHARACTERS = 280;
const EXCERPT_LINES = 6;

/** The beginning of a text that is longer than the limit; nothing for one that fits. */
export function shortened(text: string, limit: number): string | undefined {
  const characters = Array.from(text);
  return characters.length > limit ? characters.slice(0, limit - 1).join('') : undefined;
}

/** The beginning of a long post or comment; nothing when all of it is shown. It ends between words, so no link is cut. */
export function excerpt(text: string): string | undefined {
  const lines = text.split('\n').slice(0, EXCERPT_LINES).join('\n');
  const characters = Array.from(lines);
  if (characters.length <= EXCERPT_CHARACTERS) return lines === text ? undefined : lines.trimEnd();
  const start = characters.slice(0, EXCERPT_CHARACTERS + 1).join('');
  return /^([^]*\S)\s/.exec(start)?.[1] ?? characters.slice(0, EXCERPT_CHARACTERS).join('');
}
