const EXCERPT = 140;

/** The first words of markup, without its tags. */
export function excerptOf(markup: string): string {
  const spaced = markup.replaceAll(/<\/(p|li|h\d|td)>/g, '$& ');
  const text = new DOMParser().parseFromString(spaced, 'text/html').body.textContent.trim();
  return text.length > EXCERPT ? `${text.slice(0, EXCERPT)}…` : text;
}

/** The heading or paragraph that markup begins with. */
export const openingOf = (markup: string): string =>
  new DOMParser().parseFromString(markup, 'text/html').body.firstElementChild?.textContent.trim() || excerptOf(markup);
