/** The editor's markup as it is stored: an empty text when it shows nothing, and with spaces at which lines can break. */
export function storedMarkup(markup: string): string {
  // The editor writes every space as a non-breaking one. Only runs of spaces need those.
  const breakable = markup.replace(/(?:&nbsp;)+/g, (run) => `${run.slice('&nbsp;'.length)} `);
  // An empty paragraph has no height without a line break.
  return showsNothing(breakable) ? '' : breakable.replaceAll('<p></p>', '<p><br></p>');
}

export const showsNothing = (markup: string): boolean =>
  !/<img\b/i.test(markup) && !markup.replace(/<[^<>]*>|&nbsp;/g, '').trim();
