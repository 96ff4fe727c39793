const LONGEST_FILE_NAME = 50;
const KEPT_OF_FILE_NAME = 34;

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
