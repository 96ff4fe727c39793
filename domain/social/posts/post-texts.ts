const SHOWN_CHARACTERS = 280;
const SHOWN_LINES = 6;
const LONGEST_FILE_NAME = 50;
const KEPT_OF_FILE_NAME = 34;

/** The beginning of a long text, or nothing when all of it is shown. It ends between words, so no link is cut. */
export function shortened(text: string): string | undefined {
  const lines = text.split('\n').slice(0, SHOWN_LINES).join('\n');
  if (lines.length <= SHOWN_CHARACTERS) return lines === text ? undefined : lines.trimEnd();
  const start = lines.slice(0, SHOWN_CHARACTERS + 1);
  return (/^([^]*\S)\s/.exec(start)?.[1] ?? start.slice(0, -1)).toWellFormed();
}

export const withSingleBlanks = (text = ''): string => text.replace(/ {2,}/g, ' ');

/** The name under which a post's file is sent. */
export function uploadName(name: string): string {
  if (name.length <= LONGEST_FILE_NAME) return name || 'postImage';
  return [name.slice(0, KEPT_OF_FILE_NAME), ...name.split('.').slice(1, 2)].join('.');
}

/** A file name that fits a card; its ending stays. */
export const truncate = (name: string): string => (name.length > 34 ? `${name.slice(0, 24)}…${name.slice(-8)}` : name);

export function getFiletype(name: string): 'word' | 'excel' | 'pdf' | undefined {
  if (/\.(docx?|odt)$/i.test(name)) return 'word';
  if (/\.xlsx?$/i.test(name)) return 'excel';
  return /\.pdf$/i.test(name) ? 'pdf' : undefined;
}
