const ENGLISH = ['No', 'Yes'];
const WORDS = new Map([
  ['hd', ['नहीं', 'हाँ']],
  ['sp', ['No', 'Sí']],
  ['te', ['కాదు', 'అవును']],
]);

/** How a flag reads in a language of the app. */
export const noOrYes = (on: boolean, language = ''): string => (WORDS.get(language) ?? ENGLISH)[Number(on)]!;

const plain = (word: string) => word.trim().toLowerCase().replace('í', 'i');

/** A workbook may have been filled in in any language; other texts stay as they are. */
export function readNoOrYes(text: string): boolean | string {
  const place = [ENGLISH, ...WORDS.values()].map((words) => words.map(plain).indexOf(plain(text)));
  return place.includes(1) || (place.includes(0) ? false : text);
}
