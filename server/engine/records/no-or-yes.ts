const WORDS = new Map([
  ['hd', ['नहीं', 'हाँ']],
  ['sp', ['No', 'Sí']],
  ['te', ['కాదు', 'అవును']],
]);

/** How a flag reads in a language of the app. */
export const noOrYes = (on: boolean, language = ''): string => (WORDS.get(language) ?? ['No', 'Yes'])[Number(on)]!;
