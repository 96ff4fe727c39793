export interface TextPart {
  readonly text: string;
  /** Where the text leads, when it is a link. */
  readonly href?: string;
}

interface LinkRule {
  readonly pattern: RegExp;
  href(found: string): string;
}

/** In this order; a text that has become a link is left alone by the rules after it. */
const RULES: readonly LinkRule[] = [
  { pattern: /\b(?:https?|ftp):\/\/[-\w+&@#/%?=~|!:,.;]*[-\w+&@#/%=~|]/gi, href: (address) => address },
  { pattern: /(?<=^|[^/])www\.\S+\b\/?/gim, href: (address) => `http://${address}` },
  { pattern: /(?<![-\w.])[-\w.]+@[a-z_]+?(?:\.[a-z]{2,})+/gi, href: (address) => `mailto:${address}` },
  // A phone number must fill its line. The length limit keeps the pattern from backtracking on long runs of digits.
  {
    pattern: /^(?=.{6,30}$)(?:(?:\+[1-9]\d{0,3}|\(\d{2,3}\)|\d{2,4})[ \t-]*)*\d{3,4}[ \t-]*\d{3,4}$/gm,
    href: (number) => `tel:${number.replace(/[^+\d]/g, '')}`,
  },
];

interface Link {
  readonly start: number;
  readonly end: number;
  readonly href: string;
}

/** A plain text in parts, of which web addresses, mail addresses and telephone numbers are links. */
export function linkedParts(text: string): TextPart[] {
  const links: Link[] = [];
  for (const { pattern, href } of RULES)
    for (const { 0: found, index: start } of text.matchAll(pattern)) {
      const end = start + found.length;
      if (!links.some((link) => start < link.end && link.start < end)) links.push({ start, end, href: href(found) });
    }
  links.sort((a, b) => a.start - b.start);
  const between = (start: number, end: number) => (end > start ? [{ text: text.slice(start, end) }] : []);
  return [
    ...links.flatMap(({ start, end, href }, i) => [
      ...between(links[i - 1]?.end ?? 0, start),
      { text: text.slice(start, end), href },
    ]),
    ...between(links.at(-1)?.end ?? 0, text.length),
  ];
}

const ENTITIES: Readonly<Record<string, string>> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };
const escaped = (text: string) => text.replace(/[&<>"]/g, (character) => ENTITIES[character]!);

/** The same as markup; web addresses open in a window of their own. */
export const linkedMarkup = (text: string): string =>
  linkedParts(text)
    .map(({ text, href }) => {
      if (!href) return escaped(text);
      const target = /^(?:https?|ftp):/i.test(href) ? ' target="_blank" rel="noopener"' : '';
      return `<a href="${escaped(href)}"${target}>${escaped(text)}</a>`;
    })
    .join('');
